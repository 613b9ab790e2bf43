/*
 * Plays the scene in which a photo of a receipt fills in a new split. Beats move it along: a
 * status row appears, its words change once the photo counts as read, the total counts up, the
 * title is filled in, and at last the share per person counts up. Nothing is really scanned; the
 * amounts and names come from the shared split demo. The cards have fixed places, so content that
 * appears late doesn't push the rest around.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  Appear,
  Check,
  Counted,
  Crossfade,
  Glyph24,
  GOLD_INK,
  HAIRLINE,
  INK,
  MARIGOLD,
  MoneyFigure,
  MUTED,
  NAVY,
  SUNK,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { colors } from '@/ui';
import { OwnerFaces } from '@/ui/people';
import { Panel } from '../../page/panel';
import { sampleFace } from '../../page/sample-face';
import {
  EQUAL_LABEL,
  equalParts,
  PHOTO_LINE,
  personName,
  SPLIT_CURRENCY,
  SPLIT_PEOPLE,
  SPLIT_TITLE,
  SPLIT_TOTAL_CENTS,
} from '../../split-demo';

const BEATS = [150, 1100, 1550, 1950];
/**
 * Names the beats by number, counted from 1 to match the four entries of BEATS. Adding a beat in
 * the middle means renumbering those after it.
 */
const BEAT = { reading: 1, read: 2, what: 3, each: 4 };
/**
 * Applies to the large total; the smaller share in the form passes no duration of its own.
 */
const TOTAL_MS = 900;
const ON_NAVY = 'rgba(255,255,255,0.72)';

/** Four corner brackets and a bar across their middle. */
const SCAN =
  'M4 8V6a2 2 0 0 1 2-2h2 M16 4h2a2 2 0 0 1 2 2v2 M20 16v2a2 2 0 0 1-2 2h-2 M8 20H6a2 2 0 0 1-2-2v-2 M7 12h10';

/**
 * The two states of the status row. Crossfade is given the title as its text, so the titles must
 * differ for the change of words to be noticed.
 */
const READING = { title: 'Reading your receipt…', detail: 'Finding the amount, items and date' };
const READ = { title: 'Read from your photo', detail: PHOTO_LINE };

/** A new split that is filled in from a photo of the receipt. */
export function SnapFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // Worked out once per mount and kept, so the target of the count stays the same from beat to
  // beat. It falls back to 0 if the demo has no part for `you`.
  const [ownPart] = useState(() => equalParts().you ?? 0);
  // One flag for three things that belong together: the status words change, the tick appears and
  // the total starts to count.
  const read = beat >= BEAT.read;
  const words = read ? READ : READING;

  // Amounts are whole cents and are divided by 100 just for display, so 4250 would read 42.50. The
  // dollar sign is written out here while the code in the card's corner comes from SPLIT_CURRENCY,
  // so another currency means changing both.
  return (
    <Panel ground={SUNK}>
      <View style={[styles.card, styles.amount]}>
        <View style={styles.amountHead}>
          <T size={11} line={14} weight="600" track={0.8} color={ON_NAVY}>
            HOW MUCH?
          </T>
          <T size={11} line={14} weight="600" track={0.8} color={ON_NAVY}>
            {SPLIT_CURRENCY}
          </T>
        </View>
        <View style={styles.figure}>
          <T size={24} line={30} weight="600" color={ON_NAVY}>
            $
          </T>
          <Counted to={SPLIT_TOTAL_CENTS} go={read} ms={TOTAL_MS}>
            {(cents) => (
              <T size={42} line={46} weight="700" track={-1.4} color={WHITE}>
                {(cents / 100).toFixed(2)}
              </T>
            )}
          </Counted>
        </View>
      </View>

      <Appear on={beat >= BEAT.reading} style={[styles.card, styles.reading]}>
        <View style={styles.scan}>
          <Glyph24 d={SCAN} size={20} color={INK} />
        </View>
        <Crossfade text={words.title} style={{ flex: 1 }}>
          <T size={14} line={19} weight="600" numberOfLines={1}>
            {words.title}
          </T>
          <T size={12} line={16} color={MUTED} numberOfLines={1}>
            {words.detail}
          </T>
        </Crossfade>
        <Appear on={read} style={styles.tick}>
          <Check on={read} size={14} color={GOLD_INK} />
        </Appear>
      </Appear>

      <View style={[styles.card, styles.what]}>
        <Appear on={beat >= BEAT.what}>
          <T size={15} line={20}>
            {SPLIT_TITLE}
          </T>
        </Appear>
      </View>

      <View style={[styles.card, styles.form]}>
        <FormRow label="With">
          <OwnerFaces people={SPLIT_PEOPLE.map(sampleFace)} names={SPLIT_PEOPLE.map(personName).join(', ')} />
        </FormRow>
        <FormRow label="Split">
          <T size={14} line={19} weight="600">
            {EQUAL_LABEL}
          </T>
        </FormRow>
        <FormRow label="Each pays" last>
          <Counted to={ownPart} go={beat >= BEAT.each}>
            {(cents) => <MoneyFigure cents={cents} size={15} line={20} faint="none" />}
          </Counted>
        </FormRow>
      </View>
    </Panel>
  );
}

/**
 * Puts the label on the left and whatever it is given on the right. The last row leaves out its
 * rule, which would otherwise double the card's lower edge.
 */
const FormRow = ({
  label,
  last = false,
  children,
}: {
  label: string;
  last?: boolean;
  children: ReactNode;
}) => (
  <View style={[styles.row, !last && styles.ruled]}>
    <T size={14} line={19} color={MUTED}>
      {label}
    </T>
    {children}
  </View>
);

/**
 * The tops follow from the heights, with 12 between the cards: 16 + 104 + 12 = 132, then 132 + 64
 * + 12 = 208, then 208 + 48 + 12 = 268. A change in one height moves the tops after it. The form
 * has no height of its own; its three rows of 46 make 138, so it ends at 406.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', left: 16, right: 16, backgroundColor: WHITE },
  amount: {
    top: 16,
    height: 104,
    justifyContent: 'space-between',
    paddingVertical: 16,
    paddingHorizontal: 20,
    borderRadius: 22,
    backgroundColor: NAVY,
  },
  amountHead: { flexDirection: 'row', justifyContent: 'space-between' },
  figure: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  reading: {
    top: 132,
    height: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 12,
    paddingRight: 14,
    borderRadius: 18,
  },
  scan: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: MARIGOLD,
  },
  tick: {
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentWash,
  },
  what: { top: 208, height: 48, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 14 },
  form: { top: 268, paddingHorizontal: 16, borderRadius: 18 },
  row: { height: 46, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  ruled: { borderBottomWidth: 1, borderBottomColor: HAIRLINE },
});
