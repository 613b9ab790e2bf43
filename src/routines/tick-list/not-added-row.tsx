/*
 * Draws a failed addition as a tick row that is never done: an alert icon stands in the tick's
 * place, and a press on the row tries again. A retry that fails ends in a toast through
 * `tellNotAdded`, so its rejection does not go unhandled.
 */
import { View } from 'react-native';
import { colors, iconSize, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { TICK_SIZE } from './look';
import { tellFailure } from './tell-failure';
import { TickRow } from './tick-row';

type NotAddedRowProps = {
  name: string;
  /** Throws when it fails again. */
  onRetry: () => Promise<void>;
  onDelete: () => void;
  last: boolean;
};

/** Something that could not be put on the list; nobody else sees it. */
export const NotAddedRow = ({ name, onRetry, onDelete, last }: NotAddedRowProps) => (
  <TickRow
    name={name}
    done={false}
    onDelete={onDelete}
    last={last}
    label={`${name}. Not added. Retry`}
    onPress={() => void onRetry().catch(tellNotAdded)}
    accessibilityActions={[{ name: 'delete', label: 'Delete' }]}
    onAccessibilityAction={onDelete}
    tick={
      <View style={{ width: TICK_SIZE, alignItems: 'center' }}>
        <Icon name="alert-circle-outline" size={iconSize.md} color={colors.negative} />
      </View>
    }
    aside={
      <Text variant="captionMedium" color={colors.negative}>
        Retry
      </Text>
    }
  >
    <Text numberOfLines={3}>{name}</Text>
    <Text variant="caption" color={colors.negative}>
      Not added
    </Text>
  </TickRow>
);

/**
 * Hands no third argument to `tellFailure`, so the toast has no Retry button; the row itself
 * offers that.
 */
export const tellNotAdded = (error: unknown) => tellFailure(error, 'Couldn’t add that.');
