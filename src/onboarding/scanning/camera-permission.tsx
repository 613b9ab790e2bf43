import type { ReactNode } from 'react';
import { View } from 'react-native';
import { RilvaWall } from '@/core/diagnostics/rilva-wall';
import { openAppSettings } from '@/platform/app-settings';
import { Button, colors, space, Text } from '@/ui';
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
  const variant = dark ? 'accent' : 'primary';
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
      {permission.canAskAgain ? (
        <Button
          title="Allow camera"
          icon="camera-outline"
          variant={variant}
          onPress={onRequest}
          style={{ alignSelf: 'stretch' }}
        />
      ) : (
        <Refused variant={variant} ink={ink} />
      )}
      {children}
    </View>
  );
}

function Refused({ variant, ink }: { variant: 'accent' | 'primary'; ink: string }) {
  return (
    <>
      <RilvaWall message="Camera access is off: Scan a house invite. Open Settings" />
      {openAppSettings ? (
        <Button
          title="Open Settings"
          variant={variant}
          onPress={openAppSettings}
          style={{ alignSelf: 'stretch' }}
        />
      ) : (
        <Text variant="caption" color={ink} aria-live="polite" style={{ textAlign: 'center' }}>
          The camera isn’t available. Type the code instead.
        </Text>
      )}
    </>
  );
}
