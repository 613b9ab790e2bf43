import { Icon } from '@/ui/icons/icon';
import { Pill } from './pill';

type TurnOnNotificationsProps = { onPress: () => void; loading: boolean; disabled: boolean };

/** Stands in the place of "Continue" while the phone may still be asked for notifications. */
export const TurnOnNotifications = (props: TurnOnNotificationsProps) => (
  <Pill
    ink
    label="Turn on notifications"
    icon={(color) => <Icon name="notifications-outline" size={20} color={color} />}
    {...props}
  />
);
