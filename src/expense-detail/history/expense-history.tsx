/*
 * Shows a row with the number of edits and a sheet that holds either the list of edits or one of
 * them. Two pieces of state steer it: whether the sheet is open, and which edit is selected, with
 * none meaning the list. A press on the row opens the list, while `openEntryId` opens the sheet
 * directly on one edit. Entries are grouped once and both views draw from those groups; the naming
 * context is passed through to them.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { colors, iconSize, isAndroid, Row, Sheet, space, Text } from '@/ui';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { FaceAvatar } from '@/ui/people';
import { editCount, longWhen } from '../times';
import { GroupDetail } from './group-detail';
import { groupHistory, groupOf, type HistoryContext, type HistoryGroup } from './groups';
import type { ExpenseHistoryRecord } from './records';

/**
 * Everything but the entries and the id to open on is context, which is handed to the views inside
 * the sheet as it is.
 */
type ExpenseHistoryProps = HistoryContext & {
  entries: readonly ExpenseHistoryRecord[];
  /** The change to open on, as soon as it is there; each opens once. */
  openEntryId: string | null;
};

/** How many edits a newly opened sheet draws at once. */
const FIRST_ROWS = 10;

/** A row that tells of an expense's edits, and the sheet that lists them. Nothing while there are none. */
export function ExpenseHistory({ entries, openEntryId, ...context }: ExpenseHistoryProps) {
  // Kept while the entries are the same, so that the effect below runs for new entries or a new id
  // and not on every render.
  const groups = useMemo(() => groupHistory(entries), [entries]);
  const [visible, setVisible] = useState(false);
  const [selectedId, setSelectedId] = useState<string | null>(null);

  // The last id that was opened. A ref, as remembering it needs no new render.
  const opened = useRef<string | null>(null);
  useEffect(() => {
    const group = openEntryId === opened.current ? null : groupOf(groups, openEntryId);
    // Leaves before the id is marked as opened. If its entry hasn't arrived yet, the effect tries
    // again when the groups change; marking it first would lose the request.
    if (!group) return;
    opened.current = openEntryId;
    setSelectedId(group.id);
    setVisible(true);
  }, [groups, openEntryId]);

  // Stands after the hooks, which React needs to be called in the same order on every render, also
  // while there are no edits.
  if (!groups.length) return null;
  // An edit that has grown since has a new id: the list shows again.
  const selected = groups.find(({ id }) => id === selectedId) ?? null;
  // Leaves the selection alone; the next press on the row clears it.
  const close = () => setVisible(false);
  const count = editCount(groups.length);
  return (
    <>
      <Press
        label={`View edit history, ${count}`}
        onPress={() => {
          // An edit may still be selected from last time, and the row promises the whole list.
          setSelectedId(null);
          setVisible(true);
        }}
        style={{ flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] }}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Icon name="time-outline" size={iconSize.md} color={colors.textMuted} />
        <Text variant="bodyMedium" style={{ flex: 1 }}>
          View edit history
        </Text>
        <Text variant="caption" color={colors.textMuted}>
          {count}
        </Text>
        <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
      </Press>
      <Sheet
        visible={visible}
        onClose={close}
        size="medium"
        label={selected ? 'Edit history, one edit' : 'Edit history'}
      >
        <HistoryHead onBack={selected && (() => setSelectedId(null))} onClose={close} />
        {selected ? (
          <GroupDetail group={selected} {...context} />
        ) : (
          <GroupList groups={groups} visible={visible} {...context} onSelect={setSelectedId} />
        )}
      </Sheet>
    </>
  );
}

/**
 * A null `onBack` means the list is showing, and the link back to it is left out.
 */
function HistoryHead({ onBack, onClose }: { onBack: (() => void) | null; onClose: () => void }) {
  return (
    <View style={{ gap: space[2], marginBottom: space[3] }}>
      {onBack && (
        <Press
          label="All edits"
          onPress={onBack}
          reach={12}
          style={{ flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: space[1] }}
        >
          <Icon name="chevron-back" size={iconSize.sm} color={colors.textMuted} />
          <Text variant="captionMedium" color={colors.textMuted}>
            All edits
          </Text>
        </Press>
      )}
      <Row style={{ justifyContent: 'space-between' }}>
        <Text
          variant="title2"
          accessibilityRole="header"
          // In a browser the sheet brings a heading of its own for screen readers, with the same words.
          aria-hidden={!isAndroid}
        >
          Edit history
        </Text>
        <Press label="Close edit history" onPress={onClose} reach={12}>
          <Icon name="close" size={iconSize.lg} color={colors.text} />
        </Press>
      </Row>
    </View>
  );
}

type Naming = Pick<HistoryContext, 'person' | 'nameOf'>;

type GroupListProps = Naming & {
  groups: HistoryGroup[];
  visible: boolean;
  onSelect: (groupId: string) => void;
};

function GroupList({ groups, visible, person, nameOf, onSelect }: GroupListProps) {
  // A closed sheet asks for no rows. An open one starts with the first few and slices the groups
  // by the count it is given, so a long history isn't drawn in a single step.
  const drawn = useIncrementalCount(visible ? groups.length : 0, FIRST_ROWS, groups.length, String(visible));
  return groups
    .slice(0, drawn)
    .map((group) => (
      <GroupRow
        key={group.id}
        group={group}
        person={person}
        nameOf={nameOf}
        onPress={() => onSelect(group.id)}
      />
    ));
}

type GroupRowProps = Naming & { group: HistoryGroup; onPress: () => void };

function GroupRow({ group, person, nameOf, onPress }: GroupRowProps) {
  // An edit can lack an actor. It is then looked up under an empty id, so both `nameOf` and
  // `person` have to cope with an id they don't know.
  const actorId = group.actorId ?? '';
  const title = `Edit by ${nameOf(actorId)}`;
  const when = longWhen(group.at);
  // Stays null without an approver, which drops the approval from the spoken label and from the
  // row alike.
  const approver = group.approvedBy && nameOf(group.approvedBy);
  return (
    <Press
      label={`${title}, ${when}${approver ? `, approved by ${approver}` : ''}`}
      onPress={onPress}
      style={{ flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] }}
      pressedStyle={{ opacity: 0.6 }}
    >
      <FaceAvatar face={person(actorId)} />
      <View style={{ flex: 1 }}>
        <Text variant="bodyStrong">{title}</Text>
        <Text variant="caption" color={colors.textMuted}>
          {when}
        </Text>
        {approver && (
          <Text variant="caption" color={colors.textMuted}>
            Approved by {approver}
          </Text>
        )}
      </View>
      <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
    </Press>
  );
}
