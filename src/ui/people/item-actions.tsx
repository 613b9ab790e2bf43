/*
 * Puts an edit and a remove button side by side, both built on the same icon button, and leaves
 * the work itself to the two callbacks.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import { Row } from '../base/row';
import { colors, iconSize } from '../base/tokens';
import { Icon } from '../icons/icon';
import { IconAction } from './icon-action';

type ItemActionsProps = {
  onEdit: () => void;
  onRemove: () => void;
  /**
   * Also the text that shows while the button is held, so it has to make sense by itself.
   */
  removeLabel: string;
  /**
   * Applied after the row's own style, so a justifyContent given here replaces the alignment to
   * the end.
   */
  style?: StyleProp<ViewStyle>;
};

/** Edit and remove, at the end of a receipt's line. */
export function ItemActions({ onEdit, onRemove, removeLabel, style }: ItemActionsProps) {
  return (
    <Row style={[{ justifyContent: 'flex-end' }, style]}>
      <IconAction
        icon={<EditIcon size={iconSize.md} color={colors.text} />}
        label="Edit item"
        onPress={onEdit}
      />
      <IconAction
        icon={<Icon name="close-circle-outline" size={iconSize.md} color={colors.negative} />}
        label={removeLabel}
        onPress={onRemove}
      />
    </Row>
  );
}

export function EditIcon({ size, color }: { size: number; color: string }) {
  return <Icon name="create-outline" size={size} color={color} />;
}
