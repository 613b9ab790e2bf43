/*
 * Draws the sort orders as a group of radio tiles. A press saves the order at once through
 * setExpenseSort, and the selected tile is worked out from the `sort` prop, so the tiles hold no
 * state of their own.
 */
import { View } from 'react-native';
import { SORT_OPTIONS, type SortKey } from '@/money/expense-sort';
import { setExpenseSort } from '@/money/expense-view';
import { hapticSelect } from '@/platform/haptics';
import { colors, control, iconSize, MAX_FONT_SCALE_TIGHT, pressedOpacity, radius, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

/** The orders of the feed, two to a line; in large letters each has its own. */
export function SortTiles({ sort }: { sort: SortKey }) {
  return (
    <View role="radiogroup" style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
      {SORT_OPTIONS.map((option) => (
        <SortTile key={option.key} option={option} selected={option.key === sort} />
      ))}
    </View>
  );
}

type SortTileProps = { option: (typeof SORT_OPTIONS)[number]; selected: boolean };

function SortTile({ option: { key, label, icon }, selected }: SortTileProps) {
  // Icon and label share this colour. It swaps together with the background, because a selected
  // tile is filled with the normal text colour and its letters would vanish on it.
  const ink = selected ? colors.onInk : colors.text;
  // Decides the tile's basis. At 40% two tiles take 80% and leave room for the gap, while a third
  // would need 120% and wraps; flexGrow then stretches the pair to the full width. An odd last
  // tile grows to a whole line.
  const isAlone = useLargeLetters();
  return (
    <Press
      role="radio"
      label={label}
      selected={selected}
      onPress={() => {
        hapticSelect();
        setExpenseSort(key);
      }}
      style={{
        flexGrow: 1,
        // Two to a line, whatever their gap takes.
        flexBasis: isAlone ? '100%' : '40%',
        height: control.target,
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: space[2],
        paddingHorizontal: space[2],
        borderWidth: 1,
        borderRadius: radius.sm,
        borderColor: selected ? colors.text : colors.border,
        backgroundColor: selected ? colors.text : colors.sunk,
      }}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name={icon} size={iconSize.sm} color={ink} />
      <Text
        variant={selected ? 'bodyStrong' : 'body'}
        color={ink}
        numberOfLines={1}
        adjustsFontSizeToFit
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={{ flexShrink: 1 }}
      >
        {label}
      </Text>
    </Press>
  );
}
