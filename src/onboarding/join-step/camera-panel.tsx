import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BACK, Glyph24, INK, T, WHITE } from '@/first-run/story-kit';
import { useAppActive } from '@/platform/app-front';
import { hapticSelect } from '@/platform/haptics';
import { TightText } from '@/ui';
import { Press } from '@/ui/controls/press';
import { CameraPermission, HouseQrCamera, ScanCaption, ScanFrame } from '../scanning';

const TORCH = 'M9 3H15V7L13.5 10V21H10.5V10L9 7ZM9 7H15M12 13V14.5';
const DISC = 44;

type CameraPanelProps = {
  height: number;
  /** Null while not known, and where no camera is wanted. */
  permission: { granted: boolean; canAskAgain: boolean } | null;
  onRequest: () => void;
  active: boolean;
  foundName: string | undefined;
  paused: boolean;
  torch: boolean;
  onTorch: (on: boolean) => void;
  onCode: (code: string) => void;
  onBack: () => void;
};

/** The scanner across the top of the screen. */
export function CameraPanel({
  height,
  permission,
  onRequest,
  active,
  foundName,
  paused,
  torch,
  onTorch,
  onCode,
  onBack,
}: CameraPanelProps) {
  const inFront = useAppActive();
  const granted = permission?.granted === true;
  const refused = permission !== null && !granted;
  const found = foundName !== undefined;
  return (
    <View style={[styles.panel, { height }]}>
      {granted && (
        <HouseQrCamera active={active} torch={torch} onCode={onCode} style={StyleSheet.absoluteFill} />
      )}
      <PanelBar onBack={onBack}>
        {granted && (
          <Disc
            glyph={TORCH}
            label={torch ? 'Turn the torch off' : 'Turn the torch on'}
            on={torch}
            disabled={!active}
            onPress={() => onTorch(!torch)}
          />
        )}
      </PanelBar>
      <View style={styles.content}>
        {refused ? (
          <TightText>
            <CameraPermission tone="dark" permission={permission} onRequest={onRequest} />
          </TightText>
        ) : (
          <>
            <ScanFrame found={found} paused={paused || !inFront || !granted} />
            <ScanCaption
              title={found ? 'Got it.' : 'Point at the QR on their phone'}
              line={foundName ?? 'It’s on their House tab, under Invite.'}
            />
          </>
        )}
      </View>
    </View>
  );
}

function PanelBar({ onBack, children }: { onBack: () => void; children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { marginTop: top + 8 }]}>
      <Disc glyph={BACK} label="Back" onPress={onBack} />
      <T size={17} line={23} weight="600" color={WHITE} accessibilityRole="header">
        Join the house
      </T>
      {children || <View style={{ width: DISC }} />}
    </View>
  );
}

type DiscProps = { glyph: string; label: string; on?: boolean; disabled?: boolean; onPress: () => void };

const Disc = ({ glyph, label, on, disabled = false, onPress }: DiscProps) => (
  <Press
    label={label}
    selected={on}
    disabled={disabled}
    onPress={() => {
      hapticSelect();
      onPress();
    }}
    style={[styles.disc, on && { backgroundColor: 'rgba(242,159,5,0.9)' }, disabled && { opacity: 0.5 }]}
    pressedStyle={{ transform: [{ scale: 0.98 }] }}
  >
    <Glyph24 d={glyph} size={20} color={on ? INK : WHITE} />
  </Press>
);

const styles = StyleSheet.create({
  panel: {
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    backgroundColor: '#111824',
  },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: DISC,
    marginHorizontal: 16,
  },
  disc: {
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.14)',
  },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, paddingHorizontal: 32 },
});
