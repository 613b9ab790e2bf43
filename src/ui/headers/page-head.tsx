/*
 * Stacks a title, a caption and any children as a page's heading, centred or to the left. A banded
 * head has a minimum height and centres its content within it, but still grows when the content
 * needs more.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { colors, space } from '../base/tokens';
import { Text } from '../text/text';

/** The least height of a banded page head. */
const PAGE_HEAD_HEIGHT = 161;

type PageHeadProps = {
  title?: string;
  caption?: string;
  align?: 'center' | 'left';
  /** Keeps the head at its usual height. */
  band?: boolean;
  children?: ReactNode;
};

/** The large heading of a page. */
export function PageHead({ title, caption, align = 'center', band = true, children }: PageHeadProps) {
  const centred = align === 'center';
  // `alignItems` places each text box, while this aligns the lines inside it; a title that wraps
  // needs both.
  const textAlign = centred ? 'center' : 'left';
  // Only a title with something below it gets a bottom margin. An element that renders nothing
  // still counts as something here.
  const more = Boolean(caption || children);
  return (
    <View
      style={{
        paddingVertical: space[5],
        justifyContent: 'center',
        alignItems: centred ? 'center' : 'flex-start',
        minHeight: band ? PAGE_HEAD_HEIGHT : undefined,
      }}
    >
      {title && (
        <Text
          variant="title1"
          accessibilityRole="header"
          style={{ textAlign, marginBottom: more ? space[3] : 0 }}
        >
          {title}
        </Text>
      )}
      {caption && (
        <Text color={colors.textMuted} style={{ textAlign }}>
          {caption}
        </Text>
      )}
      {children}
    </View>
  );
}
