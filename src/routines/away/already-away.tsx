/*
 * Shows a heads-up with the person, the day they left and a button that leads to their open
 * absence. Nothing is written here; the caller has already found the clash and decides what
 * opening does.
 */
import { View } from 'react-native';
import { memberPhoto } from '@/core/groups/member-faces';
import type { GroupMemberRecord } from '@/core/records';
import { prettyDate } from '@/money/dates';
import { showHeadsUp } from '@/shell/alerts';
import { Avatar, Chip, colors, Row, space, Text } from '@/ui';
import type { AbsenceRecord } from './absence-data';

type AlreadyAway = {
  /**
   * The absence without an end that stands in the way, not the one being saved.
   */
  open: AbsenceRecord;
  /**
   * May be missing; the picture and names then fall back to placeholders.
   */
  member: GroupMemberRecord | undefined;
  isViewer: boolean;
  /**
   * Runs from the "Open it" button, as in the editor, which passes the absence on to its parent.
   */
  onOpen: () => void;
};

/** Nobody can be away without a return date twice: leads to the absence that there is. */
export function showAlreadyAway({ open, member, isViewer, onOpen }: AlreadyAway): void {
  const name = member?.short_name || 'They';
  showHeadsUp({
    title: isViewer ? 'You’re already away' : `${name}’s already away`,
    message: 'This one has no return date yet. End it before logging another.',
    content: (
      <Row style={{ gap: space[3] }}>
        <Avatar id={open.user_id} name={member?.full_name || '?'} imageUrl={memberPhoto(member)} size="sm" />
        <View style={{ flex: 1 }}>
          <Text variant="bodyStrong" numberOfLines={1}>
            {isViewer ? 'You' : name}
          </Text>
          <Text variant="caption" color={colors.textMuted}>
            From {prettyDate(open.away_start)}
          </Text>
        </View>
        <Chip label="Not sure" />
      </Row>
    ),
    open: { label: 'Open it', onPress: onOpen },
  });
}
