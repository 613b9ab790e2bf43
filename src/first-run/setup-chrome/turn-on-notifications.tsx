import { ActivityIndicator, StyleSheet } from 'react-native';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { castShadow, INK, T, WHITE } from '../story-kit';

type TurnOnNotificationsProps = { onPress: () => void; loading: boolean; disabled: boolean };

/** Stands in the place of "Continue" while the phone may still be asked for notifications. */
export const TurnOnNotifications = ({ onPress, loading, disabled }: TurnOnNotificationsProps) => (
  <Press
    label="Turn on notifications"
    busy={loading}
    disabled={disabled}
    onPress={onPress}
    style={styles.pill}
    pressedStyle={{ transform: [{ scale: 0.98 }] }}
  >
    {loading ? (
      <ActivityIndicator color={WHITE} />
    ) : (
      <>
        <Icon name="notifications-outline" size={20} color={WHITE} />
        <T size={16} line={21} weight="600" color={WHITE} grows>
          Turn on notifications
        </T>
      </>
    )}
  </Press>
);

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 56,
    borderRadius: 28,
    backgroundColor: INK,
    ...castShadow(0.2, 12, 8),
  },
});
