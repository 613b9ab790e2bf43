/*
 * Shows a period's spending in three stacked cards: the total, some of its expenses, and what each
 * person paid. The beat from useBeats moves from the top card to the bottom one: the total counts
 * up, the rows come in, the rows split by item flash, and then the bars grow. The figures are
 * computed on the first render and reach the people's card through ChippedIn, which only draws
 * what it is given.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { chippedIn, PERIOD, PERIOD_SHOWN, PERIOD_SINCE, periodTotal } from '@/first-run/demo';
import {
  Appear,
  Counted,
  FAINT,
  Face,
  type FaceKey,
  Grow,
  HAIRLINE,
  INK,
  MARIGOLD,
  MoneyFigure,
  MUTED,
  money,
  SUNK,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { FadeIn } from '@/ui/base/fade-in';
import { duration } from '@/ui/base/motion';
import { alpha, palette } from '@/ui/base/palette';
import { Icon, type IconName } from '@/ui/icons/icon';
import { Panel } from '../../page/panel';

/**
 * Leaves room for the slowest bars: a third person's starts 160 ms after the beat at 1300 and
 * takes 600, so it is done at 2060.
 */
export const PERIOD_SCENE_MS = 2600;

const BEATS = [100, 500, 900, 1300, 1300];
/**
 * Numbers count from one into BEATS. The flash lasts from 900 to 1300, and its end shares that
 * moment with the start of the bars. Tests use >= and <, so nothing depends on beat 4 being
 * rendered by itself.
 */
const BEAT = { total: 1, rows: 2, flash: 3, flashOff: 4, bars: 5 };
/** What steps back on the dark card, as faint ink does on white. */
const FAINT_ON_PINE = 'rgba(255,255,255,0.55)';
const ROW_STEP_MS = 30;
const BAR_MS = 600;
const BAR_STEP_MS = 80;

/**
 * Keys are the category texts of the demo's expenses. The type accepts any string and the lookup
 * asserts a result, so the compiler won't tell when a new category has no icon here.
 */
const CATEGORY_ICONS: Readonly<Record<string, IconName>> = {
  Groceries: 'cart-outline',
  Bills: 'flash-outline',
  'Eating out': 'restaurant-outline',
  Household: 'home-outline',
};

/** What the house spent, and who paid for it. */
export function PeriodFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // Passed uncalled, as is chippedIn below, so that neither is worked out again at every beat.
  const [total] = useState(periodTotal);
  const [people] = useState(chippedIn);
  // True for beat 3 alone; from 4 on the highlight goes off and stays off.
  const flashes = beat >= BEAT.flash && beat < BEAT.flashOff;

  // FadeIn has no switch, unlike Appear, so the rows are mounted only once their beat has come.
  // Until then the card's minHeight keeps the empty white card standing. The flash is the first
  // child of its row, which puts it behind the icon and the text.
  return (
    <Panel ground={SUNK}>
      <View style={styles.total}>
        <T size={12} weight="500" track={0.4} color="rgba(255,255,255,0.7)">
          SPENT THIS PERIOD
        </T>
        <Counted to={total} go={beat >= BEAT.total} ms={2 * duration.slow}>
          {(cents) => (
            <MoneyFigure
              cents={cents}
              size={28}
              track={-0.8}
              color={WHITE}
              faint="dot"
              faintColor={FAINT_ON_PINE}
            />
          )}
        </Counted>
        <View style={styles.since}>
          <T size={12} color={MUTED}>
            Since {PERIOD_SINCE} · {PERIOD.length} expenses
          </T>
        </View>
      </View>

      <View style={styles.expenses}>
        {beat >= BEAT.rows &&
          PERIOD_SHOWN.map(({ id, title, category, by, cents, day, byItem }, index) => (
            <FadeIn
              key={id}
              delay={index * ROW_STEP_MS}
              distance={16}
              style={[styles.expense, index < PERIOD_SHOWN.length - 1 && styles.ruled]}
            >
              {byItem && <Appear on={flashes} style={styles.flash} />}
              <View style={{ width: 44, height: 38 }}>
                <View style={styles.category}>
                  <Icon name={CATEGORY_ICONS[category]!} size={18} color={INK} />
                </View>
                <Face who={by} size={22} ring={WHITE} style={styles.payer} />
              </View>
              <View style={{ flex: 1 }}>
                <T size={15} weight="600" numberOfLines={1}>
                  {title}
                </T>
                <T size={12} color={MUTED}>
                  {day} · {category}
                  {byItem && ' · by item'}
                </T>
              </View>
              <T size={15} weight="600">
                {money(cents)}
              </T>
            </FadeIn>
          ))}
      </View>

      <View style={styles.people}>
        <T size={12} weight="500" track={0.4} color={MUTED}>
          WHO CHIPPED IN
        </T>
        {people.map(({ key, cents, pct }, index) => (
          <ChippedIn key={key} who={key} cents={cents} pct={pct} index={index} go={beat >= BEAT.bars} />
        ))}
      </View>
    </Panel>
  );
}

