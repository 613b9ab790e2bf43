import { createContext } from 'react';
import { Platform, type PressableProps, type TextStyle, type ViewStyle } from 'react-native';
import { alpha, buildColors } from './palette';

export { duration, easing, spring } from './motion';

export const colors = buildColors();

/** True on Android, where pressable parts keep one style and show a ripple; elsewhere their style follows the press. */
export const isAndroid = Platform.OS === 'android';

/** The family names under which the app's start loads the typeface. */
export const fonts = {
  regular: 'Inter_400Regular',
  medium: 'Inter_500Medium',
  semibold: 'Inter_600SemiBold',
  bold: 'Inter_700Bold',
} as const;

const regular = { fontFamily: fonts.regular, fontWeight: '400' } as const satisfies TextStyle;
const medium = { fontFamily: fonts.medium, fontWeight: '500' } as const satisfies TextStyle;
const semibold = { fontFamily: fonts.semibold, fontWeight: '600' } as const satisfies TextStyle;
/** Each family is one file: for a weight of 700 or more Android looks for another, and ends with its own typeface. */
export const bold: Pick<TextStyle, 'fontFamily' | 'fontWeight'> = isAndroid
  ? { fontFamily: fonts.bold }
  : { fontFamily: fonts.bold, fontWeight: '700' };

export const type = {
  display: { ...bold, fontSize: 40, lineHeight: 44, letterSpacing: -1.6 },
  title1: { ...bold, fontSize: 28, lineHeight: 34, letterSpacing: -0.8 },
  title2: { ...semibold, fontSize: 20, lineHeight: 26, letterSpacing: -0.3 },
  title3: { ...medium, fontSize: 17, lineHeight: 24, letterSpacing: -0.1 },
  body: { ...regular, fontSize: 15, lineHeight: 22, letterSpacing: 0 },
  bodyStrong: { ...semibold, fontSize: 15, lineHeight: 21, letterSpacing: 0 },
  caption: { ...regular, fontSize: 13, lineHeight: 19, letterSpacing: 0 },
  micro: { ...medium, fontSize: 12, lineHeight: 16, letterSpacing: 0.4, textTransform: 'uppercase' },
} as const satisfies Record<string, TextStyle>;

export const bodyMedium = { ...type.body, ...medium } as const;
export const captionMedium = { ...type.caption, ...medium } as const;

/** The caption line of list rows. */
export const rowCaption = { ...type.caption, fontSize: 12, lineHeight: 17 } as const;

/** What `Text` accepts as its variant. */
export const textVariants = { ...type, bodyMedium, captionMedium } as const;
export type TextVariant = keyof typeof textVariants;

/** Figures of equal width, so that amounts line up and don't dance while they count. */
export const tabular: TextStyle = { fontVariant: ['tabular-nums'] };

export const money = {
  display: { ...type.display, ...tabular },
  title1: { ...type.title1, ...tabular },
  title2: { ...type.title2, ...tabular },
  title3: { ...type.title3, ...tabular },
  bodyStrong: { ...type.bodyStrong, ...tabular },
  caption: { ...type.caption, ...tabular },
} as const;
export type MoneyVariant = keyof typeof money;

/** True around the value at the right of a list row, where an amount without a variant takes the row's look. */
export const RowValueContext = createContext(false);

export const space = { 1: 4, 2: 8, 3: 12, 4: 16, 5: 20, 6: 24, 7: 32, 8: 48 } as const;

/** The horizontal inset of page content. */
export const PAGE_PAD = space[5];

/** What stays free under the last item of a long scrolling page. */
export const BOTTOM_INSET = 96;

export const radius = { sm: 10, md: 16, lg: 24, full: 999 } as const;

export const elevation: Record<'flat' | 'raised' | 'float', ViewStyle> = {
  flat: {},
  raised: shadow({ down: 2, opacity: 0.04, blur: 8, lift: 1 }),
  float: shadow({ down: 8, opacity: 0.1, blur: 24, lift: 8 }),
};

export const iconSize = { sm: 16, md: 20, lg: 24 } as const;
export const avatarSize = { xs: 24, sm: 32, md: 40, lg: 64 } as const;

/** Heights of controls; `target` is the smallest touch target. */
export const control = {
  button: 52,
  buttonSm: 40,
  pill: 44,
  input: 52,
  chip: 36,
  row: 56,
  fab: 56,
  target: 44,
} as const;

/** Rings around avatars and selection outlines. */
export const ringWidth = 2;

/** The widest a measured label may be. */
export const labelMax = 160;

/** Opacity of a pressed tile or row where no ripple is drawn. */
export const pressedOpacity = 0.72;

export const rippleInk = alpha(colors.text, 0.1);
export const rippleOnInk = alpha(colors.onInk, 0.2);

export type Ripple = NonNullable<PressableProps['android_ripple']>;

export const rowRipple: Ripple = { color: rippleInk, foreground: true };

/** A ripple that spreads past a round control's bounds as a disc. */
export function discRipple(size: number, color: string = rippleInk): Ripple {
  return { color, borderless: true, radius: size / 2 };
}

function shadow(cast: { down: number; opacity: number; blur: number; lift: number }): ViewStyle {
  if (isAndroid) return { elevation: cast.lift, shadowColor: colors.shadow };
  return { boxShadow: `0px ${cast.down}px ${cast.blur}px ${alpha(colors.shadow, cast.opacity)}` };
}
