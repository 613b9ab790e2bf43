/*
 * Draws a scene in which a bill is divided by nights at home, as a timed sequence on one panel. A
 * single beat number from useBeats drives it: each part compares that number with its entry in
 * BEAT and then appears, grows or counts. The frame works out the shares once and hands every
 * person's equal and final share to a Timeline row, which animates from one to the other. The
 * summary below shows Lunda's two amounts from the same result, so rows and summary agree.
 */
import { useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Pattern, Rect } from 'react-native-svg';
import {
  DAYS_BILL_CENTS,
  DAYS_BILL_DAYS,
  DAYS_LUNDA_AWAY,
  daysHomeSplit,
  nightsHome,
  PEOPLE,
  personName,
} from '@/first-run/demo';
import {
  Appear,
  Counted,
  Face,
  type FaceKey,
  GOLD_INK,
  Grow,
  INK,
  MARIGOLD,
  MUTED,
  money,
  POSITIVE,
  SUNK,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { duration } from '@/ui/base/motion';
import { Icon } from '@/ui/icons/icon';
import { Panel } from '../../page/panel';

/**
 * Has to outlast the last entry of BEATS: 3600 leaves 400 ms in which the saving can be seen.
 */
export const DAYS_SCENE_MS = 4000;

const BEATS = [100, 600, 800, 1900, 2200, 2700, 3600];
/**
 * Places in BEATS, counted from one, so that 0 can mean that nothing has begun: split is 4 and
 * belongs to the fourth entry, 1900. Adding or removing a moment in BEATS shifts every number
 * after it here.
 */
const BEAT = { bill: 1, chip: 2, bars: 3, split: 4, nights: 5, amounts: 6, saves: 7 };
/**
 * Bars start one after another: the third row, index 2, begins 160 ms after the beat.
 */
const BAR_STEP_MS = 80;

const GROUND = '#E6EDF3';
const CREAM = '#FDF0D5';
const HATCH = '#C6C8CF';

/** Lunda's time, as parts of the bill's: home, then away, then home again. */
const BEFORE = 0.337;
const AWAY = DAYS_LUNDA_AWAY / DAYS_BILL_DAYS;
/**
 * Taken as the rest, so that the three parts add up to one whatever the demo's days are. With a
 * quarter of the time away it would be 1 − 0.337 − 0.25 = 0.413.
 */
const AFTER = 1 - BEFORE - AWAY;
/**
 * 0.25 becomes "25%". The const assertion keeps the template type that a style's width and left
 * ask for; a plain string would not type-check.
 */
const percent = (part: number) => `${part * 100}%` as const;

/** A bill is split by the nights that everybody was home. */
export function DaysHomeFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // The function itself is passed, not its result, so React calls it on the first render only and
  // the amounts stay the same while the beats re-render the frame.
  const [{ shares, equal, lundaSaves }] = useState(daysHomeSplit);

  // The cards are placed absolutely and most parts stay mounted while hidden, so a part that
  // appears doesn't push the others. In the summary, the no-break space after "not" keeps that
  // word on the same line as the struck amount.
  return (
    <Panel ground={GROUND}>
      <Appear on={beat >= BEAT.bill} style={styles.bill}>
        <View style={styles.row}>
          <View style={styles.tile}>
            <Icon name="flash-outline" size={20} color={INK} />
          </View>
          <View style={{ flex: 1 }}>
            <T size={15} weight="600">
              Electricity & gas
            </T>
            <T size={12} color={MUTED}>
              1 Jul – 30 Sep · {DAYS_BILL_DAYS} days
            </T>
          </View>
          <Counted to={DAYS_BILL_CENTS} go={beat >= BEAT.bill}>
            {(cents) => (
              <T size={22} weight="700" track={-0.4}>
                ${Math.round(cents / 100)}
              </T>
            )}
          </Counted>
        </View>
        <Appear on={beat >= BEAT.chip} style={styles.chip}>
          <Icon name="home-outline" size={14} color={GOLD_INK} />
          <T size={12} weight="600" color={GOLD_INK}>
            Split by days at home
          </T>
        </Appear>
      </Appear>

      <View style={styles.timelines}>
        {PEOPLE.map(({ key, name }, index) => (
          <Timeline
            key={key}
            who={key}
            name={name}
            index={index}
            beat={beat}
            from={equal[key]}
            to={shares[key]}
          />
        ))}
      </View>

      <Appear on={beat >= BEAT.amounts} style={styles.summary}>
        <Face who="lunda" size={32} />
        <T size={13} color={WHITE} style={{ flex: 1 }}>
          {personName('lunda')} pays{' '}
          <T size={13} weight="700" color={WHITE}>
            {money(shares.lunda)}
          </T>
          {', not\u00A0'}
          <T size={13} color="rgba(255,255,255,0.55)" style={{ textDecorationLine: 'line-through' }}>
            {money(equal.lunda)}
          </T>
        </T>
        <Appear on={beat >= BEAT.saves} style={styles.saving}>
          <T size={12} weight="700">
            −{money(lundaSaves)}
          </T>
        </Appear>
      </Appear>
    </Panel>
  );
}

