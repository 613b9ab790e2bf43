import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedReaction } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { HEADER_ROW, isAndroid, space, TightText, type } from '@/ui';
import { Press } from '@/ui/controls/press';
import { type HeaderCollapse, useFoldMeasures } from '@/ui/headers';
import { AppHeader, type HeaderAction } from '@/ui/headers/app-header';
import { FOLD, foldOf, useFoldLook } from './ledger-band-fold';
import { BarName, NameOnOneLine, WrappedName } from './ledger-band-name';
import { FACE, HERO_BALANCE_GAP, HERO_FACE, HERO_NAME_GAP, heroStyle, ledgerGround } from './ledger-frame';

/** From so far on the header's bar takes the touches, and no longer the band. */
const FOLDED = 0.5;

/** The open band's height below the header's bar, until it has been measured. */
export const OPEN_ESTIMATE =
  space[2] +
  HERO_FACE +
  HERO_NAME_GAP +
  type.title1.lineHeight +
  HERO_BALANCE_GAP +
  type.title2.lineHeight +
  type.caption.lineHeight +
  space[4];

type LedgerBandProps = {
  collapse: HeaderCollapse;
  name: string;
  /** The person's face, as large as it gets. */
  face: ReactNode;
  /** What a press on the face does, when it is not the same as on the name. */
  facePress?: { label: string; onPress: () => void; busy: boolean };
  /** Tells more about the person. */
  onAbout?: () => void;
  balance: ReactNode;
  actions: readonly HeaderAction[];
  /** Hears the open band's height, the system bar included. */
  onExpandedHeight: (height: number) => void;
};

/** Face, name and balance of a person, which fold into the page's header as the log is scrolled back. */
export function LedgerBand(props: LedgerBandProps) {
  const { collapse, name, face, onAbout, balance, actions, onExpandedHeight } = props;
  const { top } = useSafeAreaInsets();
  const { box, measureBar, nameRoom, geometry } = useFoldMeasures({
    collapse,
    geometryOf: foldOf(top, Boolean(balance)),
    onExpandedHeight,
  });
  const look = useFoldLook(geometry, collapse);
  const folded = useFolded(collapse);
  const about = onAbout && { label: `About ${name}`, onPress: onAbout, busy: false };
  const facePress = props.facePress ?? about;

  return (
    <View onLayout={box('band')} style={styles.band}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.ground, look.ground]} />
      <TightText>
        <View style={[heroStyle(top + HEADER_ROW), styles.through]}>
          <Animated.View onLayout={box('face')} style={look.face}>
            <Touchable press={facePress} off={folded}>
              {face}
            </Touchable>
          </Animated.View>
          <Animated.View onLayout={box('name')} style={[styles.name, look.name]}>
            <Touchable press={about} off={folded} heading={name}>
              <Animated.View style={look.wrappedName}>
                <WrappedName name={name} more={Boolean(about)} />
              </Animated.View>
              <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.copy}>
                <Animated.View onLayout={box('copy')} style={[{ maxWidth: nameRoom }, look.copy]}>
                  <NameOnOneLine name={name} more={Boolean(about)} />
                </Animated.View>
              </View>
            </Touchable>
          </Animated.View>
          {balance && (
            <Animated.View onLayout={box('balance')} style={[styles.balance, look.balanceClip]}>
              <Animated.View style={look.balance}>{balance}</Animated.View>
            </Animated.View>
          )}
        </View>
      </TightText>
      <View style={styles.bar}>
        <AppHeader
          variant="dark"
          background="transparent"
          fallback="/friends"
          actions={actions}
          leadingGap={FOLD.gap}
          leading={
            <Touchable press={facePress} off={!folded} reach={space[2]}>
              <View style={{ width: FACE, height: FACE }} />
            </Touchable>
          }
          title={
            <Touchable press={about} off={!folded} heading={name} reach={space[2]}>
              <BarName name={name} more={Boolean(about)} />
            </Touchable>
          }
          onTitleLayout={measureBar}
          style={styles.through}
        />
      </View>
    </View>
  );
}

type TouchableProps = {
  press?: { label: string; onPress: () => void; busy: boolean };
  /** Its twin in the other state of the fold is in use. */
  off: boolean;
  /** For a name: what the page is called by. */
  heading?: string;
  /** How far touches count beyond it. */
  reach?: number;
  children: ReactNode;
};

/** The face and the name stand in the band and in the bar; touches and screen readers find only one of each. */
function Touchable({ press, off, heading, reach, children }: TouchableProps) {
  const hidden = off && ({ 'aria-hidden': true, importantForAccessibility: 'no-hide-descendants' } as const);
  const called = heading && ({ role: 'heading', 'aria-label': heading } as const);
  if (!press) {
    return (
      <View {...(called && { ...called, accessible: true })} {...hidden} style={styles.still}>
        {children}
      </View>
    );
  }
  return (
    // Phones would read the name twice.
    <View {...(!isAndroid && called)} {...hidden} style={{ pointerEvents: off ? 'none' : 'auto' }}>
      <Press
        label={press.label}
        onPress={press.onPress}
        disabled={off || press.busy}
        busy={press.busy}
        reach={reach}
        pressedStyle={[{ opacity: 0.6 }, !heading && { transform: [{ scale: 0.97 }] }]}
      >
        {children}
      </Press>
    </View>
  );
}

function useFolded({ progress }: HeaderCollapse): boolean {
  const [folded, setFolded] = useState(false);
  useAnimatedReaction(
    () => progress.value >= FOLDED,
    (now, before) => {
      if (before !== null && now !== before) scheduleOnRN(setFolded, now);
    },
  );
  return folded;
}

const styles = StyleSheet.create({
  band: { position: 'absolute', zIndex: 2, top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  through: { pointerEvents: 'box-none' },
  still: { pointerEvents: 'none' },
  ground: { backgroundColor: ledgerGround(), pointerEvents: 'none' },
  name: { maxWidth: '100%', marginTop: HERO_NAME_GAP, transformOrigin: 'top left' },
  copy: { position: 'absolute', top: 0, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  balance: { marginTop: HERO_BALANCE_GAP, overflow: 'hidden', pointerEvents: 'none' },
  bar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
});
