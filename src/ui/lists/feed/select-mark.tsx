/*
 * Draws a round mark that is an empty outlined circle until its row is selected, then a tinted
 * disc with a tick in the negative colour. The box has the same size in both states, so nothing
 * beside it shifts.
 */
import { View } from 'react-native';
import { colors, iconSize, radius } from '../../base/tokens';
import { Icon } from '../../icons/icon';
import { wash } from '../../icons/icon-tile';

/** Marks a row that will be deleted. */
export function SelectMark({ selected }: { selected: boolean }) {
  return (
    <View
      style={{
        width: iconSize.md,
        height: iconSize.md,
        borderRadius: radius.full,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: selected ? wash(colors.negative, 0.14) : undefined,
        borderWidth: selected ? 0 : 1,
        borderColor: colors.borderStrong,
      }}
    >
      {selected && <Icon name="checkmark" size={iconSize.sm} color={colors.negative} />}
    </View>
  );
}
