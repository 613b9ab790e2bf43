/*
 * Turns what the camera reads into a single invite code for the caller. Each text goes through
 * scan, which answers a foreign QR code with a note and passes the first invite on. The camera is
 * mounted only once permission is granted; before that there is a blank square or the request for
 * access. Nothing resets the scanner after its find, so scanning again takes a new mount.
 */
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { inviteCodeFromText } from '@/core/invitations/join-codes';
import { hapticToggle } from '@/platform/haptics';
import { QrCamera, useCameraPermissions } from '@/platform/qr-camera';
import { CameraAccess } from '@/shell/fallback/camera-access';
import { colors, radius, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

const SIDE = 240;

/** Reads a trip's invite QR code, and tells of the first one. */
export function InviteScanner({ onCode }: { onCode: (code: string) => void }) {
  const [permission, request] = useCameraPermissions();
  const [notOurs, setNotOurs] = useState(false);
  // A ref, because it changes at once. The camera can report the same square again before a
  // render, when a state would still read false and onCode would run twice.
  const found = useRef(false);

  function scan(text: string): void {
    if (found.current) return;
    const code = inviteCodeFromText(text);
    if (!code) {
      // Leaves the scanner running, so an invite that is held up next still counts.
      setNotOurs(true);
      return;
    }
    // Set before onCode, so further readings are ignored whatever the caller does with the code.
    found.current = true;
    hapticToggle();
    onCode(code);
  }

  // The permission isn't known yet. The empty square has the size of the later ones, so the sheet
  // keeps its height.
  if (!permission) return <Square />;
  if (!permission.granted) {
    return (
      <Square>
        <Icon name="qr-code-outline" size={32} color={colors.text} />
        <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
          Hovi only uses the camera while the scanner is open.
        </Text>
        <CameraAccess
          small
          permission={permission}
          onRequest={() => void request().catch(() => {})}
          purpose="scan an invite QR"
          instead="Type the code instead."
        />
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

/**
 * The hidden overflow cuts the camera picture to the rounded corners.
 */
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
