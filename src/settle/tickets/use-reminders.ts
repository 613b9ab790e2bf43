/*
 * Sends a reminder for a payment and tracks by transfer id which are under way and which are done.
 * Both sets live in component state and start empty, so a reminder sent before is learnt only when
 * the backend refuses another.
 */
import { useState } from 'react';
import { nudgeTransfer } from '@/core/payments/transfer-data';
import { codeOf, failureWords } from '@/core/problems';
import type { TransferTicket } from '@/money/transfer-tickets';
import { hapticNudge } from '@/platform/haptics';
import { showToast } from '@/ui/toasts';
import { refusalOf } from './refusal';

const REMINDED_TODAY = 'WV011';

/** Reminds payers, and knows whom the user has reminded today. */
export function useReminders(name: (userId: string) => string) {
  const nudged = useIdSet();
  const nudging = useIdSet();

  async function nudge(ticket: TransferTicket): Promise<void> {
    const { id } = ticket.transfer;
    nudging.add(id);
    try {
      await nudgeTransfer(ticket.transfer);
      hapticNudge();
      nudged.add(id);
      showToast(`Reminder sent to ${name(ticket.other)}`);
    } catch (error) {
      const refusal = refusalOf(error);
      // Counts as done although the call failed, so the button stops offering it.
      if (codeOf(error) === REMINDED_TODAY) nudged.add(id);
      if (refusal) showToast(refusal);
      else {
        const retry = { label: 'Retry', onPress: () => void nudge(ticket) };
        showToast(failureWords(error, 'Couldn’t send the reminder.'), retry);
      }
    }
    // Reached after success and failure alike, since the catch above handles both kinds of error.
    nudging.remove(id);
  }

  return { nudge, nudged: nudged.ids, nudging: nudging.ids };
}

function useIdSet() {
  const [ids, setIds] = useState<ReadonlySet<string>>(new Set());
  return {
    ids,
    // Builds a new set from the latest one: React needs a new identity to render, and overlapping
    // reminders must not overwrite each other.
    add: (id: string) => setIds((all) => new Set(all).add(id)),
    remove: (id: string) => setIds((all) => new Set([...all].filter((other) => other !== id))),
  };
}
