/*
 * Shows the house note on a card, or an invitation to write one when there is none. A note that is
 * still being saved takes the place of the stored one, along with its author and time. Once the
 * save has failed, the stored note returns with a banner that offers a retry or leads back to the
 * editor.
 */
import { View } from 'react-native';
import { memberOf } from '@/core/groups/find-member';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { shortDateOnPhone } from '@/money/dates';
import { Card, colors, control, iconSize, Row, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { RetryBanner } from '@/ui/states';
import { NoteText } from './note-text';
import { usePendingNote } from './pending-notes';

type GroupNoteCardProps = {
  group: GroupRecord;
  /** Those who are in the group now. */
  members: readonly GroupMemberRecord[];
  onEdit: () => void;
};

const PIN_A_NOTE = 'Pin a note for the house';

/** The note that the house keeps for all its members. */
export function GroupNoteCard({ group, members, onEdit }: GroupNoteCardProps) {
  const pending = usePendingNote(group.id);
  // A failed note counts only for the banner; text, author and date then all come from the stored
  // note.
  const live = pending?.failed ? null : pending;
  // `??` lets an empty pending note win over the stored one. Clearing 'Old' gives '' here, and the
  // card turns into the invitation to pin a note before the save is done.
  const text = (live?.note ?? group.note ?? '').trim();
  // A failed note without `retry` was refused because the stored one had changed. Sending it again
  // wouldn't help, so the button opens the editor instead.
  const failure = pending?.failed && (
    <RetryBanner
      message={
        pending.retry
          ? 'Couldn’t save the note.'
          : 'The note was changed while you wrote. Yours isn’t saved yet.'
      }
      onRetry={pending.retry ?? onEdit}
      style={{ marginTop: space[3] }}
    />
  );

  // The whole card text is one button here, so `Heading` gets no handler and draws its pencil as a
  // plain icon. The banner stays outside that button because it has its own.
  if (!text) {
    return (
      <Card pad="compact" style={{ marginBottom: space[6] }}>
        <Press label={PIN_A_NOTE} onPress={onEdit} reach={space[4]} pressedStyle={{ opacity: 0.8 }}>
          <Heading />
          <Text color={colors.textMuted}>{PIN_A_NOTE}</Text>
        </Press>
        {failure}
      </Card>
    );
  }
  // The key gives another group's note a fresh `NoteText`, so no state carries over from the last
  // one.
  return (
    <Card pad="compact" style={{ marginBottom: space[6] }}>
      <Heading onEdit={onEdit} />
      <NoteText key={group.id} text={text} />
      <EditedLine
        author={memberOf(members, live ? live.by : group.note_updated_by)}
        at={live ? live.at : group.note_updated_at}
      />
      {failure}
    </Card>
  );
}

/** With a way to edit, unless the whole card is one. */
function Heading({ onEdit }: { onEdit?: () => void }) {
  return (
    <Row style={{ gap: space[2], minHeight: iconSize.lg, marginBottom: space[2] }}>
      <Icon name="pin" size={iconSize.sm} color={colors.accentInk} />
      <Text variant="captionMedium" color={colors.accentInk} style={{ flex: 1 }}>
        House note
      </Text>
      {onEdit ? (
        <Press
          label="Edit house note"
          onPress={onEdit}
          reach={4}
          style={editButton}
          pressedStyle={{ opacity: 0.55 }}
        >
          <Icon name="pencil-outline" size={iconSize.md} color={colors.textMuted} />
        </Press>
      ) : (
        <Icon name="pencil-outline" size={iconSize.md} color={colors.textMuted} />
      )}
    </Row>
  );
}

// The row stays as high as its words, however large the button must be for a finger.
const editButton = {
  width: control.target,
  height: control.target,
  marginVertical: (iconSize.lg - control.target) / 2,
  marginRight: (iconSize.md - control.target) / 2,
  alignItems: 'center',
  justifyContent: 'center',
} as const;

/**
 * The name is left out when the author is no longer among the current members; a note without a
 * time gets no line at all.
 */
function EditedLine({ author, at }: { author?: GroupMemberRecord; at: string | null }) {
  if (!at) return null;
  const date = shortDateOnPhone(at);
  return (
    <View style={{ marginTop: space[2] }}>
      <Text variant="caption" color={colors.textFaint}>
        {author?.short_name ? `Edited by ${author.short_name} · ${date}` : `Edited ${date}`}
      </Text>
    </View>
  );
}
