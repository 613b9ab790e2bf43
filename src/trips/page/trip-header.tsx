/*
 * Draws the trip's header as a layer over the page: a band with cover, phase, name, dates and day
 * ring, and a bar with the buttons on top of it. The boxes measured in the band and the bar go
 * through useFoldMeasures and foldOf into a geometry, from which useFoldLook gets each piece's
 * style as the page scrolls. The bar's own title is transparent and serves to measure where the
 * band's name must land. Everything but the bar lets touches through to the page.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { GroupRecord } from '@/core/records';
import { Chip, colors, control, HEADER_ROW, PAGE_PAD, Row, space, Text, TightText, type } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { type HeaderCollapse, useFoldMeasures } from '@/ui/headers';
import { AppHeader } from '@/ui/headers/app-header';
import { TripCover } from '@/ui/icons/trip-cover';
import { phaseLabel, tripPhase, tripPlaceAndDates } from '../model/trip-rules';
import { DayRing } from './day-ring';
import { ringCopy } from './ring-copy';
import { BAR_COVER_SIZE, BAR_SLOT, COVER_SIZE, foldOf, NUMERAL_RAISE, useFoldLook } from './trip-header-fold';

/** The height of the folded bar, below the system bar. */
export const TRIP_BAR = control.row;

/** The open header's height there, until it has been measured. */
export const TRIP_HEADER_ESTIMATE =
  HEADER_ROW +
  2 * space[2] +
  control.chip +
  type.title1.lineHeight +
  space[1] +
  type.caption.lineHeight +
  space[6];

/**
 * The open ring's size. The numeral and the word below it are placed by sums from this, so DayRing
 * must get the same value.
 */
const RING = 70;
/**
 * The size of the faint cover in the background. It sticks out past the right edge by 0.28 of
 * this, about 47 of 168, and the ground's hidden overflow cuts that part off.
 */
const BLEED = 168;
const NUMERAL_LINE = type.title2.lineHeight;

type TripHeaderProps = {
  group: GroupRecord;
  /**
   * Comes from the page, which ties it to its scroll view; the fold follows that scroll.
   */
  collapse: HeaderCollapse;
  onBack: () => void;
  onSettings: () => void;
  /** Hears the open header's height, the system bar included. */
  onExpandedHeight?: (height: number) => void;
};

