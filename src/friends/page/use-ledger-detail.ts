import { useState } from 'react';
import { failureWords } from '@/core/problems';
import { ledgerItem } from '@/money/activity-item';
import { rowTitle } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import { resolveConfirm } from '@/ui/confirm';
import { deleteEntry } from '../ledger/ledger-entries';

/** A line about to be deleted. */
export type EntryRemoval = { busy: boolean; failure: string | null };

/** The line that its sheet shows, and its deletion. */
export function useLedgerDetail(friend: string, reload: () => Promise<void>) {
  const [detail, setDetail] = useState<DirectLedgerRow | null>(null);
  /** Null until the user wants the line deleted. */
  const [removing, setRemoving] = useState<EntryRemoval | null>(null);

  function closeDetail(): void {
    setDetail(null);
    setRemoving(null);
  }

  async function removeDetail(): Promise<void> {
    if (!detail || removing?.busy) return;
    setRemoving({ busy: true, failure: null });
    try {
      await deleteEntry(detail);
      closeDetail();
      void reload();
    } catch (error) {
      setRemoving({ busy: false, failure: failureWords(error, 'That didn’t work. Try again.') });
    }
  }

  return {
    detail,
    setDetail,
    closeDetail,
    removing,
    setRemoving,
    removeDetail: () => void removeDetail(),
    /** Asks before the line is deleted. */
    detailConfirm:
      detail &&
      resolveConfirm(detail.source === 'carry' ? 'iou.writeOff' : 'iou.delete', {
        name: friend,
        card: {
          kind: 'item',
          item: ledgerItem(detail, { friend, title: rowTitle(detail, friend) }),
        },
      }),
  };
}

export type LedgerDetailState = ReturnType<typeof useLedgerDetail>;
