import { useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';

/** So soon after a step has come, a press was meant for the one before. */
const DOUBLE_PRESS_MS = 300;

type StepViewProps = Omit<ViewProps, 'pointerEvents'> & {
  /** Which one shows, where several come one after another. */
  step?: string;
};

/** What comes in place of something else that could be pressed: it keeps presses off each new step at first. */
export function StepView({ step = '', style, ...props }: StepViewProps) {
  const [pressable, setPressable] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setPressable(step), DOUBLE_PRESS_MS);
    return () => clearTimeout(timer);
  }, [step]);
  return (
    <View
      {...props}
      // Phones would move all that it holds to another parent each time, and screen readers would lose their place.
      collapsable={false}
      style={[style, { pointerEvents: pressable === step ? 'auto' : 'none' }]}
    />
  );
}
