/*
 * Plays the scene in which a dinner bill goes from an equal split to a split by items. A single
 * beat counter drives it: first the method switch slides to its last word, then the owners appear
 * line by line, and finally the amounts per person count from the equal share to the itemised one.
 * The people, lines and sums come from the shared split demo, so this scene holds just timing and
 * layout.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import {
  Appear,
  Face,
  type FaceKey,
  HAIRLINE,
  INK,
  MoneyFigure,
  MUTED,
  money,
  SUNK,
  T,
  useBeats,
  useCount,
  useStill,
  WHITE,
} from '@/first-run/story-kit';
import { colors } from '@/ui';
import { motion } from '@/ui/base/motion';
import { OwnerFaces } from '@/ui/people';
import { PANEL_W, Panel } from '../../page/panel';
import { sampleFace } from '../../page/sample-face';
import {
  equalParts,
  itemParts,
  LINES,
  lineFaces,
  lineWho,
  METHOD_WORDS,
  personName,
  SPLIT_PEOPLE,
} from '../../split-demo';

const BEATS = [450, 1000, 1300, 1600, 1900, 2350];
/**
 * Beats count from 1, so beat 1 belongs to the first entry of BEATS and beat 6 to the last. The
 * lines take beats from 2 on, which leaves 2 to 5 for four of them; a fifth would arrive at beat
 * 6, together with the amounts.
 */
const BEAT = { items: 1, line1: 2, parts: 6 };

const SIDE = 16;
/**
 * Used both as the switch's padding and as the thumb's offset. It also fixes the thumb's height:
 * 36 for the switch less 3 above and 3 below gives 30.
 */
const INSET = 3;
const GAP = 2;
/**
 * Divides what is left of the panel's width after the side margins, the insets and the gaps. With
 * four words, for example, that is (PANEL_W - 32 - 6 - 6) / 4. The thumb and the words share this
 * width, so they line up.
 */
const SEGMENT = (PANEL_W - 2 * SIDE - 2 * INSET - (METHOD_WORDS.length - 1) * GAP) / METHOD_WORDS.length;

/** The dinner split line by line, and what that changes for each person. */
export function ItemsFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  return (
    <Panel ground={SUNK}>
      <Control selected={beat >= BEAT.items ? METHOD_WORDS.length - 1 : 0} />
      <View style={[styles.card, styles.lines]}>
        {LINES.map((line, index) => (
          <ItemLine
            key={line.name}
            line={line}
            on={beat >= BEAT.line1 + index}
            mine={index === 0}
            last={index === LINES.length - 1}
          />
        ))}
      </View>
      <View style={[styles.card, styles.parts]}>
        <T size={11} line={14} weight="600" track={0.6} color={MUTED} style={{ marginBottom: 4 }}>
          WHO OWES WHAT
        </T>
        {SPLIT_PEOPLE.map((who, index) => (
          <PartLine key={who} who={who} go={beat >= BEAT.parts} last={index === SPLIT_PEOPLE.length - 1} />
        ))}
      </View>
    </Panel>
  );
}

/** The switch between the ways to split; its thumb slides to the selected one. */
function Control({ selected }: { selected: number }) {
  const still = useStill();
  // One step is a segment plus the gap after it, so index 3 lies 3 * (SEGMENT + 2) to the right of
  // the first.
  const place = selected * (SEGMENT + GAP);
  // Starts at the selected place, so the thumb doesn't slide in when the switch is first drawn.
  const shift = useSharedValue(place);
  useEffect(() => {
    // With `still` set the thumb jumps to its place instead of travelling there.
    shift.value = still ? place : withTiming(place, motion.timing(motion.slow));
  }, [place, still, shift]);
  const slid = useAnimatedStyle(() => ({ transform: [{ translateX: shift.value }] }));

  // The thumb comes first and so lies beneath the words. A white copy of the selected word appears
  // exactly over the muted one, which keeps it legible on the dark thumb without shifting the
  // layout.
  return (
    <View style={[styles.card, styles.control]}>
      <Animated.View style={[styles.thumb, slid]} />
      {METHOD_WORDS.map((word, index) => (
        <View key={word} style={styles.segment}>
          <T size={13} line={18} weight="600" color={MUTED}>
            {word}
          </T>
          <Appear on={index === selected} style={[StyleSheet.absoluteFill, styles.segment]}>
            <T size={13} line={18} weight="600" color={WHITE}>
              {word}
            </T>
          </Appear>
        </View>
      ))}
    </View>
  );
}

type ItemLineProps = { line: (typeof LINES)[number]; on: boolean; mine: boolean; last: boolean };

/**
 * The name and price are there from the start; `on` reveals just the owner. `mine` tints that
 * pill, and the frame sets it for the first line.
 */
const ItemLine = ({ line, on, mine, last }: ItemLineProps) => (
  <View style={[styles.row, { height: 48 }, !last && styles.ruled]}>
    <View style={{ flex: 1 }}>
      <T size={14} line={18} weight="600">
        {line.name}
      </T>
      <T size={12} line={16} color={MUTED}>
        {money(line.cents)}
      </T>
    </View>
    <Appear on={on} style={[styles.owner, mine && { backgroundColor: colors.accentWash }]}>
      <OwnerFaces
        people={lineFaces(line).map(sampleFace)}
        names={lineFaces(line).map(personName).join(', ')}
      />
      <T size={12} line={16} weight="600">
        {lineWho(line)}
      </T>
    </Appear>
  </View>
);

function PartLine({ who, go, last }: { who: FaceKey; go: boolean; last: boolean }) {
  // The initialiser runs once per mounted row, so both sums stay fixed and aren't worked out again
  // on later renders. Someone missing from a split counts as 0.
  const [{ equal, byItem }] = useState(() => ({
    equal: equalParts()[who] ?? 0,
    byItem: itemParts()[who] ?? 0,
  }));
  // Target first, then start: the row shows the equal share until `go` and then moves, up or down,
  // to the itemised part.
  const part = useCount(byItem, equal, go);
  return (
    <View style={[styles.row, { height: 40 }, !last && styles.ruled]}>
      <Face who={who} size={26} />
      <T size={14} line={19} weight="600" style={{ flex: 1 }}>
        {personName(who)}
      </T>
      <MoneyFigure cents={part} size={15} line={20} faint="none" />
    </View>
  );
}

/**
 * The cards are placed by hand, so their tops depend on the heights above. Four lines of 48 with 4
 * of padding at both ends make 200, which from 64 reaches 264 and leaves 20 before the next card
 * at 284. More lines need a larger `parts.top`.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', left: SIDE, right: SIDE, borderRadius: 18, backgroundColor: WHITE },
  control: {
    top: 16,
    height: 36,
    flexDirection: 'row',
    gap: GAP,
    padding: INSET,
    borderRadius: 999,
  },
  thumb: {
    position: 'absolute',
    left: INSET,
    top: INSET,
    width: SEGMENT,
    height: 30,
    borderRadius: 999,
    backgroundColor: INK,
  },
  segment: { width: SEGMENT, alignItems: 'center', justifyContent: 'center' },
  lines: { top: 64, paddingVertical: 4, paddingHorizontal: 14 },
  parts: { top: 284, paddingTop: 12, paddingHorizontal: 14, paddingBottom: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  ruled: { borderBottomWidth: 1, borderBottomColor: HAIRLINE },
  owner: {
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 3,
    paddingRight: 10,
    borderRadius: 999,
    backgroundColor: SUNK,
  },
});
