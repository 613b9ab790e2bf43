import type { ReactNode, Ref } from 'react';
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { isAndroid, type Ripple } from '../base/tokens';
import { spaceKey } from './space-key';

export type PressProps = Omit<
  PressableProps,
  | 'children'
  | 'style'
  | 'role'
  | 'hitSlop'
  | 'android_ripple'
  | 'accessible'
  | 'accessibilityLabel'
  | 'accessibilityRole'
  | 'accessibilityState'
  | 'accessibilityValue'
  | 'aria-label'
  | 'aria-busy'
  | 'aria-selected'
> & {
  /** What a screen reader says. */
  label: string;
  /** For rows with more to say than their label: a browser's screen reader then reads all that they show. */
  readsContent?: boolean;
  /** A sum that stands in it, to be read out after the label. */
  value?: string;
  role?: 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch' | 'menuitem';
  /** For a press that chooses something. Leave it out where nothing is chosen. */
  selected?: boolean;
  busy?: boolean;
  ripple?: Ripple;
  /** How far the touch area goes beyond what is drawn. Presses side by side reach up and down only: the later one wins. */
  reach?: number | { vertical: number };
  /** A function is told whether the press is on, unless a ripple shows it. */
  children?: ReactNode | ((pressed: boolean) => ReactNode);
  style?: StyleProp<ViewStyle>;
  /** Added while pressed, unless a ripple shows it. */
  pressedStyle?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
};

/** Anything that can be pressed: it always has a role and a spoken label, by finger, mouse and keyboard. */
export function Press({
  label,
  readsContent = false,
  value,
  role = 'button',
  selected,
  busy,
  ripple,
  reach = 0,
  children,
  style,
  pressedStyle,
  ...props
}: PressProps) {
  const rippled = isAndroid && ripple !== undefined;
  // Browsers know values of fields only.
  const spoken = value && !isAndroid ? `${label}, ${value}` : label;
  // Browsers know no hit slop; a clear box that belongs to the press does the same, behind faces that can be held.
  const [x, y] = typeof reach === 'number' ? [reach, reach] : [0, reach.vertical];
  const reachBox = y > 0 && !isAndroid && (
    <View style={{ position: 'absolute', top: -y, bottom: -y, left: -x, right: -x, zIndex: -1 }} />
  );
  return (
    <Pressable
      accessibilityRole={role}
      aria-label={readsContent && !isAndroid ? undefined : spoken}
      accessibilityValue={value && isAndroid ? { text: value } : undefined}
      aria-busy={busy}
      {...choiceState(role, selected)}
      {...spaceKey(role, props)}
      android_ripple={ripple}
      hitSlop={y > 0 ? { top: y, bottom: y, left: x, right: x } : undefined}
      {...props}
      style={rippled || !pressedStyle ? style : ({ pressed }) => [style, pressed && pressedStyle]}
    >
      {typeof children !== 'function' ? (
        <>
          {children}
          {reachBox}
        </>
      ) : (
        ({ pressed }) => (
          <>
            {children(pressed && !rippled)}
            {reachBox}
          </>
        )
      )}
    </Pressable>
  );
}

/** Browsers know a chosen button as pressed and a chosen radio as checked; phones call all of them selected. */
function choiceState(role: PressProps['role'], selected: boolean | undefined) {
  if (selected === undefined) return null;
  if (role === 'radio' || role === 'checkbox' || role === 'switch') return { 'aria-checked': selected };
  return isAndroid || role === 'tab' ? { 'aria-selected': selected } : { 'aria-pressed': selected };
}
