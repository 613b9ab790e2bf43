import { router } from 'expo-router';
import { useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useGroup } from '@/core/groups/use-group';
import { formatCents } from '@/money/money';
import { Button, colors, iconSize, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Icon } from '@/ui/icons/icon';
import type { QueueItem } from './queue-items';

type FailedSavesProps = {
  failed: readonly QueueItem[];
  onRetry: (itemId: string) => Promise<unknown>;
  onDiscard: (itemId: string) => Promise<unknown>;
  style?: StyleProp<ViewStyle>;
};

/** Queued expenses that the backend refused, to be mended, sent again or given up. */
export function FailedSaves({ failed, onRetry, onDiscard, style }: FailedSavesProps) {
  const [busy, setBusy] = useState<string | null>(null);
  if (!failed.length) return null;

  const run = (itemId: string, action: (itemId: string) => Promise<unknown>) => () => {
    setBusy(itemId);
    const done = () => setBusy(null);
    // After a failure the card stays for another try.
    action(itemId).then(done, done);
  };

  return (
    <View style={[styles.list, style]}>
      {failed.map((item) => (
        <FailedSave
          key={item.id}
          item={item}
          disabled={busy !== null}
          loading={busy === item.id}
          onRetry={run(item.id, onRetry)}
          onDiscard={run(item.id, onDiscard)}
        />
      ))}
    </View>
  );
}

type FailedSaveProps = {
  item: QueueItem;
  disabled: boolean;
  loading: boolean;
  onRetry: () => void;
  onDiscard: () => void;
};

function FailedSave({ item, disabled, loading, onRetry, onDiscard }: FailedSaveProps) {
  const { group } = useGroup(item.groupId);
  const { description, amountCents, currency = group?.currency, groupName } = item.payload;
  const facts = [
    description.trim() || 'Expense',
    currency && formatCents(amountCents, currency),
    group?.name ?? groupName,
  ];
  return (
    <View style={styles.card}>
      <View style={styles.top}>
        <Icon
          name="alert-circle-outline"
          size={iconSize.sm}
          color={colors.negative}
          style={{ marginTop: space[1] }}
        />
        <View style={styles.words}>
          <Text variant="bodyStrong">Couldn’t save</Text>
          <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines(2)}>
            {facts.filter(Boolean).join(' · ')}
          </Text>
          {item.lastError && (
            <Text variant="caption" color={colors.textMuted}>
              {item.lastError}
            </Text>
          )}
        </View>
      </View>
      <View style={styles.buttons}>
        <Button title="Discard" variant="ghost" small disabled={disabled} onPress={onDiscard} />
        {/* Whoever is no longer in the group has no form for it. */}
        {group && (
          <Button
            title="Edit"
            variant="ghost"
            small
            disabled={disabled}
            onPress={() =>
              router.push({ pathname: '/add-expense', params: { group: item.groupId, refused: item.id } })
            }
          />
        )}
        {/* The figure was meant in the currency it was typed in. */}
        {(!group || group.currency === currency) && (
          <Button
            title="Retry"
            variant="secondary"
            small
            disabled={disabled}
            loading={loading}
            onPress={onRetry}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: space[3] },
  card: {
    backgroundColor: colors.accentWash,
    borderRadius: radius.md,
    paddingVertical: space[3],
    paddingHorizontal: space[4],
    gap: space[3],
  },
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: space[3] },
  words: { flex: 1 },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: space[2] },
});
