/*
 * Shows how lines of a receipt are given to their owners and how the shares change with that. The
 * beat from useBeats steps through pairs of moments: a face is picked in the bubble, then it lands
 * in the slot of its line. After the last one the shared lines dim, and the totals count from an
 * equal split to the split by item. PICK, LANDS and pickedAt describe the same sequence, so they
 * have to change together.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  PEOPLE,
  PERSONAL_LINES,
  receiptEqualShares,
  receiptItemShares,
  SHARED_MORE,
  SHARED_SHOWN,
} from '@/first-run/demo';
import {
  Appear,
  Check,
  Counted,
  DASH,
  Dashed,
  FAINT,
  Face,
  type FaceKey,
  Glyph24,
  INK,
  MARIGOLD,
  money,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { FadeIn } from '@/ui/base/fade-in';
import { duration } from '@/ui/base/motion';
import { palette } from '@/ui/base/palette';
import { Icon } from '@/ui/icons/icon';
import { Panel } from '../../page/panel';

/**
 * The totals start to count at 3400, which leaves them a second to finish and be read.
 */
export const PERSONAL_SCENE_MS = 4400;

const BEATS = [350, 900, 1150, 1650, 1900, 2400, 2650, 3200, 3400];
/**
 * Numbers count from one into BEATS; 2 to 7 are missing here because PICK and LANDS hold them.
 */
const BEAT = { picker: 1, dim: 8, count: 9 };
/** The moments at which somebody is picked, and their face lands on their line. */
const PICK: Partial<Record<FaceKey, number>> = { you: 2, tavi: 4, kelu: 6 };
/**
 * One beat after the pick in each case, which is 250 ms: you at 900 and 1150, tavi at 1650 and
 * 1900, kelu at 2400 and 2650.
 */
const LANDS: Partial<Record<FaceKey, number>> = { you: 3, tavi: 5, kelu: 7 };

const GROUND = '#FEF6E7';
const ENTER_STEP_MS = 30;
/** Two people, filled. */
const EVERYONE =
  'M9 11.5A3.75 3.75 0 1 0 9 4A3.75 3.75 0 1 0 9 11.5ZM2 19.5C2 15.9 5 13.5 9 13.5C13 13.5 16 15.9 16 19.5ZM16 11A3 3 0 1 0 16 5A3 3 0 0 0 14.4 5.4A5.6 5.6 0 0 1 14.4 10.6A3 3 0 0 0 16 11ZM17.8 19.5H22C22 16 19.6 13.6 16 13.4C17.3 14.9 18 17 17.8 19.5Z';

/**
 * Tells whose face is marked in the bubble. The bounds 2, 4 and 6 are those of PICK, and each test
 * relies on the ones before it, so the order matters. At beat 5 the answer is still tavi, whose
 * face has just landed.
 */
function pickedAt(beat: number): FaceKey | undefined {
  // At beat 1 the bubble is already open, with nobody marked.
  if (beat < 2) return undefined;
  if (beat < 4) return 'you';
  if (beat < 6) return 'tavi';
  // Once the lines are handed out, the mark goes back to you.
  return beat < BEAT.dim ? 'kelu' : 'you';
}

/** The receipt's personal lines go to their owners, and everybody's share follows. */
export function PersonalFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // This and byItem are the two ends of the count in the totals; both are computed on the first
  // render only.
  const [equal] = useState(receiptEqualShares);
  const [byItem] = useState(receiptItemShares);
  // True at beats 2, 4 and 6 and false at the landings between them. That fall back to false is
  // what lets the effect below run again for the next pick; two picks in a row would give a single
  // tap. A pause during a pick changes nothing here, so it doesn't repeat the tap.
  const picks = Object.values(PICK).includes(beat);
  useEffect(() => {
    if (picks) hapticSelect();
  }, [picks]);

  // Delays run on through all the lines: with three personal lines, the first shared one would
  // wait 3 × 30 = 90 ms. A line without an owner keeps its empty slot. An owner without an entry
  // in LANDS would never get a face, since comparing with undefined is false. Shared lines sit in
  // two wrappers because coming in and dimming are separate movements, and they dim to 0.66
  // instead of vanishing.
  return (
    <Panel ground={GROUND}>
      <View style={styles.card}>
        {PERSONAL_LINES.map(({ name, cents, owner }, index) => (
          <FadeIn key={name} delay={index * ENTER_STEP_MS} style={styles.personal}>
            <T size={15} weight={index === 0 ? '600' : '400'} numberOfLines={1} style={styles.name}>
              {name}
            </T>
            <View style={styles.slot}>
              {owner && (
                <Appear on={beat >= LANDS[owner]!} style={styles.owner}>
                  <Face who={owner} size={24} ring={WHITE} />
                </Appear>
              )}
            </View>
            <T size={13} style={styles.price}>
              {money(cents)}
            </T>
          </FadeIn>
        ))}
        <View style={{ paddingVertical: 6 }}>
          <Dashed length={286} />
        </View>
        {SHARED_SHOWN.map(({ name, cents }, index) => (
          <FadeIn key={name} delay={(PERSONAL_LINES.length + index) * ENTER_STEP_MS}>
            <Appear on={beat < BEAT.dim} from={{ opacity: 0.66 }} ms={duration.base} style={styles.shared}>
              <T size={15} numberOfLines={1} style={styles.name}>
                {name}
              </T>
              <T size={13}>{money(cents)}</T>
            </Appear>
          </FadeIn>
        ))}
        <FadeIn
          delay={(PERSONAL_LINES.length + SHARED_SHOWN.length) * ENTER_STEP_MS}
          style={[styles.shared, { minHeight: 34 }]}
        >
          <Icon name="people-outline" size={16} color={FAINT} />
          <T size={13} color={FAINT}>
            + {SHARED_MORE} more, shared by everyone
          </T>
        </FadeIn>
      </View>

      <Picker shown={beat >= BEAT.picker} picked={pickedAt(beat)} />

      <View style={styles.totals}>
        {PEOPLE.map(({ key, name }) => (
          <Total key={key} who={key} name={name} from={equal[key]} to={byItem[key]} go={beat >= BEAT.count} />
        ))}
      </View>
    </Panel>
  );
}

