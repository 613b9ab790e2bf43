/*
 * Shows queued expenses under the group they belong to, each group with its own members and
 * currency.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import type { QueueItem } from '@/core/expenses/queue-items';
import { UnsentRows } from '@/core/expenses/unsent-rows';
import { peopleOf } from '@/core/groups/people';
import { useGroup } from '@/core/groups/use-group';
import { useSession } from '@/core/session/session-provider';
import { colors, PAGE_PAD } from '@/ui';

type UnsentActivityProps = {
  pending: readonly QueueItem[];
  /** Other activity stands below. */
  followed: boolean;
};

/** What the user has logged without a network, for the house and for trips. */
export function UnsentActivity({ pending, followed }: UnsentActivityProps) {
  // The set keeps each group once, in the order in which it first appears in the queue.
  const groupIds = [...new Set(pending.map(({ groupId }) => groupId))];
  // Every group but the last is followed by another one; the last takes the caller's answer.
  return (
    <View style={{ backgroundColor: colors.bg, paddingHorizontal: PAGE_PAD }}>
      {groupIds.map((id, index) => (
        <UnsentOfGroup
          key={id}
          groupId={id}
          pending={pending.filter(({ groupId }) => groupId === id)}
          followed={followed || index < groupIds.length - 1}
        />
      ))}
    </View>
  );
}

/**
 * A component per group, because useGroup is a hook and can't be called in a loop of changing
 * length.
 */
function UnsentOfGroup({ groupId, ...rows }: UnsentActivityProps & { groupId: string }) {
  const me = useSession().session?.user.id;
  const { group, members } = useGroup(groupId);
  // Until the group is known the currency is 'AUD' and the type undefined.
  const context = useMemo(
    () => ({ ...peopleOf(members), me, currency: group?.currency || 'AUD', groupType: group?.type }),
    [members, me, group],
  );
  return <UnsentRows {...rows} context={context} />;
}
