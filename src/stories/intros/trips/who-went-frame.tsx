/*
 * Plays a short scene in which one person is taken out of a shared expense and the split is worked
 * out again. A single beat number from useBeats drives it: the ticks, captions, head count and
 * amounts are all derived from it on each render, and the frame keeps no other state of its own.
 * The sample figures come from the demo module, so both splits are looked up rather than
 * calculated here. To play the scene again, the parent has to remount the frame.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { LayoutAnimationConfig } from 'react-native-reanimated';
import { expenseOf, PEOPLE, personName, TRIP_CURRENCY, thredboAllIn, thredboWhoWent } from '@/first-run/demo';
import {
  Appear,
  Check,
  Crossfade,
  Face,
  type FaceKey,
  MoneyFigure,
  MUTED,
  SUNK,
  T,
  useBeats,
  useStill,
  WHITE,
} from '@/first-run/story-kit';
import { categoryInfo } from '@/money/categories';
import { hapticToggle } from '@/platform/haptics';
import { colors, Money, Row } from '@/ui';
import { PersonLine } from '@/ui/form';
import { Icon } from '@/ui/icons/icon';
import { Panel } from '../../page/panel';
import { sampleFace } from '../../page/sample-face';

const BEATS = [1100, 1400];
/**
 * Values of the beat at which something changes. Beat 0 shows everyone in. They go with the two
 * entries of BEATS, so a beat added or removed there has to be matched here.
 */
const BEAT = { untick: 1, recount: 2 };
export const WHO_WENT_SCENE_MS = 2000;

/**
 * Read once when the module loads, so every render and replay shares the same figures.
 */
const EXPENSE = expenseOf('thredbo');
const ALL_IN = thredboAllIn();
const WHO_WENT = thredboWhoWent();

/**
 * Used both for the row and for the check that dims it, so the two can't name different people.
 * WHO_WENT comes ready-made from the demo, though, and has to leave out the same person.
 */
const OUT: FaceKey = 'kelu';
const ROWS: readonly { who: FaceKey; caption: string }[] = [
  { who: 'you', caption: 'Paid' },
  { who: 'lunda', caption: 'Went' },
  { who: 'tavi', caption: 'Went' },
  { who: OUT, caption: 'Went' },
];

/** An evening at the bar, from which the one who stayed in is taken out. */
export function WhoWentFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  const still = useStill();
  const out = beat >= BEAT.untick;
  // Lags one beat behind the untick: at beat 1 the row is already dimmed while the amounts are
  // still those of the full split, and at beat 2 they change. That shows the new amounts as a
  // result of the untick.
  const shares = beat >= BEAT.recount ? WHO_WENT : ALL_IN;
  // With four people this goes from "4 of 4 people" to "3 of 4 people" at the untick, a beat
  // before the amounts move.
  const count = `${PEOPLE.length - (out ? 1 : 0)} of ${PEOPLE.length} people`;

  // Tests for equality, where the values above use >=, so that the recount beat doesn't buzz a
  // second time. There is no haptic when useStill returns true.
  useEffect(() => {
    if (beat === BEAT.untick && !still) hapticToggle();
  }, [beat, still]);

  // The head count sits in a LayoutAnimationConfig with skipEntering, so its first text is simply
  // there and only later changes fade.
  return (
    <Panel ground={SUNK}>
      <Expense />
      <View style={[styles.card, styles.split]}>
        <View style={styles.splitHead}>
          <T size={12} line={16} weight="500" track={0.4} color={MUTED}>
            SPLIT BETWEEN
          </T>
          <View style={styles.count}>
            <LayoutAnimationConfig skipEntering>
              <Crossfade text={count}>
                <T size={12} line={16} weight="600" color={colors.tripDeep}>
                  {count}
                </T>
              </Crossfade>
            </LayoutAnimationConfig>
          </View>
        </View>
        {ROWS.map(({ who, caption }, index) => {
          const dim = out && who === OUT;
          return (
            <PersonLine
              key={who}
              person={{ face: sampleFace(who), label: personName(who) }}
              caption={dim ? 'Stayed in' : caption}
              dim={dim}
              first={index === 0}
            >
              <Row style={{ gap: 12 }}>
                <Money
                  cents={shares[who]}
                  currency={TRIP_CURRENCY}
                  variant="bodyStrong"
                  color={dim ? colors.textFaint : colors.text}
                  animate
                />
                <TickBox ticked={!dim} />
              </Row>
            </PersonLine>
          );
        })}
      </View>
    </Panel>
  );
}

const Expense = () => (
  <View style={[styles.card, styles.expense]}>
    <View style={styles.category}>
      <Icon name={categoryInfo(EXPENSE.category, 'trip').icon} size={20} color={colors.tripDeep} />
    </View>
    <View style={{ flex: 1 }}>
      <T size={13} line={18} color={MUTED}>
        {EXPENSE.title}
      </T>
      <MoneyFigure cents={EXPENSE.cents} size={28} line={32} track={-0.8} faint="dot" />
    </View>
    <View style={{ alignItems: 'flex-end', gap: 4 }}>
      <T size={11} line={14} weight="600" track={0.6} color={MUTED}>
        PAID BY
      </T>
      <View style={styles.payer}>
        <Face who={EXPENSE.by} size={24} />
        <T size={13} line={18} weight="600">
          {personName(EXPENSE.by)}
        </T>
      </View>
    </View>
  </View>
);

/**
 * The outline is drawn in both states, and only the fill with its check comes and goes, so the row
 * keeps its width when the tick is removed.
 */
const TickBox = ({ ticked }: { ticked: boolean }) => (
  <View style={styles.box}>
    <Appear on={ticked} style={styles.boxFill}>
      <Check on={ticked} size={15} color={WHITE} />
    </Appear>
  </View>
);

/**
 * Shared by the outline and its fill. An absolute child is placed inside the 2-point border, so
 * the fill needs its offset of -2 for its 26 points to cover the outline exactly.
 */
const BOX = 26;

/**
 * Both cards are positioned absolutely, so neither pushes the other: the expense card starts at 18
 * and has 110 points before the split card begins at 128.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', left: 18, right: 18, borderRadius: 20, backgroundColor: WHITE },
  expense: { top: 18, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
  category: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.tripWash,
  },
  payer: {
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 3,
    paddingRight: 10,
    borderRadius: 999,
    backgroundColor: SUNK,
  },
  split: { top: 128, paddingTop: 14, paddingBottom: 6 },
  splitHead: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginBottom: 6,
    paddingHorizontal: 16,
  },
  count: {
    height: 24,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 999,
    backgroundColor: colors.tripWash,
  },
  box: {
    width: BOX,
    height: BOX,
    borderRadius: 8,
    borderWidth: 2,
    borderColor: 'rgba(22,23,28,0.22)',
  },
  // Over the outline too.
  boxFill: {
    position: 'absolute',
    left: -2,
    top: -2,
    width: BOX,
    height: BOX,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.tripAccent,
  },
});
