import type { ReactNode } from 'react';
import { View } from 'react-native';
import { dateStr, prettyDate } from '@/money/dates';
import { isUnlinked } from '@/money/friend-ledger';
import { Button, colors, iconSize, Row, radius, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';
import type { OpenLedgerInvite } from '../ledger/direct-ledger-data';
import type { MaybeSamePerson } from '../ledger/ledger-people';
import type { PersonOnPage } from './person';

type Status = {
  icon: IconName;
  text: string;
  action?: 'answer' | 'same person' | 'invite';
  /** Of the invitation. */
  label?: string;
};

/** Where the friendship or the shared ledger stands; null when there is nothing to say. */
function statusOf(
  { row, profile, first, linked }: PersonOnPage,
  invite: OpenLedgerInvite | null | undefined,
  samePerson: MaybeSamePerson | null,
): Status | null {
  switch (profile?.relationship) {
    case 'incoming':
      return { icon: 'person-add-outline', text: `${first} sent you a friend request`, action: 'answer' };
    case 'requested':
      return { icon: 'time-outline', text: 'Friend request sent' };
    case 'blocked':
      return { icon: 'ban-outline', text: `You blocked ${first}` };
  }
  if (samePerson) {
    const { named, shared, account } = samePerson;
    const isHere = row?.id === named.id;
    const which = isHere ? 'this' : named.name === shared.name ? 'the other' : 'the';
    const called = `“${named.name}”${named.note ? ` (${named.note})` : ''}`;
    const text = `Is ${account} also ${which} ${called} in your ledger? What you noted ${isHere ? 'here' : 'there'} will show to both of you.`;
    return { icon: 'people-outline', text, action: 'same person' };
  }
  if (!row || linked || invite === undefined) return null;
  if (invite) return { icon: 'time-outline', text: 'Invited' };
  if (isUnlinked(row) && row.unlinked_at) {
    const text = `Private since ${prettyDate(dateStr(new Date(row.unlinked_at)))}`;
    const again = !profile && ({ action: 'invite', label: 'Share again' } as const);
    return { icon: 'lock-closed-outline', text, ...again };
  }
  return {
    icon: 'person-add-outline',
    // Whoever was asked may have an account, and have declined.
    text: row.person ? `Not shared with ${first}` : `${first} isn’t on Hovi`,
    action: 'invite',
    label: `Invite ${first}`,
  };
}

type StatusBannerInput = {
  person: PersonOnPage;
  /** Undefined while it is not known. */
  invite: OpenLedgerInvite | null | undefined;
  /** What only the viewer can say. */
  samePerson: MaybeSamePerson | null;
  busy: boolean;
  answerRequest: (accept: boolean) => void;
  answerSamePerson: (yes: boolean) => void;
  inviteToShare: () => void;
};

/** Says where things stand, with what moves them on; null when there is nothing to say. */
export function statusBanner({
  person,
  invite,
  samePerson,
  busy,
  answerRequest,
  answerSamePerson,
  inviteToShare,
}: StatusBannerInput): ReactNode {
  const status = statusOf(person, invite, samePerson);
  if (!status) return null;
  const { icon, text, action, label = '' } = status;
  return (
    <BannerCard
      icon={icon}
      text={text}
      button={
        action === 'invite' && (
          <Button title={label} variant="ghost" small disabled={busy} onPress={inviteToShare} />
        )
      }
    >
      {action === 'answer' && <Answers yes="Accept" no="Decline" busy={busy} onAnswer={answerRequest} />}
      {action === 'same person' && <Answers yes="Yes" no="No" busy={busy} onAnswer={answerSamePerson} />}
    </BannerCard>
  );
}

type BannerCardProps = { icon: IconName; text: string; button?: ReactNode; children?: ReactNode };

const BannerCard = ({ icon, text, button, children }: BannerCardProps) => (
  <View
    style={{
      gap: space[3],
      padding: space[3],
      borderWidth: 1,
      borderColor: colors.border,
      borderRadius: radius.md,
      backgroundColor: colors.card,
    }}
  >
    <Row style={{ flexWrap: 'wrap', gap: space[2] }}>
      <Row style={{ flexShrink: 1, flexGrow: 1, gap: space[2] }}>
        <Icon name={icon} size={iconSize.sm} color={colors.textMuted} />
        <Text variant="caption" color={colors.textMuted} style={{ flexShrink: 1 }}>
          {text}
        </Text>
      </Row>
      {button}
    </Row>
    {children}
  </View>
);

type AnswersProps = { yes: string; no: string; busy: boolean; onAnswer: (yes: boolean) => void };

const Answers = ({ yes, no, busy, onAnswer }: AnswersProps) => (
  <Row style={{ gap: space[3] }}>
    <Button title={yes} small loading={busy} onPress={() => onAnswer(true)} style={half} />
    <Button
      title={no}
      variant="secondary"
      small
      disabled={busy}
      onPress={() => onAnswer(false)}
      style={half}
    />
  </Row>
);

const half = { flex: 1 };
