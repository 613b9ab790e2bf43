/*
 * Builds a page whose band of face, name and balance folds into a fixed bar as the list scrolls.
 * Layout events fill React state with the frames of the pieces and of the bar's title; once all
 * are in, they become one geometry, which an effect hands to the UI thread and to the collapse
 * hook. From there a single derived pose, driven by scroll progress, feeds the animated styles of
 * the ground, face, name and balance, so scrolling needs no React render.
 */
import { useEffect, useMemo, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import Animated, {
  useAnimatedRef,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';
import { Avatar, colors, HEADER_ROW, PAGE_PAD, space, Text, type } from '@/ui';
import {
  type Frame,
  type LedgerFoldGeometry,
  ledgerGeometry,
  ledgerPose,
  pieceStyle,
  useHeaderCollapse,
} from '../headers';
import { AppHeader, type TitleLayout } from '../headers/app-header';

/**
 * The divisor of the face's scale: 28 / 64 = 0.4375 when folded. The avatar itself is drawn with
 * size "lg", not from this number, so a change to one has to be matched in the other.
 */
const FACE = 64;
const BAR_FACE = 28;
const LINES = Array.from({ length: 30 }, (_, index) => `Line ${index + 1}`);

/** A page whose face and name fold into the bar. */
export function FoldingSection() {
  const scroll = useAnimatedRef<Animated.ScrollView>();
  // The hook follows the scroll view through this ref, so the same ref must be attached to the
  // list below.
  const collapse = useHeaderCollapse(scroll);
  const [pieces, setPieces] = useState<Partial<Record<'band' | 'face' | 'name' | 'balance', Frame>>>({});
  const [bar, setBar] = useState<TitleLayout | null>(null);
  // Called with a piece's name, this returns the layout handler for that piece. The functional
  // update matters because several layout events can arrive before the next render, and each has
  // to keep the frames already stored by the others.
  const measure = (piece: keyof typeof pieces) => (event: LayoutChangeEvent) => {
    const { layout } = event.nativeEvent;
    setPieces((all) => ({ ...all, [piece]: layout }));
  };

  // Stays null until all four frames and the bar's title layout are known, since a fold worked out
  // from a partial set would have no end point for some piece. A new layout of any of them makes a
  // fresh geometry.
  const measured = useMemo(() => {
    const { band, face, name, balance } = pieces;
    if (!band || !face || !name || !balance || !bar) return null;
    return ledgerGeometry(
      { band, face, name, balance, copy: null, bar, top: 0, row: HEADER_ROW },
      {
        faceScale: BAR_FACE / FACE,
        nameScale: type.title3.fontSize / type.title1.fontSize,
        gap: space[2],
        line: type.title1.lineHeight,
      },
    );
  }, [pieces, bar]);

  // Kept in a shared value because the pose is worked out on the UI thread, where React state
  // can't be followed as it changes.
  const geometry = useSharedValue<LedgerFoldGeometry | null>(null);
  const { setBand, progress, reduced } = collapse;
  // The pose and the collapse range come from the same measurement, so both are updated together.
  // Before the first full measurement nothing is sent, and the shared geometry stays null.
  useEffect(() => {
    if (!measured) return;
    geometry.value = measured;
    setBand(measured.expanded, measured.collapsed);
  }, [measured, geometry, setBand]);

  // Null until there is a geometry. The styles below then fall back to empty objects or full
  // opacity, which leaves the pieces at their natural places while they are being measured.
  const pose = useDerivedValue(
    () => geometry.value && ledgerPose(geometry.value, progress.value, reduced.value, 30),
  );
  const ground = useAnimatedStyle(() =>
    pose.value
      ? { opacity: pose.value.ground.opacity, transform: [{ translateY: pose.value.ground.y }] }
      : {},
  );
  const face = useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.face) : {}));
  const name = useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.name) : {}));
  // The balance changes in opacity alone, with no movement of its own, and is fully visible while
  // there is no pose.
  const balance = useAnimatedStyle(() => ({ opacity: pose.value?.balance.opacity ?? 1 }));

  // The band lies over the list, so the list is padded by the band's measured height to start
  // beneath it. The padding is 0 until the first layout event.
  const height = pieces.band?.height ?? 0;
  // Later siblings paint on top, so the order is list, folded bar, band, then header. The header
  // is transparent and holds an empty view 28 wide where the folded face goes, plus an invisible
  // title whose layout tells the real name where to land and how it must fit. That title is hidden
  // from screen readers, so the name isn't read twice.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <Animated.ScrollView
        ref={scroll}
        onLayout={collapse.onViewportLayout}
        contentContainerStyle={{ paddingTop: height, paddingHorizontal: PAGE_PAD }}
      >
        {LINES.map((line) => (
          <Text key={line} style={{ paddingVertical: space[3] }}>
            {line}
          </Text>
        ))}
      </Animated.ScrollView>
      {/* The folded bar, which shows when the band's ground has faded or slid away. */}
      <View
        style={{
          position: 'absolute',
          left: 0,
          right: 0,
          height: HEADER_ROW,
          backgroundColor: colors.accentWash,
        }}
      />
      <View
        onLayout={measure('band')}
        style={{
          position: 'absolute',
          left: 0,
          right: 0,
          alignItems: 'center',
          gap: space[2],
          paddingTop: HEADER_ROW,
          paddingBottom: space[5],
          pointerEvents: 'none',
        }}
      >
        <Animated.View
          style={[{ position: 'absolute', inset: 0, backgroundColor: colors.accentWash }, ground]}
        />
        <Animated.View onLayout={measure('face')} style={face}>
          <Avatar name="Priya Raman" size="lg" />
        </Animated.View>
        <Animated.View onLayout={measure('name')} style={[{ transformOrigin: 'top left' }, name]}>
          <Text variant="title1">Priya Raman</Text>
        </Animated.View>
        <Animated.View onLayout={measure('balance')} style={balance}>
          <Text color={colors.positive}>owes you $86.40</Text>
        </Animated.View>
      </View>
      <View style={{ position: 'absolute', left: 0, right: 0 }}>
        <AppHeader
          background="transparent"
          leading={<View style={{ width: BAR_FACE }} />}
          leadingGap={space[2]}
          title={
            <Text variant="title3" aria-hidden style={{ opacity: 0 }}>
              Priya Raman
            </Text>
          }
          onTitleLayout={setBar}
        />
      </View>
    </View>
  );
}
