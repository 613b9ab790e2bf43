import { View, type ViewStyle } from 'react-native';
import { colors, control, iconSize, Row, space, Text, type } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { FOLD } from './ledger-band-fold';

type NameProps = {
  name: string;
  /** A chevron says that a press tells more. */
  more: boolean;
};

const CHEVRON = iconSize.sm / FOLD.nameScale;
const CHEVRON_GAP = space[1] / FOLD.nameScale;

const WORD_JOINER = '\u2060';

/** On up to two lines, the chevron right after the last word. */
export function WrappedName({ name, more }: NameProps) {
  const variant = heroSize(name);
  const scale = type[variant].fontSize / type.title1.fontSize;
  return (
    <Text variant={variant} color={colors.onInk} numberOfLines={2} style={{ textAlign: 'center' }}>
      {name}
      {more && (
        // In browsers a line may break before a picture, whatever letter stands there; not within one line.
        <Text variant={variant} numberOfLines={1}>
          {WORD_JOINER}
          <View style={inlineChevron(scale)}>
            <Chevron size={scale * CHEVRON} />
          </View>
        </Text>
      )}
    </Text>
  );
}

/** It would stand on the text's base line, above the middle of its letters. */
const inlineChevron = (scale: number): ViewStyle => ({
  alignItems: 'flex-end',
  width: scale * (CHEVRON + CHEVRON_GAP),
  height: scale * CHEVRON,
  transform: [{ translateY: 3 * scale }],
});

/** The largest step of the type scale in which two lines hold the name on a narrow phone. */
const heroSize = ({ length }: string) => (length <= 30 ? 'title1' : length <= 36 ? 'title2' : 'title3');

export const NameOnOneLine = ({ name, more }: NameProps) => (
  <Row style={{ justifyContent: 'center', gap: CHEVRON_GAP }}>
    <Text variant="title1" color={colors.onInk} numberOfLines={1} style={{ flexShrink: 1 }}>
      {name}
    </Text>
    {more && <Chevron />}
  </Row>
);

const Chevron = ({ size = CHEVRON }: { size?: number }) => (
  <Icon name="chevron-forward" size={size} color={colors.onInkMuted} />
);

/** Keeps the place where the name comes to rest. */
export const BarName = ({ name, more }: NameProps) => (
  <Row style={{ minHeight: control.target, gap: space[1], opacity: 0 }}>
    <Text variant="title3" numberOfLines={1} style={{ flexShrink: 1 }}>
      {name}
    </Text>
    {more && <Icon name="chevron-forward" size={iconSize.sm} color={colors.onInk} />}
  </Row>
);
