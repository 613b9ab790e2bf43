/*
 * Shows how a trip ends: the total counts up, a stamp lands on its card, and the settling payments
 * then appear on a map one after another. A single beat counter drives all three, so the order
 * lies wholly in BEATS. The total and the transfers are worked out once at module load and shared
 * by the card, the map and its heading.
 */
import { StyleSheet, View } from 'react-native';
import { EXPENSES, PEOPLE, TRIP_ENDED_ON, TRIP_PILL, tripTotal, tripTransfers } from '@/first-run/demo';
import {
  Counted,
  GOLD_INK,
  INK,
  MoneyFigure,
  MUTED,
  money,
  SUNK,
  T,
  useBeats,
  useStill,
  WHITE,
} from '@/first-run/story-kit';
import { StampedCard } from '@/settle';
import { Icon } from '@/ui/icons/icon';
import { StoryMap } from '../../map/story-map';
import { Panel } from '../../page/panel';

/**
 * The stamp waits until 1150 because the count begins at 150 and takes 900, ending at 1050. The
 * last three times have no name in BEAT; each one reveals a payment.
 */
const BEATS = [150, 1150, 1800, 2250, 2700];
const BEAT = { count: 1, stamp: 2 };
/**
 * Ends 500 after the last payment appears.
 */
export const SETTLE_TRIP_SCENE_MS = 3200;

const TOTAL_MS = 900;
const MAP_WIDTH = 310;
const TOTAL = tripTotal();
const TRANSFERS = tripTransfers();

/** A trip at its end: what it cost, its stamp, and the few payments that settle it. */
export function SettleTripFrame({ paused }: { paused: boolean }) {
  // The map's count is the beats passed since the stamp, held at zero before it: beats 3, 4 and 5
  // show 1, 2 and 3 payments. A fourth payment would need another time in BEATS to be seen.
  const beat = useBeats(BEATS, paused);
  const still = useStill();
  // Fresh only when motion is allowed. The card gets null until the stamp's beat.
  const stamp = { big: 'TRIP ENDED', small: TRIP_ENDED_ON, fresh: !still };

  return (
    <Panel ground={SUNK}>
      <View style={styles.pills}>
        <View style={[styles.pill, { backgroundColor: '#E4E4E7' }]}>
          <Icon name="calendar-outline" size={16} color={INK} />
          <T size={15} line={20} weight="600">
            {TRIP_PILL}
          </T>
        </View>
        <View style={[styles.pill, { backgroundColor: '#FDF0D5' }]}>
          <T size={13} line={18} weight="600" track={0.6} color={GOLD_INK}>
            OPEN
          </T>
        </View>
      </View>

      <StampedCard stamp={beat >= BEAT.stamp ? stamp : null} style={[styles.card, styles.total]}>
        <T size={11} line={14} weight="500" track={0.6} color={MUTED}>
          TOTAL SPENT
        </T>
        <View style={{ marginTop: 2 }}>
          <Counted to={TOTAL} go={beat >= BEAT.count} ms={TOTAL_MS}>
            {(cents) => <MoneyFigure cents={cents} size={34} line={40} track={-1.2} faint="dot" />}
          </Counted>
        </View>
        <T size={12} line={16} color={MUTED}>
          {EXPENSES.length} expenses · {PEOPLE.length} people
        </T>
      </StampedCard>

      <View style={[styles.card, styles.map]}>
        <View style={styles.mapHead}>
          <T size={11} line={14} weight="500" track={0.6} color={MUTED}>
            THE WHOLE TRIP
          </T>
          <T size={11} line={14} track={0.4} color={MUTED}>
            {TRANSFERS.length} payments · {money(TOTAL)}
          </T>
        </View>
        <View style={styles.mapArea}>
          <StoryMap transfers={TRANSFERS} width={MAP_WIDTH} shown={Math.max(0, beat - BEAT.stamp)} />
        </View>
      </View>
    </Panel>
  );
}

/**
 * The blocks are placed by hand with gaps of 14. The pills end at 18 + 34 = 52 and the total
 * starts at 66; it ends at 170 and the map starts at 184. Changing one height means moving what
 * lies below.
 */
const styles = StyleSheet.create({
  pills: {
    position: 'absolute',
    top: 18,
    left: 0,
    right: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 8,
  },
  pill: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: 999,
  },
  card: { position: 'absolute', left: 14, right: 14, borderRadius: 20, backgroundColor: WHITE },
  total: { top: 66, height: 104, paddingVertical: 14, paddingHorizontal: 16 },
  map: { top: 184, height: 252 },
  mapHead: {
    position: 'absolute',
    top: 16,
    left: 16,
    right: 16,
    flexDirection: 'row',
    justifyContent: 'space-between',
  },
  mapArea: { position: 'absolute', top: 40, left: 6, right: 6, bottom: 8, justifyContent: 'center' },
});