/**
 * The amount is in cents; pct is a share of the track's width, from 0 to 100.
 */
type ChippedInProps = { who: FaceKey; cents: number; pct: number; index: number; go: boolean };

/**
 * Bar and amount run for the same BAR_MS, but only the bar waits for its turn, so lower bars
 * finish slightly after their numbers. A pct of 40 fills 40 % of the track, whose hidden overflow
 * keeps the rounded ends.
 */
const ChippedIn = ({ who, cents, pct, index, go }: ChippedInProps) => (
  <View style={styles.person}>
    <Face who={who} size={18} />
    <View style={styles.track}>
      <Grow on={go} ms={BAR_MS} delay={index * BAR_STEP_MS} style={[styles.bar, { width: `${pct}%` }]} />
    </View>
    <Counted to={cents} go={go} ms={BAR_MS}>
      {(counted) => (
        <T size={12} weight="600" color={go ? INK : FAINT} style={styles.amount}>
          {money(counted)}
        </T>
      )}
    </Counted>
  </View>
);

/**
 * Common to the three cards; each adds its own top, and total also replaces the white ground by
 * naming backgroundColor after the spread.
 */
const card = { position: 'absolute', left: 18, right: 18, borderRadius: 20, backgroundColor: WHITE } as const;

/**
 * Tops are fixed, so the cards don't make way for each other. Expenses start at 150 and are at
 * least 152 high, which ends at 302, 12 above the people's card at 314; a fourth row of 50 would
 * run into it. The flash reaches 14 beyond its row on both sides to undo the row's margin, and the
 * card's hidden overflow trims it at the round corners.
 */
const styles = StyleSheet.create({
  total: { ...card, top: 18, alignItems: 'center', paddingVertical: 14, backgroundColor: palette.pine },
  since: {
    height: 28,
    justifyContent: 'center',
    marginTop: 8,
    paddingHorizontal: 12,
    borderRadius: 999,
    backgroundColor: SUNK,
  },
  expenses: { ...card, top: 150, minHeight: 152, overflow: 'hidden' },
  expense: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 50,
    marginHorizontal: 14,
  },
  ruled: { borderBottomWidth: 1, borderBottomColor: HAIRLINE },
  flash: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: -14,
    right: -14,
    backgroundColor: alpha(MARIGOLD, 0.16),
  },
  category: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: SUNK,
  },
  payer: { position: 'absolute', left: 22, top: 20 },
  people: { ...card, top: 314, gap: 4, paddingVertical: 10, paddingHorizontal: 14 },
  person: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  amount: { width: 64, textAlign: 'right' },
  track: { flex: 1, height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: SUNK },
  bar: { height: 6, borderRadius: 3, backgroundColor: INK },
});
