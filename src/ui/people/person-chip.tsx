/*
 * Draws a face that, once selected, gets a tick and its short name beside it. Selection belongs to
 * the caller. Unselected, the name isn't drawn next to the face, so the label still has to reach
 * the button and the avatar's long press.
 */
import { View } from 'react-native';
import { avatarSize, control, pressedOpacity, space } from '../base/tokens';
import { ChosenTick } from '../controls/chosen-tick';
import { Press } from '../controls/press';
import { Text } from '../text/text';
import { Avatar } from './avatar';

type PersonChipProps = {
  name: string;
  /** The part of the name that shows. */
  shortName: string;
  imageUrl?: string | null;
  selected: boolean;
  onPress: () => void;
  you?: boolean;
  /** A place held for somebody without an account. */
  placeholder?: boolean;
};

/** A face that can be picked. */
export function PersonChip({
  name,
  shortName,
  imageUrl,
  selected,
  onPress,
  you = false,
  placeholder,
}: PersonChipProps) {
  // One text for the button, the long press and the visible name, so they can't differ: Sam
  // becomes "Sam · you" for the viewer.
  const label = shortName + (you ? ' · you' : '');
  return (
    <Press
      label={label}
      onPress={onPress}
      selected={selected}
      reach={(control.target - avatarSize.sm) / 2}
      style={{ flexDirection: 'row', alignItems: 'center', gap: space[2] }}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <View>
        <Avatar name={name} imageUrl={imageUrl} placeholder={placeholder} nameOnLongPress={label} />
        {selected && <ChosenTick />}
      </View>
      {selected && (
        <Text variant="bodyStrong" numberOfLines={1}>
          {label}
        </Text>
      )}
    </Press>
  );
}
