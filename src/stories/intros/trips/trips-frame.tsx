/*
 * Draws the opening page of the trips story: a tilted trip card over a photo, then chips that tell
 * who added what. TripsFrame holds the words and the two ways on, Scene times the entrances, and
 * TripTicket is a still drawing with no state. The spoken description comes ready made from
 * PICTURES, so a change to the chips' data has to be matched there. As the run is Scene's key, a
 * new run plays the entrances again.
 */
import { StyleSheet, View } from 'react-native';
import {
  ADDED_CHIPS,
  PEOPLE,
  personName,
  TRIP_CARD_NAME,
  TRIP_DAY,
  TRIP_DAYS,
  TRIP_SPAN,
} from '@/first-run/demo';
import { Appear, Cta, castShadow, Face, MUTED, T, useBeats, WHITE } from '@/first-run/story-kit';
import { TripPhotoFill } from '@/trips/invitation';
import { colors } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { TripCover } from '@/ui/icons/trip-cover';
import { ButtonColumn, QuietButton } from '../../page/buttons';
import { CornerTile, OpeningPage } from '../../page/opening-page';
import { AmountChip } from '../amount-chip';
import type { SceneProps } from '../intro-pager';
import { PICTURES } from './pictures';

/**
 * The card comes at 150 and the chips at 700, 1150 and 1600. Only the first chip is named in BEAT;
 * the others count on from it.
 */
const BEATS = [150, 700, 1150, 1600];
const BEAT = { card: 1, chip1: 2 };
/**
 * Leaves 600 after the third chip for the whole picture to be seen.
 */
export const TRIPS_SCENE_MS = 2200;

/** Where the chips land, in their order. */
const CHIPS = [
  { rotate: -2, place: { left: 14, top: 256 } },
  { rotate: 2, place: { right: 16, top: 324 } },
  { rotate: -1, place: { left: 28, top: 392 } },
];

/** The first page: a trip, and who added what to it. */
export function TripsFrame({
  scene,
  onNext,
  onCode,
}: SceneProps & { onNext: () => void; onCode: () => void }) {
  return (
    <OpeningPage
      picture={PICTURES.trip}
      ground={colors.tripDeep}
      eyebrow="TRIPS"
      eyebrowColor={colors.tripAccent}
      title="Trips with friends, split as you go."
      body="Everyone adds what they pay. Hovi settles it once you're home."
      footer={
        <ButtonColumn>
          <Cta label="See how it works" onPress={onNext} />
          <QuietButton
            title="I have a trip code"
            icon={<Icon name="ticket-outline" size={18} color={MUTED} />}
            onPress={onCode}
          />
        </ButtonColumn>
      }
    >
      {(scale) => (
        <>
          <TripPhotoFill shade={0.18} />
          <CornerTile scale={scale} top={48} color={colors.tripDeep}>
            <Icon name="airplane-outline" size={22} color={WHITE} />
          </CornerTile>
          <Scene key={scene.run} paused={scene.paused} />
        </>
      )}
    </OpeningPage>
  );
}

/**
 * Chip number index shows at beat 2 + index and takes its tilt and place from the same position in
 * CHIPS. The two lists must therefore keep the same order, and CHIPS must be at least as long: an
 * extra chip would have no place, and its beat, 5, would never come, as BEATS holds four times.
 */
function Scene({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  return (
    <>
      <Appear on={beat >= BEAT.card} rotate={3} style={styles.ticket}>
        <TripTicket />
      </Appear>
      {ADDED_CHIPS.map(({ key, by, short, cents }, index) => (
        <AmountChip
          key={key}
          who={by}
          text={`${personName(by)} added ${short}`}
          cents={cents}
          on={beat >= BEAT.chip1 + index}
          {...CHIPS[index]!}
        />
      ))}
    </>
  );
}

/**
 * The bar has one segment for each day, and days count from 0 here, so on day 3 the segments 0, 1
 * and 2 are coloured and today counts as begun. Each face after the first slides 7 under its
 * neighbour's edge: at size 20, a face adds 13 to the row, so four take 20 + 3 × 13 = 59.
 */
const TripTicket = () => (
  <>
    <View style={styles.head}>
      <View style={styles.cover}>
        <TripCover cover="mountains" size={18} color={colors.tripDeep} strokeWidth={2} />
      </View>
      <View style={{ flex: 1 }}>
        <T size={13} line={17} weight="700" numberOfLines={1}>
          {TRIP_CARD_NAME}
        </T>
        <T size={11} line={15} color={MUTED}>
          {TRIP_SPAN}
        </T>
      </View>
    </View>
    <View style={{ flexDirection: 'row', gap: 4 }}>
      {Array.from({ length: TRIP_DAYS }, (_, day) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the bar is its day
          key={day}
          style={[styles.day, day < TRIP_DAY && { backgroundColor: colors.tripAccent }]}
        />
      ))}
    </View>
    <View style={styles.foot}>
      <T size={11} line={14} weight="600" color={colors.tripAccent}>
        Day {TRIP_DAY} of {TRIP_DAYS}
      </T>
      <View style={{ flexDirection: 'row' }}>
        {PEOPLE.map(({ key }, place) => (
          <Face key={key} who={key} size={20} ring={WHITE} style={place > 0 && { marginLeft: -7 }} />
        ))}
      </View>
    </View>
  </>
);

/**
 * The ticket hangs from the right edge, and its padding leaves 176 − 28 = 148 for the contents.
 * The day segments have no width of their own and share that space equally, less the gaps of 4, so
 * a longer trip gets thinner segments in the same bar.
 */
const styles = StyleSheet.create({
  ticket: {
    position: 'absolute',
    right: 14,
    top: 110,
    width: 176,
    gap: 12,
    padding: 14,
    borderRadius: 18,
    backgroundColor: WHITE,
    ...castShadow(0.18, 12, 8),
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  cover: {
    width: 34,
    height: 34,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.tripWash,
  },
  day: { flex: 1, height: 5, borderRadius: 999, backgroundColor: colors.tripWash },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