/**
 * The whole beat is passed on, not a flag, because a row reacts to four of them: bars, split,
 * nights and amounts. The two shares, from and to, are in cents.
 */
type TimelineProps = {
  who: FaceKey;
  name: string;
  index: number;
  beat: number;
  from: number;
  to: number;
};

/**
 * Lays two versions of the bar in the same place and fades from the whole one to the one in
 * pieces. The pieces use Lunda's proportions, so a second person with time away would need parts
 * of their own.
 */
function Timeline({ who, name, index, beat, from, to }: TimelineProps) {
  // Somebody who was home for the whole bill keeps the whole bar and the quiet colours. Their
  // nights count from DAYS_BILL_DAYS to the same number, so the figure stands still.
  const away = nightsHome(who) < DAYS_BILL_DAYS;
  const split = away && beat >= BEAT.split;

  return (
    <View style={styles.timeline}>
      <Face who={who} size={26} />
      <View style={{ width: 54 }}>
        <T size={13} weight="600" numberOfLines={1}>
          {name}
        </T>
        <Counted from={DAYS_BILL_DAYS} to={nightsHome(who)} go={beat >= BEAT.nights}>
          {(nights) => (
            <T size={11} numberOfLines={1} color={away && beat >= BEAT.nights ? GOLD_INK : MUTED}>
              {Math.round(nights)} nights
            </T>
          )}
        </Counted>
      </View>
      <View style={styles.bars}>
        <Appear on={!split} ms={duration.base}>
          <Grow on={beat >= BEAT.bars} delay={index * BAR_STEP_MS} style={styles.bar} />
        </Appear>
        {away && (
          <Appear on={split} ms={duration.base} style={styles.stays}>
            <View style={[styles.stay, styles.leaving, { width: percent(BEFORE) }]} />
            <Hatch />
            <View style={[styles.stay, styles.backHome, { width: percent(AFTER) }]} />
            <View style={styles.away}>
              <T size={10} weight="600" color={MUTED}>
                away
              </T>
            </View>
          </Appear>
        )}
      </View>
      <Counted from={from} to={to} go={beat >= BEAT.amounts} ms={2 * duration.slow}>
        {(cents) => (
          <T
            size={13}
            weight="700"
            color={away && beat >= BEAT.amounts ? POSITIVE : INK}
            style={styles.amount}
          >
            {money(cents)}
          </T>
        )}
      </Counted>
    </View>
  );
}

/** Time away. */
function Hatch() {
  // A browser's page shares its patterns.
  const stripes = `hatch${useId()}`;
  // A tile is 6 wide and its stripe 3, so stripes and gaps are equally broad before the pattern is
  // turned by 45 degrees. Units of user space keep them that broad however wide the hatch gets.
  return (
    <View style={styles.hatch}>
      <Svg width="100%" height="100%">
        <Defs>
          <Pattern
            id={stripes}
            width={6}
            height={6}
            patternUnits="userSpaceOnUse"
            patternTransform="rotate(45)"
          >
            <Rect width={3} height={6} fill={HATCH} />
          </Pattern>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${stripes})`} />
      </Svg>
    </View>
  );
}

/**
 * Spread first into a style, so that the style's own keys win. Without the const assertion,
 * position would widen to string and no longer fit a view's style.
 */
const card = { position: 'absolute', left: 18, right: 18, borderRadius: 20, backgroundColor: WHITE } as const;

/**
 * The two solid stays have widths in percent and the hatch flexes into what is left, so it also
 * absorbs the two gaps of 2. The word "away" is placed absolutely from the same fractions and
 * hangs at 12, just under the bar's height of 10, so it takes no room in the row.
 */
const styles = StyleSheet.create({
  bill: { ...card, top: 18, gap: 10, padding: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  tile: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: SUNK,
  },
  chip: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 28,
    paddingHorizontal: 12,
    borderRadius: 999,
    backgroundColor: CREAM,
  },
  timelines: { ...card, top: 146, gap: 4, paddingVertical: 12, paddingHorizontal: 14 },
  timeline: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  amount: { width: 60, textAlign: 'right' },
  bars: { flex: 1, height: 10 },
  bar: { height: 10, borderRadius: 5, backgroundColor: INK },
  stays: { position: 'absolute', inset: 0, flexDirection: 'row', gap: 2 },
  stay: { height: 10, backgroundColor: INK },
  leaving: { borderTopLeftRadius: 5, borderBottomLeftRadius: 5 },
  backHome: { borderTopRightRadius: 5, borderBottomRightRadius: 5 },
  away: {
    position: 'absolute',
    left: percent(BEFORE),
    top: 12,
    width: percent(AWAY),
    alignItems: 'center',
  },
  hatch: {
    flex: 1,
    height: 10,
    borderWidth: 1,
    borderColor: HATCH,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: WHITE,
  },
  summary: {
    position: 'absolute',
    left: 18,
    right: 18,
    bottom: 18,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: 18,
    backgroundColor: INK,
  },
  saving: {
    height: 26,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 999,
    backgroundColor: MARIGOLD,
  },
});
