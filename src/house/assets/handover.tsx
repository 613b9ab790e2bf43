/*
 * Shows what the house and a chosen housemate owe each other, and shares it as text. HandoverPage
 * loads the open money and the shared assets together, reportOf turns them into a HandoverReport
 * for whoever is selected, and ReportCard and the share button both use that one report, so the
 * message carries the same figures as the screen. Nothing is written to the backend here: the page
 * informs, and settling up happens elsewhere.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { housemateName } from '@/core/groups/people';
import { useWhoIsHereNow } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers } from '@/core/session/session-provider';
import { shareText } from '@/platform/share';
import { HousePage } from '@/shell/fallback/house-page';
import {
  BOTTOM_INSET,
  Button,
  Card,
  colors,
  Label,
  Money,
  PAGE_PAD,
  PersonChip,
  Row,
  space,
  Text,
} from '@/ui';
import { SkeletonText } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { showToast } from '@/ui/toasts';
import { fetchOpenMoney, type MemberMoney } from '../members/removal';
import { fetchSharedAssets, type SharedAssetRecord } from './asset-data';
import { type HandoverReport, handoverReport, handoverText } from './handover-report';

/** What the house and a housemate who moves out owe each other. */
export function Handover() {
  useWhoIsHereNow();
  return <HousePage title="Handover">{(house) => <HandoverPage house={house} />}</HousePage>;
}

function HandoverPage({ house }: { house: GroupRecord }) {
  const { id, name: houseName, currency } = house;
  const active = useActiveMembers();
  // Just the id is kept; the member is looked up again on each render, so the name and the report
  // follow the current list of members.
  const [leaverId, setLeaverId] = useState<string | null>(null);
  // Promise.all rejects as soon as either request does, so data holds both results or is missing
  // altogether. The figures cover the whole house, so picking another person needs no new request.
  const { data, error, refresh } = useFocusData(async () => {
    const [moneyOf, assets] = await Promise.all([fetchOpenMoney(id), fetchSharedAssets(id)]);
    return { moneyOf, assets };
  }, [id]);

  // Undefined or null until someone is picked, and then neither placeholders nor a report are
  // shown.
  const leaver = memberOf(active, leaverId);
  // The || also replaces an empty short name, not just a missing one.
  const name = leaver?.short_name || 'Someone';
  // Figures from half of the data would be wrong ones.
  const report = leaver && data ? reportOf(leaver.user_id, data) : null;

  // The toast appears just when the text ended up on the clipboard, as the user then has to paste
  // it somewhere. The button ignores a rejected share.
  async function share(shown: HandoverReport): Promise<void> {
    const text = handoverText(shown, { houseName, name, currency });
    if ((await shareText(text)) === 'copied') showToast('Report copied. Paste it into a message.');
  }

  return (
    <ScrollView contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}>
      <Label heading text="Who's leaving?" />
      <Row style={{ flexWrap: 'wrap', gap: space[3], marginBottom: space[5] }}>
        {active.map((member) => (
          <PersonChip
            key={member.user_id}
            name={housemateName(member)}
            shortName={member.short_name || 'Housemate'}
            imageUrl={memberPhoto(member)}
            placeholder={isPlaceholder(member.profile)}
            selected={member.user_id === leaverId}
            onPress={() => setLeaverId(member.user_id)}
          />
        ))}
      </Row>
      {!data && error && (
        <RetryBanner
          message="Couldn’t load the house’s figures."
          onRetry={refresh}
          style={{ marginBottom: space[4] }}
        />
      )}
      {leaver && !data && !error && (
        <Card>
          <SkeletonText lines={4} />
        </Card>
      )}
      {report && <ReportCard report={report} name={name} currency={currency} />}
      <Button
        title="Share handover report"
        icon="share-outline"
        disabled={!report}
        onPress={() => report && void share(report).catch(() => {})}
        style={{ marginTop: space[2] }}
      />
      <Text variant="caption" color={colors.textFaint} style={{ textAlign: 'center', marginTop: space[4] }}>
        Settle any transfers first. An admin can then remove each housemate once their balance is zero, from
        the Housemates screen.
      </Text>
    </ScrollView>
  );
}

/**
 * moneyOf is a lookup by user id whose amounts are in cents.
 */
type HouseFigures = { moneyOf: (userId: string) => MemberMoney; assets: SharedAssetRecord[] };

/**
 * Payments still pending count towards the balance: 9000 cents open and -2000 pending go in as
 * 7000, shown as 70.00. A positive sum is owed to the housemate.
 */
function reportOf(userId: string, { moneyOf, assets }: HouseFigures): HandoverReport {
  const { balance, pending } = moneyOf(userId);
  return handoverReport(userId, balance + pending, assets);
}

type ReportCardProps = { report: HandoverReport; name: string; currency: string };

/**
 * The sign is told by the label and the colour, and the amounts themselves are shown without it: a
 * balance of -30 reads "They owe the house" with 30. Zero falls on the side of the house owing, in
 * a muted colour.
 */
function ReportCard({ report: { balance, buyOuts, total }, name, currency }: ReportCardProps) {
  return (
    <Card>
      <Text variant="micro" color={colors.textMuted}>
        Open balance
      </Text>
      <Line label={balance >= 0 ? 'House owes them' : 'They owe the house'}>
        <Money dollars={Math.abs(balance)} currency={currency} color={signColor(balance)} />
      </Line>
      <Text variant="micro" color={colors.textMuted} style={{ marginTop: space[4] }}>
        Asset buy-outs
      </Text>
      {buyOuts.length === 0 && (
        <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[2] }}>
          No shared asset contributions.
        </Text>
      )}
      {buyOuts.map((buyOut) => (
        <Line key={buyOut.id} label={buyOut.name}>
          <Money dollars={buyOut.payout} currency={currency} />
        </Line>
      ))}
      <View
        style={{
          height: StyleSheet.hairlineWidth,
          backgroundColor: colors.borderStrong,
          marginTop: space[4],
          marginBottom: space[2],
        }}
      />
      <Line label={total >= 0 ? `House pays ${name}` : `${name} pays the house`} strong>
        <Money dollars={Math.abs(total)} currency={currency} variant="title2" color={signColor(total)} />
      </Line>
    </Card>
  );
}

/**
 * strong is for the closing total, which should stand out from the lines above it.
 */
type LineProps = { label: string; strong?: boolean; children: ReactNode };

/**
 * The label may shrink and wrap, so that a long asset name leaves room for the amount beside it.
 */
const Line = ({ label, strong = false, children }: LineProps) => (
  <Row style={{ justifyContent: 'space-between', gap: space[3], marginTop: space[2] }}>
    <Text variant={strong ? 'bodyStrong' : 'body'} style={{ flexShrink: 1 }}>
      {label}
    </Text>
    {children}
  </Row>
);

/**
 * Amounts are fractions of a currency unit, so anything under half a cent counts as zero: 0.004 is
 * muted, 0.01 positive and -0.01 negative.
 */
function signColor(amount: number): string {
  if (Math.abs(amount) < 0.005) return colors.textMuted;
  return amount > 0 ? colors.positive : colors.negative;
}
