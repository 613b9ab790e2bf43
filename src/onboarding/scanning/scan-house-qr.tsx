import { router } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { goBackOr, useInFront } from '@/shell/navigation/leave';
import { Button, control, iconSize, Screen, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { CameraPermission } from './camera-permission';
import { HouseQrCamera, SUCCESS_BEAT_MS, useHouseQrPermission } from './house-qr-camera';
import { ScanCaption } from './scan-caption';
import { ScanFrame } from './scan-frame';

const leave = () => goBackOr('/');

/** The camera over the whole screen, looking for one house's QR code. */
export function ScanHouseQr() {
  const { permission, request } = useHouseQrPermission({ askOnOpen: false });
  const { top } = useSafeAreaInsets();
  const [found, setFound] = useState(false);
  const handled = useRef(false);
  const inFront = useInFront();

  function handOver(code: string): void {
    if (handled.current) return;
    handled.current = true;
    setFound(true);
    // Somebody may have closed the scanner meanwhile.
    setTimeout(() => inFront() && router.replace(`/join/${code}?via=qr`), SUCCESS_BEAT_MS);
  }

  if (!permission) return <View style={styles.dark} />;
  if (!permission.granted) {
    return (
      <Screen topInset scroll={false} style={{ justifyContent: 'center' }}>
        <CameraPermission
          tone="page"
          permission={permission}
          onRequest={() => void request().catch(() => {})}
        >
          <Button title="Not now" variant="ghost" onPress={leave} style={{ alignSelf: 'stretch' }} />
        </CameraPermission>
      </Screen>
    );
  }
  return (
    <View style={styles.dark}>
      <StatusBar style="light" />
      <HouseQrCamera active={!found} onCode={handOver} style={StyleSheet.absoluteFill} />
      <View pointerEvents="none" style={styles.guide}>
        <ScanCaption
          title={found ? 'Found it' : 'Scan the house QR'}
          line={found ? 'Taking you to the house…' : 'Hold the code inside the frame'}
        />
        <ScanFrame found={found} />
      </View>
      <Press
        label="Close scanner"
        onPress={leave}
        style={[styles.close, { top: top + space[3] }]}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Icon name="close" size={iconSize.lg} color="#FFFFFF" />
      </Press>
    </View>
  );
}

const styles = StyleSheet.create({
  dark: { flex: 1, backgroundColor: '#000000' },
  guide: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[6],
    padding: space[6],
  },
  close: {
    position: 'absolute',
    left: space[4],
    width: control.target,
    height: control.target,
    borderRadius: control.target / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