/** The head of the trip's page: cover, name and day ring, which fold into a bar. */
export function TripHeader({ group, collapse, onBack, onSettings, onExpandedHeight }: TripHeaderProps) {
  // The band's padding, the backdrop's height, the large cover's place and the fold geometry all
  // count from this inset, so they must share one value.
  const { top } = useSafeAreaInsets();
  // Each call of box gives the layout handler for one piece, and its name must be one that foldOf
  // waits for. If a needed piece went unmeasured, foldOf would keep returning null and the header
  // would stay in its open look.
  const { box, measureBar, nameRoom, geometry } = useFoldMeasures({
    collapse,
    geometryOf: foldOf(top),
    onExpandedHeight,
  });
  const look = useFoldLook(geometry, collapse);
  // Sets both the chip's label and its look: only an active trip has it selected.
  const phase = tripPhase(group);
  // The aside can be missing, as it is while a trip is being planned; then nothing is drawn under
  // the ring.
  const ring = ringCopy(group);
  const line = tripPlaceAndDates(group);
  const { cover } = group.settings;

  // Later siblings lie over earlier ones, so the order here is the stacking: backdrop, ground,
  // band, hairline, bar. The backdrop has the fixed height of the folded bar and keeps that strip
  // filled while the ground moves. The name stands in the band twice, wrapped and on a single
  // line, with both opacities taken from one pose. The single line is hidden from screen readers
  // because it repeats the wrapped one.
  return (
    <View style={styles.header}>
      <View style={[styles.backdrop, { height: top + TRIP_BAR }]} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.ground, look.ground]}>
        <Animated.View style={[{ position: 'absolute', top, right: -0.28 * BLEED }, look.cover]}>
          <TripCover cover={cover} size={BLEED} strokeWidth={1.4} color={colors.onInk} />
        </Animated.View>
      </Animated.View>

      <TightText>
        <View
          onLayout={box('band')}
          style={{
            paddingTop: top + HEADER_ROW,
            paddingBottom: space[6],
            paddingHorizontal: PAGE_PAD,
            pointerEvents: 'none',
          }}
        >
          <Row onLayout={box('content')} style={{ gap: space[4], marginTop: space[2] }}>
            <View onLayout={box('column')} style={{ flex: 1, minWidth: 0, alignItems: 'flex-start' }}>
              <Row onLayout={box('coverRow')} style={{ gap: space[3], marginBottom: space[2] }}>
                <Animated.View onLayout={box('emoji')} style={look.emoji}>
                  <TripCover cover={cover} size={COVER_SIZE} color={colors.onInk} />
                </Animated.View>
                <Animated.View style={look.chip}>
                  <Chip label={phaseLabel(phase)} selected={phase === 'active'} />
                </Animated.View>
              </Row>
              <Animated.View
                onLayout={box('name')}
                style={[{ maxWidth: '100%', transformOrigin: 'top left' }, look.name]}
              >
                <Animated.View style={look.wrappedName}>
                  <Text variant="title1" color={colors.onNavy} numberOfLines={nameLines(2)}>
                    {group.name}
                  </Text>
                </Animated.View>
                {/* As wide as its text, whatever the name above it takes, but no wider than the page: browsers scroll there. */}
                <View
                  aria-hidden
                  importantForAccessibility="no-hide-descendants"
                  style={{
                    position: 'absolute',
                    top: 0,
                    left: 0,
                    width: nameRoom ?? 2000,
                    alignItems: 'flex-start',
                  }}
                >
                  <Animated.View onLayout={box('copy')} style={[{ maxWidth: nameRoom }, look.copy]}>
                    <Text variant="title1" color={colors.onNavy} numberOfLines={1}>
                      {group.name}
                    </Text>
                  </Animated.View>
                </View>
              </Animated.View>
              {line !== '' && (
                <Animated.View style={[{ maxWidth: '100%', marginTop: space[1] }, look.line]}>
                  <Text variant="caption" color={colors.onNavyMuted} numberOfLines={nameLines()}>
                    {line}
                  </Text>
                </Animated.View>
              )}
            </View>
            <View onLayout={box('ringColumn')} style={{ alignItems: 'center', gap: space[2] }}>
              <Animated.View onLayout={box('ring')} style={look.ring}>
                <DayRing
                  progress={ring.progress}
                  size={RING}
                  color={colors.onNavy}
                  spoken={`${ring.label} ${ring.sub}`}
                />
                <Animated.View style={[styles.numeral, look.numeral]}>
                  <Text variant="title2" tabular color={colors.onNavy} allowFontScaling={false}>
                    {ring.label}
                  </Text>
                </Animated.View>
                <Animated.View style={[styles.sub, look.sub]}>
                  <Text variant="micro" color={colors.onNavyMuted} allowFontScaling={false}>
                    {ring.sub}
                  </Text>
                </Animated.View>
              </Animated.View>
              {ring.aside && (
                <Animated.View style={look.aside}>
                  <Text variant="caption" color={colors.onNavyMuted}>
                    {ring.aside}
                  </Text>
                </Animated.View>
              )}
            </View>
          </Row>
        </View>
      </TightText>
      <Animated.View style={[styles.hairline, look.hairline]} />

      <View style={styles.bar}>
        <AppHeader
          variant="dark"
          background="transparent"
          onBack={onBack}
          backLabel="Back"
          actions={[{ icon: 'settings-outline', label: 'Trip settings', onPress: onSettings }]}
          slotWidth={BAR_SLOT}
          leading={
            <View aria-hidden importantForAccessibility="no-hide-descendants">
              <TripCover cover={cover} size={BAR_COVER_SIZE} color={colors.onInk} />
            </View>
          }
          title={group.name}
          // The pieces that come down from the band show in its place.
          titleStyle={{ opacity: 0 }}
          onTitleLayout={measureBar}
          style={styles.through}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  through: { pointerEvents: 'box-none' },
  header: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  backdrop: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    backgroundColor: colors.tripDeep,
    pointerEvents: 'none',
  },
  ground: { overflow: 'hidden', backgroundColor: colors.tripDeep, pointerEvents: 'none' },
  numeral: {
    position: 'absolute',
    top: (RING - NUMERAL_LINE) / 2,
    left: 0,
    right: 0,
    height: NUMERAL_LINE,
    alignItems: 'center',
  },
  sub: {
    position: 'absolute',
    top: (RING + NUMERAL_LINE) / 2 - NUMERAL_RAISE,
    left: 0,
    right: 0,
    alignItems: 'center',
  },
  hairline: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: StyleSheet.hairlineWidth,
    backgroundColor: colors.borderStrong,
    pointerEvents: 'none',
  },
  bar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
});
