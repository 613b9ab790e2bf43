import { useState } from 'react';
import { markPaid, markReceived } from '@/core/payments/transfer-data';
import { failureWords } from '@/core/problems';
import type { TransferTicket } from '@/money/transfer-tickets';
import { showToast } from '@/ui/toasts';
import { refusalOf } from './refusal';
import { useReminders } from './use-reminders';
import { useSlipSheet } from './use-slip-sheet';

/** What tapped tickets show while their writes run, by transfer; for `withStatusMarks`. */
export type TransferMarks = Readonly<Record<string, 'paid' | 'received'>>;

export type TicketActions = {
  onPaid: (ticket: TransferTicket) => void;
  onGotIt: (ticket: TransferTicket) => void;
  /** Reminds the payer. */
  onNudge: (ticket: TransferTicket) => void;
  /** Opens the sheet with the rarer steps. */
  onMore: (ticket: TransferTicket) => void;
  /** The transfers whose payers have been reminded today. */
  nudged: ReadonlySet<string>;
  /** Those whose reminder is on its way. */
  nudging: ReadonlySet<string>;
  /** Nothing can be done yet. */
  held: boolean;
};

type Inputs = {
  /** For the words about a reminder. */
  name: (userId: string) => string;
  /** Loads the screen's settle-ups anew; never fails. */
  refresh: () => Promise<void>;
  /** The screen does not know yet how things stand now. */
  held?: boolean;
  /** Hears of the settle-up in which something is marked. */
  onMark?: (settlementId: string) => void;
};

/** The one way in which screens change what has become of a settle-up's payments. */
export function useTicketMarks({ name, refresh, held = false, onMark }: Inputs) {
  const [marks, setMarks] = useState<TransferMarks>({});
  const { nudge, nudged, nudging } = useReminders(name);
  const { openSheet, sheet } = useSlipSheet(refresh);

  /** Shows at once; the mark stays until the screen has loaded what the write has made of it. */
  async function write(ticket: TransferTicket, mark: 'paid' | 'received'): Promise<void> {
    const { transfer } = ticket;
    setMarks((all) => ({ ...all, [transfer.id]: mark }));
    onMark?.(transfer.settlement_id);
    try {
      await (mark === 'paid' ? markPaid : markReceived)(transfer);
      await refresh();
    } catch (error) {
      const refusal = refusalOf(error);
      if (refusal) {
        showToast(refusal);
        // The payment has moved on: the old card goes.
        await refresh();
      } else {
        const retry = { label: 'Retry', onPress: () => void write(ticket, mark) };
        showToast(failureWords(error, `Couldn’t mark that as ${mark}.`), retry);
        // It may have gone through all the same.
        void refresh();
      }
    }
    setMarks(({ [transfer.id]: _, ...others }) => others);
  }

  const actions: TicketActions = {
    onPaid: (ticket) => void write(ticket, 'paid'),
    onGotIt: (ticket) => void write(ticket, 'received'),
    onNudge: (ticket) => void nudge(ticket),
    onMore: openSheet,
    nudged,
    nudging,
    held,
  };

  return { marks, actions, sheet };
}
