import { View } from 'react-native';
import { andList } from '@/core/expenses/change-rules';
import { type DuplicateMatch, duplicateReasonLabel } from '@/core/expenses/duplicates';
import { prettyDate } from '@/money/dates';
import { formatMoney } from '@/money/money';
import { type NameOf, personInSentence } from '@/money/person-labels';
import { colors, iconSize, radius, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';
import type { EditRights } from './edit-rights';

type EditNotesProps = { rights: EditRights; meId: string; firstName: NameOf };

/** Why a saved expense can't be changed, or whom a change needs. */
export function EditNotes({ rights, meId, firstName }: EditNotesProps) {
  const { settled, access, approvers, approverNames } = rights;
  if (settled) {
    return (
      <EditNote
        icon="lock-closed-outline"
        text="Settled — this expense is part of a settlement and can’t be edited or deleted."
      />
    );
  }
  if (access === 'none') {
    const names = andList(approvers.map((id) => personInSentence(id, meId, firstName)));
    return (
      <EditNote
        icon="lock-closed-outline"
        text={`Only ${names} can change this expense. You can still set its category.`}
      />
    );
  }
  if (access === 'request') {
    return (
      <EditNote
        icon="people-outline"
        text={`${approverNames} decides changes to this expense — yours are sent to be approved.`}
      />
    );
  }
  return null;
}

export function DuplicateNote({ duplicate, currency }: { duplicate: DuplicateMatch; currency: string }) {
  const { description, amount, expense_date } = duplicate.expense;
  const facts = `“${description}”, ${formatMoney(amount, currency)} on ${prettyDate(expense_date)}`;
  return (
    <EditNote
      icon="alert-circle-outline"
      text={`Already logged? ${facts}, has ${duplicateReasonLabel(duplicate.reason)}.`}
    />
  );
}

export function EndedNote() {
  return <EditNote icon="lock-closed-outline" text="This trip has ended. The organiser can reopen it." />;
}

function EditNote({ icon, text }: { icon: IconName; text: string }) {
  return (
    <View
      aria-live="polite"
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[3],
        padding: space[4],
        borderRadius: radius.md,
        backgroundColor: colors.sunk,
      }}
    >
      <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
      <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
        {text}
      </Text>
    </View>
  );
}
