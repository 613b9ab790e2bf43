import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, FadeIn, LinearTransition } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, iconSize, PAGE_PAD, pressedOpacity, Row, radius, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { RoundButton } from './round-button';
import { BACK_BUTTON, CAPTION_HEIGHT, ROUND_BUTTON, useFrame } from './scan-frame';
import { ScanOverlay } from './scan-overlay';

type Torch = { on: boolean; onToggle: () => void };
type Zoom = { canOut: boolean; canIn: boolean; onOut: () => void; onIn: () => void };

type ScanScreenProps = {
  /** Fills the screen. */
  background: ReactNode;
  /** Stands in the frame. */
  framed?: ReactNode;
  caption: string;
  onBack: () => void;
  backLabel?: string;
  onLibrary?: () => void;
  torch?: Torch;
  zoom?: Zoom;
  sweeping: boolean;
  /** A new key lets the sheet's new content fade in. */
  sheetKey: string;
  sheet: ReactNode;
};

/** The page of the scanner: a picture, a frame in it, and a sheet below. */
export function ScanScreen({
  background,
  framed,
  caption,
  onBack,
  backLabel,
  onLibrary,
  torch,
  zoom,
  sweeping,
  sheetKey,
  sheet,
}: ScanScreenProps) {
  const frame = useFrame();
  const safe = useSafeAreaInsets();
  const [still] = useState(reduceMotion);
  const layout = still ? undefined : SHEET_LAYOUT;
  return (
    <View style={styles.page}>
      <StatusBar style="light" />
      <View style={StyleSheet.absoluteFill}>{background}</View>
      {framed && (
        <View style={[styles.framed, { left: frame.x, top: frame.y, width: frame.w, height: frame.h }]}>
          {framed}
        </View>
      )}
      <ScanOverlay frame={frame} sweeping={sweeping} pale={!framed} />
      <Text
        variant="caption"
        role="heading"
        color={colors.onInk}
        numberOfLines={1}
        style={[styles.caption, { top: frame.y + frame.h + space[3] }]}
      >
        {caption}
      </Text>
      <BackButton label={backLabel} onPress={onBack} />
      <View style={styles.bottom}>
        {(onLibrary || torch) && (
          <Animated.View layout={layout} style={styles.buttons}>
            {onLibrary ? (
              <RoundButton icon="image" label="Choose from photos" onPress={onLibrary} />
            ) : (
              <View style={{ width: ROUND_BUTTON }} />
            )}
            {zoom && <ZoomPill {...zoom} />}
            {torch && (
              <RoundButton
                icon={torch.on ? 'flash' : 'flash-off'}
                label="Torch"
                checked={torch.on}
                onPress={torch.onToggle}
              />
            )}
          </Animated.View>
        )}
        <Animated.View layout={layout} style={[styles.sheet, { paddingBottom: safe.bottom + space[6] }]}>
          <View style={styles.grabber} />
          <Animated.View key={sheetKey} entering={still ? undefined : SHEET_IN}>
            {sheet}
          </Animated.View>
        </Animated.View>
      </View>
    </View>
  );
}

type BackButtonProps = { label?: string; onPress: () => void; onPage?: boolean };

/** `onPage`: on the light ground of a page, not on a picture. */
export function BackButton({ label = 'Close scan', onPress, onPage = false }: BackButtonProps) {
  const safe = useSafeAreaInsets();
  return (
    <Press
      label={label}
      onPress={onPress}
      style={[
        styles.back,
        {
          top: safe.top + space[3],
          backgroundColor: onPage ? colors.sunk : alpha(colors.onInk, 0.22),
          outlineColor: onPage ? colors.text : colors.onInk,
        },
      ]}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name="arrow-back" size={iconSize.lg} color={onPage ? colors.text : colors.onInk} />
    </Press>
  );
}

function ZoomPill({ canOut, canIn, onOut, onIn }: Zoom) {
  return (
    <Row style={{ borderRadius: radius.full, backgroundColor: colors.card }}>
      <ZoomStep icon="remove" label="Zoom out" enabled={canOut} onPress={onOut} />
      <ZoomStep icon="add" label="Zoom in" enabled={canIn} onPress={onIn} />
    </Row>
  );
}

type ZoomStepProps = { icon: IconName; label: string; enabled: boolean; onPress: () => void };

const ZoomStep = ({ icon, label, enabled, onPress }: ZoomStepProps) => (
  <Press
    label={label}
    disabled={!enabled}
    onPress={onPress}
    style={styles.zoomStep}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    <Icon name={icon} size={iconSize.lg} color={enabled ? colors.text : colors.textMuted} />
  </Press>
);

const SHEET_IN = FadeIn.duration(220);
const SHEET_LAYOUT = LinearTransition.duration(300).easing(Easing.bezier(0.32, 0.72, 0, 1));

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000000', overflow: 'hidden' },
  framed: { position: 'absolute', borderRadius: radius.md, overflow: 'hidden', pointerEvents: 'none' },
  caption: {
    position: 'absolute',
    left: PAGE_PAD,
    right: PAGE_PAD,
    minHeight: CAPTION_HEIGHT,
    textAlign: 'center',
    pointerEvents: 'none',
  },
  back: {
    position: 'absolute',
    left: PAGE_PAD,
    width: BACK_BUTTON,
    height: BACK_BUTTON,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
  bottom: { position: 'absolute', left: 0, right: 0, bottom: 0, gap: space[4], pointerEvents: 'box-none' },
  buttons: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: PAGE_PAD,
    pointerEvents: 'box-none',
  },
  sheet: {
    paddingTop: space[2],
    paddingHorizontal: PAGE_PAD,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
    backgroundColor: colors.card,
  },
  grabber: {
    alignSelf: 'center',
    width: 36,
    height: 4,
    marginBottom: space[4],
    borderRadius: 2,
    backgroundColor: colors.border,
  },
  zoomStep: { width: 48, height: 56, alignItems: 'center', justifyContent: 'center' },
});
