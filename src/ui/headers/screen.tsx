import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, PAGE_PAD, space } from '../base/tokens';
import { SheetScroll } from '../sheets/sheet-scroll';

type ScreenProps = {
  children?: ReactNode;
  scroll?: boolean;
  padded?: boolean;
  /** For a screen without a header, which would cover the system bar's band. */
  topInset?: boolean;
  /** As high as its content, for sheets that size themselves. It neither scrolls nor has a header. */
  fit?: boolean;
  /** Stays above the body while that scrolls. */
  header?: ReactNode;
  style?: StyleProp<ViewStyle>;
};

/** The frame of a page. */
export function Screen({
  children,
  scroll = true,
  padded = true,
  topInset = false,
  fit = false,
  header,
  style,
}: ScreenProps) {
  const safe = useSafeAreaInsets();
  const pad = padded ? PAGE_PAD : 0;
  const insets = {
    paddingHorizontal: pad,
    paddingTop: pad + (topInset ? safe.top : 0),
    paddingBottom: pad + safe.bottom + space[6],
  };

  if (fit) {
    return (
      <View collapsable={false} style={[{ backgroundColor: colors.bg }, insets, style]}>
        {children}
      </View>
    );
  }

  const body = scroll ? (
    <SheetScroll style={page} contentContainerStyle={[insets, style]}>
      {children}
    </SheetScroll>
  ) : (
    <View style={[page, insets, style]}>{children}</View>
  );
  if (!header) return body;
  return (
    <View style={page}>
      {header}
      {body}
    </View>
  );
}

const page: ViewStyle = { flex: 1, backgroundColor: colors.bg };
