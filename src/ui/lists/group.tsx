/*
 * Lays out children in a bordered card with an optional heading and footer, and tells each
 * `ListRow` among them where it stands. The first row drops its top line, and in a card that
 * doesn't clip, the end rows round their own corners. Other children are drawn as they are.
 */
import { Children, cloneElement, isValidElement, type ReactElement, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { colors, radius, space } from '../base/tokens';
import { Label } from '../text/label';
import { Text } from '../text/text';
import { ListRow, type ListRowProps } from './list-row';

type GroupProps = {
  title?: string;
  footer?: string;
  /** Without a word, the card clips its content when it holds more than rows. */
  clip?: boolean;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
};

/** A bordered card of rows with lines between them. */
export function Group({ title, footer, clip, children, style }: GroupProps) {
  const items = filledChildren(children);
  // `??` lets an explicit `clip={false}` stand. Otherwise one child that isn't a `ListRow` is
  // enough to clip; an empty group doesn't.
  const clips = clip ?? !items.every(isListRow);
  const last = items.length - 1;
  return (
    <View style={[{ marginBottom: space[6] }, style]}>
      {title && <Label heading text={title} />}
      <View
        style={{
          backgroundColor: colors.card,
          borderRadius: radius.md,
          borderWidth: 1,
          borderColor: colors.border,
          overflow: clips ? 'hidden' : 'visible',
        }}
      >
        {items.map((item, index) =>
          isListRow(item)
            ? cloneElement(item, {
                first: index === 0,
                corners: clips
                  ? undefined
                  : { top: index === 0, bottom: index === last, radius: radius.md - 1 },
              })
            : item,
        )}
      </View>
      {footer && (
        <Text variant="caption" color={colors.textFaint} style={{ marginTop: space[2] }}>
          {footer}
        </Text>
      )}
    </View>
  );
}

/** One list of the children that draw something. */
export function filledChildren(children: ReactNode) {
  // `toArray` already drops null, undefined and booleans. The filter removes what `text && …` and
  // `count && …` leave behind, so such a leftover doesn't count as the first or last item.
  return Children.toArray(children).filter((child) => child !== '' && child !== 0);
}

/**
 * Compares the element's own type, so a component that merely wraps a `ListRow` doesn't count: it
 * gets no `first` or `corners`, and makes the card clip by default.
 */
function isListRow(child: ReactNode): child is ReactElement<ListRowProps> {
  return isValidElement(child) && child.type === ListRow;
}
