import type { ReactNode } from 'react';
import type { DimensionValue } from 'react-native';
import { colors, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';

/** Narrower ones would cut off their words: the last of the row goes into the next. */
const LEAST_WIDTH = 72;

type ChoiceTileProps = {
  label: string;
  /** Drawn in the colour given. */
  icon: (ink: string) => ReactNode;
  selected: boolean;
  minHeight: number;
  /** Without one the tiles of a row share its width. */
  width?: DimensionValue;
  onPress: () => void;
};

/** One of several choices that stand side by side. */
export function ChoiceTile({ label, icon, selected, minHeight, width, onPress }: ChoiceTileProps) {
  return (
    <Press
      role="radio"
      label={label}
      selected={selected}
      onPress={onPress}
      style={{
        ...(width === undefined ? { flex: 1 } : { width, minWidth: LEAST_WIDTH, flexGrow: 1 }),
        minHeight,
        alignItems: 'center',
        justifyContent: 'center',
        gap: space[1],
        paddingVertical: space[2],
        paddingHorizontal: space[1],
        borderWidth: 1,
        borderColor: selected ? colors.accent : colors.border,
        borderRadius: radius.md,
        backgroundColor: selected ? colors.accentWash : colors.card,
      }}
      pressedStyle={{ opacity: 0.72 }}
    >
      {icon(selected ? colors.accentInk : colors.text)}
      <Text
        variant="caption"
        color={selected ? colors.accentInk : colors.text}
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
      >
        {label}
      </Text>
    </Press>
  );
}
