import { View } from 'react-native';
import { memberPhoto } from '@/core/groups/member-faces';
import type { GroupMemberRecord } from '@/core/records';
import { FORMER_HOUSEMATE } from '@/money/person-labels';
import { plural } from '@/money/text';
import { Avatar, Button, Chip, colors, iconSize, Row, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import type { AbsenceRecord } from './absence-data';
import { awayCaption, daysAway } from './away-words';

type AwayRowProps = {
  absence: AbsenceRecord;
  /** Missing when they have left the house. */
  member: GroupMemberRecord | undefined;
  isViewer: boolean;
  /** Wholly in closed settle-ups. */
  settled: boolean;
  canEdit: boolean;
  today: string;
  first: boolean;
  /**
   * Shows the button as loading while the return is being saved.
   */
  ending: boolean;
  onOpen: (absence: AbsenceRecord) => void;
  onBack: (absence: AbsenceRecord) => void;
};

/** One absence in the house's history. */
export function AwayRow({ absence, member, today, settled, canEdit, ...row }: AwayRowProps) {
  const isOpen = absence.away_end === null;
  // Nobody can be back before they have left: on 4 March, an open absence from 5 March still shows
  // the "Not sure" chip, and one from 4 March the button.
  const canComeBack = isOpen && canEdit && absence.away_start <= today;
  const days = daysAway(absence, today);
  const what = `${isOpen ? 'ongoing' : `${days} day`} absence for ${member?.full_name || 'housemate'}`;
  // Read out in place of the row's texts, such as "Edit ongoing absence for Ben" or "3 day absence
  // for Ben, settled".
  const label = `${canEdit ? 'Edit ' : ''}${what}${settled ? ', settled' : ''}`;

  const content = (
    <>
      <Avatar id={absence.user_id} name={member?.full_name || '?'} imageUrl={memberPhoto(member)} size={36} />
      <View style={{ flex: 1 }}>
        <Text variant="bodyStrong" numberOfLines={1}>
          {row.isViewer ? 'You' : member ? member.short_name || 'Housemate' : FORMER_HOUSEMATE}
        </Text>
        <Text variant="caption" color={colors.textMuted}>
          {awayCaption(absence, today)}
        </Text>
      </View>
      {!canComeBack && (
        <>
          <Chip label={isOpen ? 'Not sure' : plural(days, 'day')} />
          <Icon
            name={canEdit ? 'chevron-forward' : 'lock-closed-outline'}
            size={iconSize.sm}
            color={colors.textFaint}
          />
        </>
      )}
    </>
  );
  return (
    <Row
      style={{
        gap: space[3],
        paddingRight: canComeBack ? space[4] : 0,
        borderTopWidth: row.first ? 0 : 1,
        borderColor: colors.border,
      }}
    >
      {canEdit ? (
        <Press
          label={label}
          onPress={() => row.onOpen(absence)}
          style={[look, canComeBack && { paddingRight: 0 }]}
          pressedStyle={{ opacity: 0.82 }}
        >
          {content}
        </Press>
      ) : (
        <View accessible role="img" aria-label={label} style={look}>
          {content}
        </View>
      )}
      {canComeBack && (
        <Button
          small
          variant="secondary"
          title="I’m back"
          loading={row.ending}
          onPress={() => row.onBack(absence)}
          style={{ paddingHorizontal: space[3] }}
        />
      )}
    </Row>
  );
}

/**
 * Shared by the pressable and the plain row, so both line up. `as const` keeps `'row'` and
 * `'center'` as literals, which the style types ask for.
 */
const look = {
  flex: 1,
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[3],
  paddingVertical: space[3],
  paddingHorizontal: space[4],
} as const;
