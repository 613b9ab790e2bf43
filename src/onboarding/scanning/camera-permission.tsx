import type { ReactNode } from 'react';
import { View } from 'react-native';
import { CameraAccess } from '@/shell/fallback/camera-access';
import { colors, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

type CameraPermissionProps = {
  permission: { canAskAgain: boolean };
  onRequest: () => void;
  /** "dark" stands on the scanner's own panel. */
  tone: 'dark' | 'page';
  children?: ReactNode;
};

/** Stands in the camera's place until it may be used. */
export function CameraPermission({ permission, onRequest, tone, children }: CameraPermissionProps) {
  const dark = tone === 'dark';
  const ink = dark ? '#FFFFFF' : colors.text;
  return (
    <View style={{ alignSelf: 'stretch', alignItems: 'center', gap: space[2] }}>
      <Icon name="qr-code-outline" size={40} color={ink} />
      <Text variant="title2" color={ink} accessibilityRole="header" style={{ textAlign: 'center' }}>
        Scan a house invite
      </Text>
      <Text
        variant="caption"
        color={dark ? 'rgba(255,255,255,0.65)' : colors.textMuted}
        style={{ textAlign: 'center', marginBottom: space[3] }}
      >
        Hovi only uses the camera while this scanner is open.
      </Text>
      <CameraAccess
        permission={permission}
        onRequest={onRequest}
        purpose="Scan a house invite"
        instead="Type the code instead."
        onDark={dark}
      />
      {children}
    </View>
  );
}