/** The bubble from which a line gets its owner. */
const Picker = ({ shown, picked }: { shown: boolean; picked: FaceKey | undefined }) => (
  <Appear on={shown} style={styles.picker}>
    <View style={styles.tail} />
    <View style={styles.everyone}>
      <Glyph24 d={EVERYONE} size={20} color={FAINT} fill={FAINT} />
    </View>
    {PEOPLE.map(({ key }) => (
      <View key={key}>
        <Appear on={picked === key} from={{ opacity: 0.7 }} ms={duration.fast}>
          <Face who={key} size={32} />
        </Appear>
        <Appear on={picked === key} style={styles.badge}>
          <Check on={picked === key} size={9} color={INK} stroke={4} />
        </Appear>
      </View>
    ))}
  </Appear>
);

/**
 * Both from and to are in cents: the equal share, then the share by item.
 */
type TotalProps = { who: FaceKey; name: string; from: number; to: number; go: boolean };

/**
 * The first amount stands until go, then counts to the second. The marigold ring sets your own
 * total apart from the others.
 */
const Total = ({ who, name, from, to, go }: TotalProps) => (
  <View style={styles.total}>
    <Face who={who} size={36} ring={who === 'you' ? MARIGOLD : undefined} />
    <T size={12} color="rgba(255,255,255,0.7)" style={{ marginTop: 4 }}>
      {name}
    </T>
    <Counted from={from} to={to} go={go} ms={2 * duration.slow}>
      {(cents) => (
        <T size={15} weight="700" color={WHITE}>
          {money(cents)}
        </T>
      )}
    </Counted>
  </View>
);

/**
 * An absolute child is placed inside its parent's border, so owner moves back by the slot's 1.5 to
 * let the face of 24 cover the dashes exactly. The tail is a square of 10 turned by 45 degrees and
 * lowered by half its size, which leaves only a point showing under the bubble. That point reaches
 * over the card, which works because the bubble is rendered after it.
 */
const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    left: 18,
    right: 18,
    top: 62,
    paddingVertical: 6,
    paddingHorizontal: 14,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  personal: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 42 },
  shared: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 36 },
  name: { flex: 1 },
  price: { minWidth: 44, textAlign: 'right' },
  slot: {
    width: 24,
    height: 24,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: DASH,
    borderRadius: 12,
  },
  owner: { position: 'absolute', left: -1.5, top: -1.5 },
  picker: {
    position: 'absolute',
    right: 22,
    top: 14,
    flexDirection: 'row',
    gap: 4,
    padding: 6,
    borderRadius: 999,
    backgroundColor: INK,
  },
  tail: {
    position: 'absolute',
    right: 52,
    bottom: -5,
    width: 10,
    height: 10,
    transform: [{ rotate: '45deg' }],
    backgroundColor: INK,
  },
  everyone: {
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: palette.slate,
  },
  badge: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 16,
    height: 16,
    borderWidth: 2,
    borderColor: INK,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: MARIGOLD,
  },
  totals: {
    position: 'absolute',
    left: 18,
    right: 18,
    bottom: 18,
    flexDirection: 'row',
    paddingVertical: 12,
    borderRadius: 20,
    backgroundColor: INK,
  },
  total: { flex: 1, alignItems: 'center' },
});
