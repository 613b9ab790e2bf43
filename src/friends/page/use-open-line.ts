import { useState } from 'react';
import { ledgerItem } from '@/money/activity-item';
import { entryErrorMessage } from '@/money/friend-ledger';
import { firstNameOf, rowTitle } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import { resolveConfirm } from '@/ui/interaction/confirm';
import { deleteEntry } from '../ledger/ledger-entries';

/** Null until the user wants the line deleted. */
type Removal = { busy: boolean; failure: string | null } | null;

/** The line that its sheet shows, and its deletion. */
export function useOpenLine(name: string, reload: () => Promise<void>) {
  const [line, setLine] = useState<DirectLedgerRow | null>(null);
  const [removal, setRemoval] = useState<Removal>(null);

  function close(): void {
    setLine(null);
    setRemoval(null);
  }

  async function remove(): Promise<void> {
    if (!line || removal?.busy) return;
    setRemoval({ busy: true, failure: null });
    try {
      await deleteEntry(line);
      close();
      void reload();
    } catch (error) {
      setRemoval({ busy: false, failure: entryErrorMessage(error as Error) });
    }
  }

  return {
    line,
    open: setLine,
    close,
    removal,
    askToRemove: () => setRemoval({ busy: false, failure: null }),
    keep: () => setRemoval(null),
    remove: () => void remove(),
    question:
      line &&
      resolveConfirm(line.source === 'carry' ? 'iou.writeOff' : 'iou.delete', {
        name: firstNameOf(name),
        card: {
          kind: 'item',
          item: ledgerItem(line, { friendName: name, title: rowTitle(line, name) }),
        },
      }),
  };
}

export type OpenLine = ReturnType<typeof useOpenLine>;
