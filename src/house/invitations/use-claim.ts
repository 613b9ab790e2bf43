import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { worded } from '@/core/error-words';
import { sendBeforeLeaving } from '@/core/expenses/offline-queue';
import { clearHouseless } from '@/core/flags/houseless';
import {
  type ClaimPreview,
  claimErrorMessage,
  claimPlaceholder,
  previewClaim,
} from '@/core/groups/placeholders';
import { savePendingInvite } from '@/core/invitations/parked-codes';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import type { GroupRecord } from '@/core/records';
import { presentHouse } from '@/core/session/account-data';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { openAlone } from '@/shell/navigation/leave';
import { leaveBalanceCtx } from '../leaving/leave-money';

type ClaimStage =
  | { kind: 'loading' }
  | { kind: 'ask' | 'claiming'; preview: ClaimPreview }
  | ({ kind: 'error' } & BannerProblem);

type ClaimedGroup = Pick<GroupRecord, 'id' | 'type'>;

/** Shows whose spot a code opens, and takes it over. Without a session the code waits until there is one. */
export function useClaim(code: string | null) {
  const { session, house, refreshHouse } = useSession();
  const userId = session?.user.id;
  const confirm = useConfirm();
  const [stage, setStage] = useState<ClaimStage>({ kind: 'loading' });
  const [tries, setTries] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each further try asks again
  useEffect(() => {
    if (!code) return;
    if (!userId) return void savePendingInvite(code);
    let current = true;
    const show = (next: ClaimStage) => current && setStage(next);
    setStage({ kind: 'loading' });
    previewClaim(code).then(
      (preview) => show({ kind: 'ask', preview }),
      (error) =>
        show({
          kind: 'error',
          ...bannerProblem(error, claimErrorMessage, () => setTries((count) => count + 1)),
        }),
    );
    return () => {
      current = false;
    };
  }, [code, userId, tries]);

  async function finish(group: ClaimedGroup, { placeholder_id }: ClaimPreview): Promise<void> {
    notifyHouse({ event: 'placeholder.claimed', id: placeholder_id });
    if (group.type !== 'trip') await clearHouseless();
    await refreshHouse();
    if (group.type === 'trip') router.replace(`/trip/${group.id}`);
    else openAlone('/');
  }

  async function claimHere(code: string, preview: ClaimPreview): Promise<void> {
    setStage({ kind: 'claiming', preview });
    try {
      const group = await claimPlaceholder(code);
      await finish(group ?? { id: preview.group_id, type: preview.group_type }, preview);
    } catch (error) {
      const retry = () => void claimHere(code, preview);
      setStage({ kind: 'error', ...bannerProblem(error, claimErrorMessage, retry) });
    }
  }

  async function moveAndClaim(
    code: string,
    preview: ClaimPreview,
    from: GroupRecord,
    userId: string,
  ): Promise<void> {
    const money = await leaveBalanceCtx(from.id, from.currency, userId);
    let claimed: ClaimedGroup | null = null;
    const run = async () => {
      await sendBeforeLeaving(userId, from.id);
      claimed = await worded(claimPlaceholder(code), claimErrorMessage);
    };
    const context = { groupName: from.name, detail: preview.group_name, ...money };
    if (!(await confirm('house.leaveToClaim', context, { run })) || !claimed) {
      setStage({ kind: 'ask', preview });
      // A try whose answer got lost may have moved them all the same.
      void refreshHouse();
      return;
    }
    await finish(claimed, preview).catch(() => openAlone('/'));
  }

  const preview = 'preview' in stage ? stage.preview : null;
  /** The house that claiming takes the user out of. */
  const leftFor = ({ group_type, group_id }: ClaimPreview, from: GroupRecord | null) =>
    group_type === 'house' && from?.id !== group_id ? from : null;
  return {
    stage,
    leaves: preview && leftFor(preview, house),
    async claim(): Promise<void> {
      if (!code || !preview || !userId || stage.kind !== 'ask') return;
      setStage({ kind: 'claiming', preview });
      const leaves = leftFor(preview, await presentHouse(userId, house));
      if (leaves) await moveAndClaim(code, preview, leaves, userId);
      else await claimHere(code, preview);
    },
  };
}
