import { type ReactNode, useEffect, useId, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { holdPress } from '@/platform/held-press';
import { type NameTipHostOperations, useNameTip } from './name-tip';

/** How long a finger rests on a face before the name shows. */
const HOLD_MS = 400;

type NameTipTriggerProps = { text: string; size: number; children: ReactNode };

/** Shows the text in the app's name bubble while the face is held. */
export function NameTipTrigger(props: NameTipTriggerProps) {
  const host = useNameTip();
  return host ? <Trigger {...props} host={host} /> : props.children;
}

function Trigger({ text, size, host, children }: NameTipTriggerProps & { host: NameTipHostOperations }) {
  const id = useId();
  const ref = useRef<View>(null);
  useEffect(() => host.register({ id, text, ref }), [host, id, text]);

  const hold = useMemo(
    () =>
      Gesture.Pan()
        .activateAfterLongPress(HOLD_MS)
        .runOnJS(true)
        .onStart((event) => {
          holdPress();
          host.open(id, event);
        })
        .onUpdate((event) => host.move(id, event.x, event.y))
        .onFinalize(() => host.close()),
    [host, id],
  );

  return (
    // In a browser a page still scrolls from under a face.
    <GestureDetector gesture={hold} touchAction="manipulation">
      <View style={{ width: size, height: size }}>
        <View ref={ref} collapsable={false} accessible accessibilityRole="image" aria-label={text}>
          {children}
        </View>
      </View>
    </GestureDetector>
  );
}
