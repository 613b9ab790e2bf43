/*
 * Lists roadmap items with their status and shows one of them in a sheet. Items arrive already
 * grouped by status, so the list keeps their order and adds no headings. Row and sheet take icon,
 * colour and wording from the same table, which keeps a status looking alike in both.
 */
import { View } from 'react-native';
import { colors, Group, iconSize, ListRow, Row, radius, Sheet, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';
import { SkeletonGroup } from '@/ui/skeletons';
import type { RoadmapItemRecord, RoadmapStatus } from './product-data';

/**
 * Keyed by the status type: a status added in product-data won't compile until it has an entry
 * here.
 */
const STATUS: Readonly<Record<RoadmapStatus, { icon: IconName; color: string; label: string }>> = {
  shipped: { icon: 'checkmark-circle-outline', color: colors.positive, label: 'Shipped' },
  building: { icon: 'hourglass-outline', color: colors.accentInk, label: 'Being built' },
  planned: { icon: 'bulb-outline', color: colors.textMuted, label: 'Planned' },
};

type RoadmapProps = { items: RoadmapItemRecord[] | null; onOpen: (item: RoadmapItemRecord) => void };

export function Roadmap({ items, onOpen }: RoadmapProps) {
  // Null means not loaded yet and gives a skeleton. An empty array would give an empty group, so
  // the parent leaves the section out in that case.
  if (!items) return <SkeletonGroup count={4} avatar={iconSize.md} />;
  return (
    <Group>
      {items.map((item) => {
        // The status shows only as an icon at the right, so the row's spoken label adds it in
        // words, as in "Title, Shipped".
        const status = STATUS[item.status];
        return (
          <ListRow
            key={item.id}
            icon={item.icon}
            title={item.title}
            caption={item.note ?? undefined}
            accessibilityLabel={`${item.title}, ${status.label}`}
            right={<Icon name={status.icon} size={iconSize.md} color={status.color} />}
            onPress={() => onOpen(item)}
          />
        );
      })}
    </Group>
  );
}

/**
 * Width and height are equal, so the full radius turns the box into a circle.
 */
const DISC = 64;

export function RoadmapSheet({ item, onClose }: { item: RoadmapItemRecord | null; onClose: () => void }) {
  // Null exactly when the item is, which is why the content below checks both before it reads
  // either.
  const status = item && STATUS[item.status];
  return (
    <Sheet visible={item !== null} onClose={onClose} label={item?.title}>
      {item && status && (
        <View style={{ alignItems: 'center', gap: space[3] }}>
          <View
            style={{
              width: DISC,
              height: DISC,
              alignItems: 'center',
              justifyContent: 'center',
              borderRadius: radius.full,
              backgroundColor: colors.sunk,
            }}
          >
            <Icon name={item.icon} size={iconSize.lg} color={colors.text} />
          </View>
          <Text variant="title2" accessibilityRole="header" style={{ textAlign: 'center' }}>
            {item.title}
          </Text>
          <Row style={{ justifyContent: 'center', gap: space[1] }}>
            <Icon name={status.icon} size={iconSize.sm} color={status.color} />
            <Text variant="caption" color={status.color}>
              {status.label}
            </Text>
          </Row>
          {item.about.map((paragraph) => (
            <Text key={paragraph} color={colors.textMuted} style={{ alignSelf: 'stretch' }}>
              {paragraph}
            </Text>
          ))}
        </View>
      )}
    </Sheet>
  );
}
