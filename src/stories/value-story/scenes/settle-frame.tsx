/*
 * Shows a period being closed in three steps: the total gets its stamp, the transfers are drawn on
 * a map, and a payment to you is acknowledged. The beat from useBeats sets the pace for all of
 * them, and the map receives it converted to a count. The slip passes through two states after it
 * appears: its button fills, then its amount turns grey. A haptic goes with the button.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  PEOPLE,
  PERIOD_SPAN,
  PERIOD_STAMP,
  periodTotal,
  periodTransfers,
  personName,
  slipToYou,
} from '@/first-run/demo';
import {
  Appear,
  Check,
  Dashed,
  Face,
  MoneyFigure,
  MUTED,
  money,
  POSITIVE,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { hapticSlideCommit } from '@/platform/haptics';
import { StampedCard } from '@/settle';
import { duration } from '@/ui/base/motion';
import { StoryMap } from '../../map/story-map';
import { Panel } from '../../page/panel';

/**
 * The last beat, at 3700, leaves 300 ms for the amount to turn grey.
 */
export const SETTLE_SCENE_MS = 4000;

const BEATS = [100, 400, 1000, 1450, 1900, 2500, 3200, 3700];
/**
 * Numbers count from one into BEATS. Beats 4 and 5 have no name because they only move the map on.
 */
const BEAT = { card: 1, stamp: 2, arrow1: 3, slip: 6, gotIt: 7, muted: 8 };

const GROUND = '#E8F5F0';
const MAP_WIDTH = 312;

/** A period is settled: who pays whom, and what comes to you. */
export function SettleFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // Total, transfers and slip are each computed on the first render and kept, so the map gets the
  // same transfers at every beat.
  const [total] = useState(periodTotal);
  const [transfers] = useState(periodTransfers);
  const [slip] = useState(slipToYou);
  // An exact match, where the button uses >=: this is true for the one beat from 3200 to 3700,
  // while the button stays filled. The effect runs again when it turns false, but then does
  // nothing, so the haptic comes once.
  const acknowledged = beat === BEAT.gotIt;
  useEffect(() => {
    if (acknowledged) hapticSlideCommit();
  }, [acknowledged]);

  // The map's count is beat − 3 + 1: 1, 2 and 3 at beats 3, 4 and 5. It is zero or less before
  // that and goes on rising afterwards, up to 6. The card's own stamp is null because the stamp is
  // drawn here, where it can wait for its beat. The slip is left out if there is no transfer to
  // you. Its amount is written twice, green and grey, and one fades into the other; the green one
  // stays in the layout and holds the room.
  return (
    <Panel ground={GROUND}>
      <Appear on={beat >= BEAT.card} style={styles.total}>
        <StampedCard stamp={null} style={styles.card}>
          <T size={12} line={16} weight="500" track={0.4} color={MUTED}>
            TOTAL SPENT
          </T>
          <View style={{ marginTop: 2 }}>
            <MoneyFigure cents={total} size={32} line={38} track={-1.2} faint="dot" />
          </View>
          <T size={13} line={19} track={-0.2} color={MUTED}>
            {PERIOD_SPAN} · {PEOPLE.length} people
          </T>
          <View style={styles.stampPlace}>
            <Appear on={beat >= BEAT.stamp} rotate={-9}>
              <View style={styles.stamp}>
                <T size={22} line={28} weight="700" color={POSITIVE}>
                  SETTLED
                </T>
                <T size={11} line={14} weight="600" color={POSITIVE} style={{ marginTop: 1 }}>
                  {PERIOD_STAMP}
                </T>
              </View>
            </Appear>
          </View>
        </StampedCard>
      </Appear>

      <View style={styles.map}>
        <StoryMap transfers={transfers} width={MAP_WIDTH} shown={beat - BEAT.arrow1 + 1} />
      </View>

      {slip && (
        <Appear on={beat >= BEAT.slip} style={styles.slip}>
          <Face who={slip.from} size={40} />
          <View style={{ flex: 1 }}>
            <T size={13} line={19} weight="500" color={MUTED}>
              {personName(slip.from)}
            </T>
            <View>
              <Appear on={beat < BEAT.muted} ms={duration.base}>
                <T size={17} line={24} weight="500" color={POSITIVE}>
                  {money(slip.cents)}
                </T>
              </Appear>
              <Appear on={beat >= BEAT.muted} ms={duration.base} style={StyleSheet.absoluteFill}>
                <T size={17} line={24} weight="500" color={MUTED}>
                  {money(slip.cents)}
                </T>
              </Appear>
            </View>
          </View>
          <Dashed length={44} vertical />
          <GotIt pressed={beat >= BEAT.gotIt} />
        </Appear>
      )}
      <Appear on={beat >= BEAT.slip} style={styles.coming}>
        <T size={12} line={16} weight="500" track={0.4} color={POSITIVE}>
          COMING TO YOU
        </T>
      </Appear>
    </Panel>
  );
}

/**
 * The outlined button is always there and gives the pair its size; the filled one lies on top and
 * appears when pressed. Both share the same 96 by 40, so nothing moves. It is a picture of a
 * button and takes no touches of its own.
 */
const GotIt = ({ pressed }: { pressed: boolean }) => (
  <View>
    <View style={[styles.button, styles.outlined]}>
      <T size={15} line={20} weight="600" color={POSITIVE}>
        Got it
      </T>
    </View>
    <Appear on={pressed} style={[styles.button, styles.filled]}>
      <Check on={pressed} size={16} color={WHITE} stroke={2.6} />
      <T size={15} line={20} weight="600" color={WHITE}>
        Got it
      </T>
    </Appear>
  </View>
);

/**
 * Heights below the total are fixed and have to be changed together: the map ends at 140 + 166 =
 * 306, the slip runs from 322 to 394, and the caption stands at 408. The stamp's place spans the
 * card from top to bottom, which centres the stamp whatever the card's height.
 */
const styles = StyleSheet.create({
  total: { position: 'absolute', left: 18, right: 18, top: 18 },
  card: { padding: 16, borderRadius: 20, backgroundColor: WHITE },
  stampPlace: { position: 'absolute', top: 0, bottom: 0, right: 16, justifyContent: 'center' },
  stamp: {
    alignItems: 'center',
    paddingVertical: 6,
    paddingHorizontal: 12,
    borderWidth: 2.5,
    borderColor: POSITIVE,
    borderRadius: 8,
    opacity: 0.92,
  },
  map: {
    position: 'absolute',
    left: 18,
    right: 18,
    top: 140,
    height: 166,
    paddingLeft: 4,
    paddingTop: 10,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  slip: {
    position: 'absolute',
    left: 18,
    right: 18,
    top: 322,
    height: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 14,
    paddingRight: 12,
    borderRadius: 18,
    backgroundColor: WHITE,
    boxShadow: '0 8px 12px rgba(23,132,94,0.12)',
  },
  button: {
    width: 96,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: 999,
  },
  outlined: { borderWidth: 1.5, borderColor: POSITIVE },
  filled: { position: 'absolute', backgroundColor: POSITIVE },
  coming: { position: 'absolute', left: 0, right: 0, top: 408, alignItems: 'center' },
});
