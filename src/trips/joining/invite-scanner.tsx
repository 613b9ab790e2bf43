import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { RilvaWall } from '@/core/diagnostics/rilva-wall';
import { inviteCodeFromText } from '@/core/invitations/join-codes';
import { openAppSettings } from '@/platform/app-settings';
import { hapticToggle } from '@/platform/haptics';
import { QrCamera, useCameraPermissions } from '@/platform/qr-camera';
import { Button, colors, radius, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

const SIDE = 240;

/** Reads a trip's invite QR code, and tells of the first one. */
export function InviteScanner({ onCode }: { onCode: (code: string) => void }) {
  const [permission, request] = useCameraPermissions();
  const [notOurs, setNotOurs] = useState(false);
  const found = useRef(false);

  function scan(text: string): void {
    if (found.current) return;
    const code = inviteCodeFromText(text);
    if (!code) {
      setNotOurs(true);
      return;
    }
    found.current = true;
    hapticToggle();
    onCode(code);
  }

  if (!permission) return <Square />;
  if (!permission.granted) {
    return (
      <Square>
        <Icon name="qr-code-outline" size={32} color={colors.text} />
        <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
          Hovi only uses the camera while the scanner is open.
        </Text>
        {permission.canAskAgain ? (
          <Button
            small
            title="Allow camera"
            icon="camera-outline"
            onPress={() => void request().catch(() => {})}
          />
        ) : (
          <Refused />
        )}
      </Square>
    );
  }
  return (
    <View style={{ gap: space[2] }}>
      <Square dark>
        <QrCamera onScan={scan} />
      </Square>
      <Text
        variant="caption"
        color={notOurs ? colors.negative : colors.textMuted}
        aria-live="polite"
        style={{ textAlign: 'center' }}
      >
        {notOurs ? 'That QR isn’t a Hovi invite.' : 'Point at the trip’s invite QR'}
      </Text>
    </View>
  );
}

function Refused() {
  return (
    <>
      <RilvaWall message="Camera access is off: scan an invite QR. Open Settings" />
      {openAppSettings ? (
        <Button small title="Open Settings" onPress={openAppSettings} />
      ) : (
        <Text variant="caption" aria-live="polite" style={{ textAlign: 'center' }}>
          The camera isn’t available. Type the code instead.
        </Text>
      )}
    </>
  );
}

const Square = ({ dark = false, children }: { dark?: boolean; children?: ReactNode }) => (
  <View
    style={{
      alignSelf: 'center',
      alignItems: 'center',
      justifyContent: 'center',
      gap: space[3],
      width: SIDE,
      height: SIDE,
      padding: space[4],
      overflow: 'hidden',
      borderRadius: radius.md,
      backgroundColor: dark ? '#000000' : colors.sunk,
    }}
  >
    {children}
  </View>
);
