import { useCallback, useEffect } from 'react';
import { type FrameInfo, type SharedValue, useFrameCallback, useSharedValue } from 'react-native-reanimated';
import { useAppActive } from '@/platform/app-front';

/** A stalled frame moves an animation on by no more than this. */
const MAX_STEP_MS = 64;

/** Time that passes only while `running` and the app is in front; otherwise it stands where it is. */
export function useRunningClock(running: boolean, start: number, unitsPerMs: number): SharedValue<number> {
  const clock = useSharedValue(start);
  const frames = useFrameCallback(
    useCallback(
      ({ timeSincePreviousFrame }: FrameInfo) => {
        'worklet';
        clock.value += Math.min(timeSincePreviousFrame ?? 0, MAX_STEP_MS) * unitsPerMs;
      },
      [clock, unitsPerMs],
    ),
    false,
  );

  const inFront = useAppActive();
  useEffect(() => frames.setActive(running && inFront), [frames, running, inFront]);
  return clock;
}
