/*
 * Shows the stage a receipt's read has reached, with a caption that changes as the wait grows. A
 * clock counts the seconds since the stage began; the stage picks the list of captions, and the
 * seconds pick one from it.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { colors, Row, space, Text } from '@/ui';
import { ThinkingOrb } from '@/ui/working';

export type ReadingStage = 'reading' | 'closer';

/** What is said from which second on. */
const CAPTIONS: Readonly<Record<ReadingStage, readonly (readonly [from: number, text: string])[]>> = {
  reading: [
    [0, 'Finding the shop, the items and the total.'],
    [6, 'Still reading — a long or crumpled docket takes a little longer.'],
    [15, 'Almost done. If this keeps going, a sharper, flatter photo reads faster.'],
  ],
  closer: [
    [0, 'The items didn’t quite add up, so the docket is being read again more carefully. About 15 seconds.'],
    [12, 'Nearly there — a long docket takes a moment longer.'],
  ],
};

/** Keeps the user company while a receipt is read. */
export function ReadingSheet({ stage }: { stage: ReadingStage }) {
  const seconds = useSeconds(stage);
  // Takes the last entry whose second has passed, so each list must rise from 0: in the reading
  // stage, second 7 passes 0 and 6 but not 15, and gives the second caption.
  const caption = CAPTIONS[stage].findLast(([from]) => seconds >= from)?.[1];
  return (
    <Row aria-live="polite" style={{ gap: space[4] }}>
      <ThinkingOrb state="solving" size={64} displaySize={60} />
      <View style={{ flex: 1 }}>
        <Text variant="title3">{stage === 'reading' ? 'Reading receipt…' : 'Taking a closer look…'}</Text>
        <Text variant="caption" color={colors.textMuted}>
          {caption}
        </Text>
      </View>
    </Row>
  );
}

/** Since the stage began. */
function useSeconds(stage: ReadingStage): number {
  // The count is kept with the stage it belongs to, so a count from an earlier stage can be told
  // apart.
  const [clock, setClock] = useState({ stage, seconds: 0 });
  useEffect(() => {
    const timer = setInterval(
      () => setClock((now) => ({ stage, seconds: now.stage === stage ? now.seconds + 1 : 1 })),
      1000,
    );
    return () => clearInterval(timer);
  }, [stage]);
  // Right after a change of stage the clock still holds the old one. Answering 0 until the first
  // tick, which starts again at 1, keeps a late caption from flashing up.
  return clock.stage === stage ? clock.seconds : 0;
}
