import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import type { ClaimPreview } from '@/core/groups/placeholders';
import { normaliseInviteCode } from '@/core/invitations/join-codes';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import {
  GroupBadge,
  InvitationLoading,
  InvitationPage,
  InvitationProblem,
  InvitationTitle,
  MovingOut,
  NotNow,
} from '@/inviting';
import { Button, Card, colors, Row, space, Text } from '@/ui';
import { useClaim } from './use-claim';

const DEAD = 'That code did not work';

/** Where a spot's code leads: whose it is, and taking it over with all that was logged against it. */
export function ClaimSpot() {
  const params = useLocalSearchParams<{ code?: string }>();
  const code = normaliseInviteCode(params.code);
  const { session } = useSession();
  const { stage, leaves, claim } = useClaim(code);

  if (!session) {
    return (
      <InvitationPage>
        <InvitationTitle text="A spot is waiting for you" />
      </InvitationPage>
    );
  }
  if (!code) {
    return <InvitationProblem title={DEAD} message="That link does not look right. Ask for a new one." />;
  }
  switch (stage.kind) {
    case 'error':
      return (
        <InvitationProblem
          title={stage.retry ? 'Couldn’t reach Hovi' : DEAD}
          message={stage.message}
          onRetry={stage.retry}
        />
      );
    case 'loading':
      return <InvitationLoading text="Finding the spot…" />;
    default:
      return (
        <Question
          preview={stage.preview}
          leaves={leaves}
          claiming={stage.kind === 'claiming'}
          onClaim={() => void claim()}
        />
      );
  }
}

type QuestionProps = {
  preview: ClaimPreview;
  leaves: GroupRecord | null;
  claiming: boolean;
  onClaim: () => void;
};

function Question({ preview, leaves, claiming, onClaim }: QuestionProps) {
  const { placeholder_name: name, group_name, group_type } = preview;
  return (
    <InvitationPage>
      <InvitationTitle text={`Claim ${name}’s spot in ${group_name}?`} />
      <Card style={{ marginBottom: 0 }}>
        <Row style={{ gap: space[3], alignItems: 'flex-start' }}>
          <GroupBadge type={group_type} />
          <View style={{ flex: 1, gap: space[1] }}>
            <Text variant="title3">{group_name}</Text>
            <Text variant="caption" color={colors.textMuted}>
              {`${group_type === 'trip' ? 'Trip' : 'House'} · a spot held for ${name}`}
            </Text>
            <Text variant="caption" color={colors.textMuted}>
              {`Everything logged against ${name} — what they paid and what they owe — becomes yours.`}
            </Text>
          </View>
        </Row>
      </Card>
      {leaves && <MovingOut from={leaves.name} step="Claiming this spot" />}
      <View style={{ gap: space[2] }}>
        <Button
          title={leaves ? `Leave ${leaves.name} and claim` : 'Claim spot'}
          loading={claiming}
          onPress={onClaim}
        />
        <NotNow disabled={claiming} />
      </View>
    </InvitationPage>
  );
}
