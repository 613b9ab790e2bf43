/*
 * Draws the finished activity rows in the order they come in; sorting, limiting and separators are
 * settled before.
 */
import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { type ActivityRow, activityFeedItem } from '@/money/activity-item';
import { colors, PAGE_PAD } from '@/ui';
import { ActivityItemCell } from '@/ui/lists/feed';

type ActivityFeedProps = {
  rows: readonly ActivityRow[];
  photoOf: (userId: string) => string | null;
  onPress: (row: ActivityRow) => void;
};

/** The newest money around the user, whatever it belongs to. */
export function ActivityFeed({ rows, ...props }: ActivityFeedProps) {
  return (
    <View style={{ backgroundColor: colors.bg, paddingHorizontal: PAGE_PAD }}>
      {rows.map((row) => (
        <ActivityFeedRow key={row.id} row={row} {...props} />
      ))}
    </View>
  );
}

type ActivityFeedRowProps = Omit<ActivityFeedProps, 'rows'> & { row: ActivityRow };

/**
 * Skips rendering while row, photoOf and onPress keep their identity, so callers should pass
 * stable functions.
 */
const ActivityFeedRow = memo(function ActivityFeedRow({ row, photoOf, onPress }: ActivityFeedRowProps) {
  // Builds the cell's item again just when the row or the photo lookup changes.
  const item = useMemo(() => activityFeedItem(row, photoOf), [row, photoOf]);
  return <ActivityItemCell item={item} onPress={() => onPress(row)} />;
});
