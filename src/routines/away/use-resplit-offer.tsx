import { type ReactNode, useState } from 'react';
import { memberOf } from '@/core/groups/find-member';
import { isRefusal } from '@/core/problems';
import type { GroupMemberRecord } from '@/core/records';
import type { AbsenceChange, ResplitPlan } from '@/money/resplit-by-days';
import { applyResplits, findResplits } from './resplit-data';
import { ResplitSheet } from './resplit-sheet';

type Offer = { plans: ResplitPlan[]; change: AbsenceChange; subjectId: string; then?: () => void };

type ResplitOfferOptions = {
  houseId: string | undefined;
  currency: string | undefined;
  viewerId: string | undefined;
  members: readonly GroupMemberRecord[];
  today: string;
  /** Runs after the sheet has closed. */
  onClosed?: () => void;
};

export type ResplitOffer = {
  /** Answers whether there is something to offer; `then` runs when its sheet closes. */
  offer: (change: AbsenceChange, subjectId: string, then?: () => void) => Promise<boolean>;
  sheet: ReactNode;
};

/** After a change of time away: offers to split the bills anew that it moves. */
export function useResplitOffer(options: ResplitOfferOptions): ResplitOffer {
  const { houseId, currency, viewerId, members, today, onClosed } = options;
  const [held, setHeld] = useState<Offer | null>(null);
  const [shown, setShown] = useState(false);

  async function offer(change: AbsenceChange, subjectId: string, then?: () => void): Promise<boolean> {
    if (!houseId) return false;
    const plans = await findResplits({ houseId, change, today });
    if (!plans.length) return false;
    setHeld({ plans, change, subjectId, then });
    setShown(true);
    return true;
  }

  async function update({ plans, change, subjectId }: Offer): Promise<void> {
    try {
      await applyResplits(
        plans.map(({ expenseId }) => expenseId),
        subjectId,
      );
    } catch (error) {
      // One bill that has gone meanwhile must not keep the others from being split.
      const left =
        houseId && isRefusal(error) ? await findResplits({ houseId, change, today }).catch(() => []) : [];
      if (left.length) setHeld((offered) => offered && { ...offered, plans: left });
      throw error;
    }
  }

  function close(): void {
    if (!shown) return;
    setShown(false);
    held?.then?.();
    onClosed?.();
  }

  const sheet = held && viewerId && currency && (
    <ResplitSheet
      visible={shown}
      plans={held.plans}
      viewerId={viewerId}
      subjectId={held.subjectId}
      nameOf={(id) => memberOf(members, id)?.short_name || 'Housemate'}
      currency={currency}
      onUpdate={() => update(held)}
      onClose={close}
    />
  );
  return { offer, sheet: sheet || null };
}
