/*
 * Changes what has become of a transfer, from the buttons on its ticket or from its sheet, and
 * tells how it went. A quick tap goes through `write`, which lays a mark over the ticket until the
 * screen has reloaded; a reminder goes through `nudge`, which reloads nothing. The sheet's steps
 * that write share `sheetWrite`, which closes the sheet, queues a toast and then reloads. Errors
 * pass through `refusalOf`: it gives the sentence for a known refusal, or null, and then the
 * caller falls back on its own words. The screen has to draw the returned `sheet`, or `onMore` has
 * nothing to show.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { rilvaWall } from '@/core/diagnostics/trail';
import { formatMoney, toDollars } from '@/money/money';
import { partSplit } from '@/money/part-payments';
import { transferRefusal } from '@/money/transfer-refusal';
import type { TransferTicket } from '@/money/transfer-tickets';
import { copyText } from '@/platform/clipboard';
import { hapticNudge } from '@/platform/haptics';
import { showToast, type ToastRecord } from '@/ui/interaction/toasts';
import { afterSheets } from '@/ui/sheet-tracker';
import type { SettlePeople } from '../people';
import {
  fetchIouBlockers,
  type IouBlockers,
  markNotPaid,
  markNotReceived,
  markPaid,
  markReceived,
  moveToIou,
  nudgeTransfer,
  refuseIou,
  undoIou,
  undoPaid,
} from '../settlements/transfer-data';
import { type SheetStep, SlipSheet, type SlipSheetKind, type SlipSheetProps } from './slip-sheet';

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
};

type Inputs = {
  /** For the words about a reminder. */
  name: (userId: string) => string;
  /** Loads the screen's settle-ups anew; never fails. */
  refresh: () => Promise<void>;
};

/**
 * Handed over when the sheet is drawn, not to the hook: the trip screen derives its title from a
 * settle-up that already carries the hook's `marks`.
 */
type SheetInputs = {
  who: SettlePeople;
  /** The days of the period on show. */
  period: string;
  /**
   * With null, `copyPayId` does nothing and the sheet stays open.
   */
  payIdOf: (userId: string) => string | null;
};

/**
 * `ticket` stays as it was when the sheet opened, whatever is reloaded meanwhile; `onKind` swaps
 * `kind` alone.
 */
type OpenSheet = { kind: SlipSheetKind; ticket: TransferTicket };

/** The one way in which screens change what has become of a settle-up's payments. */
export function useTicketMarks({ name, refresh }: Inputs) {
  const [marks, setMarks] = useState<TransferMarks>({});
  const [open, setOpen] = useState<OpenSheet | null>(null);
  const [busy, setBusy] = useState<SheetStep | null>(null);
  // Null reads as 'loading' in the sheet. Once there is a map, a transfer without an entry in it
  // reads as 'possible'.
  const [blockers, setBlockers] = useState<IouBlockers | null>(null);
  const nudged = useIdSet();
  const nudging = useIdSet();

  /** Shows at once; the mark stays until the screen has loaded what the write has made of it. */
  async function write(ticket: TransferTicket, mark: 'paid' | 'received'): Promise<void> {
    const { transfer } = ticket;
    // Built on the latest state, so the marks of other tickets whose writes still run are kept.
    setMarks((all) => ({ ...all, [transfer.id]: mark }));
    try {
      await (mark === 'paid' ? markPaid : markReceived)(transfer);
      // Awaited before the mark goes, or the ticket would fall back to its old state until the new
      // data is there.
      await refresh();
    } catch (error) {
      const refusal = refusalOf(error);
      if (refusal) showToast(refusal);
      else {
        const retry = { label: 'Retry', onPress: () => void write(ticket, mark) };
        showToast(`Couldn’t mark that as ${mark}.`, retry);
      }
    }
    // Reached after success and failure alike, and takes away this transfer's mark only.
    setMarks(({ [transfer.id]: _, ...others }) => others);
  }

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
      // The backend's "already reminded" counts like a reminder just sent: the ticket joins
      // `nudged`, though a toast still tells of the refusal.
      if (codeOf(error) === REMINDED_TODAY) nudged.add(id);
      if (refusal) showToast(refusal);
      else {
        showToast('Couldn’t send the reminder.', { label: 'Retry', onPress: () => void nudge(ticket) });
      }
    }
    nudging.remove(id);
  }

  function openSheet(ticket: TransferTicket): void {
    const kind = sheetKindOf(ticket);
    setOpen({ kind, ticket });
    if (kind !== 'payer' || ticket.state !== 'pending') return;
    // Drops the answer for the ticket opened before, so the sheet reads 'loading' until the new
    // one comes. If the fetch fails, the empty map makes it 'possible'.
    setBlockers(null);
    // Without an answer the choice stays open: the backend refuses what isn't possible.
    fetchIouBlockers(ticket.transfer.settlement_id).then(setBlockers, () => setBlockers(new Map()));
  }

  // Runs one step of the sheet. The sheet closes on failure too, and nothing is reloaded then.
  // Without `undo` the success toast has no button; of the steps below only `payLater` passes one.
  async function sheetWrite(
    step: SheetStep,
    call: () => Promise<unknown>,
    success: string,
    undo?: () => Promise<unknown>,
  ): Promise<void> {
    const close = () => {
      setBusy(null);
      setOpen(null);
    };
    setBusy(step);
    try {
      await call();
    } catch (error) {
      const text = refusalOf(error) ?? 'That didn’t go through. Check your connection and try again.';
      close();
      return toastAfterSheets(text);
    }
    close();
    toastAfterSheets(success, undo && { label: 'Undo', onPress: () => void runUndo(undo) });
    // Outside the `try`, because the write has gone through by now: nothing that happens here may
    // be told as a failed step.
    await refresh();
  }

  async function runUndo(undo: () => Promise<unknown>): Promise<void> {
    try {
      await undo();
      await refresh();
    } catch (error) {
      showToast(refusalOf(error) ?? 'Couldn’t undo that.');
    }
  }

  function handlersFor({ who, payIdOf }: SheetInputs): SlipSheetProps['handlers'] {
    const told = ({ other }: TransferTicket) => `${who.name(other)} is told.`;
    const money = (cents: number) => formatMoney(toDollars(cents), who.currency);
    const close = () => setOpen(null);
    return {
      copyPayId: async ({ other }) => {
        const payId = payIdOf(other);
        if (!payId) return;
        close();
        await copyText(payId);
        toastAfterSheets(`${who.name(other)}’s PayID copied`);
      },
      payLater: (ticket) =>
        sheetWrite(
          'later',
          () => moveToIou(ticket.transfer),
          `Moved to an IOU. ${told(ticket)}`,
          () => undoIou(ticket.transfer),
        ),
      payPart: (ticket, cents) => {
        // `nowCents` goes to the backend, while `iouCents` serves only the words of the toast.
        // Both are cents, which `money` turns into dollars before formatting.
        const { nowCents, iouCents } = partSplit(cents, ticket.leftCents);
        return sheetWrite(
          'part',
          () => moveToIou(ticket.transfer, nowCents),
          `${money(nowCents)} paid, ${money(iouCents)} as an IOU. ${told(ticket)}`,
        );
      },
      undoPaid: ({ transfer }) => sheetWrite('undo', () => undoPaid(transfer), 'Back to not paid yet.'),
      undoIou: ({ transfer }) =>
        sheetWrite('undo', () => undoIou(transfer), 'IOU undone. It’s back to pay now.'),
      arrived: ({ transfer }) => sheetWrite('arrived', () => markReceived(transfer), 'Marked as arrived.'),
      notPaid: (ticket) =>
        sheetWrite('not-paid', () => markNotPaid(ticket.transfer), `Back to unpaid. ${told(ticket)}`),
      notReceived: ({ transfer }) =>
        sheetWrite('not-received', () => markNotReceived(transfer), 'Marked as not paid'),
      refuseIou: (ticket) =>
        sheetWrite('refuse', () => refuseIou(ticket.transfer), `Back to pay now. ${told(ticket)}`),
      checkPayId: () => {
        close();
        // Waits for the sheet to be gone before the next page is pushed.
        afterSheets(() => router.push('/payid'));
      },
    };
  }

  const actions: TicketActions = {
    onPaid: (ticket) => void write(ticket, 'paid'),
    onGotIt: (ticket) => void write(ticket, 'received'),
    onNudge: (ticket) => void nudge(ticket),
    onMore: openSheet,
    nudged: nudged.ids,
    nudging: nudging.ids,
  };

  // `sheet` is a function that returns an element, not a component, so it keeps no state of its
  // own and gets fresh handlers with each call. `onClose` is ignored while a step runs, and
  // `onKind` once the sheet is closed.
  return {
    marks,
    actions,
    /** To be drawn above the screen's content. */
    sheet: (inputs: SheetInputs) => (
      <SlipSheet
        open={open}
        onClose={() => !busy && setOpen(null)}
        onKind={(kind) => setOpen((current) => current && { ...current, kind })}
        who={inputs.who}
        period={inputs.period}
        payId={open && inputs.payIdOf(open.ticket.other)}
        iou={!open || !blockers ? 'loading' : blockers.get(open.ticket.transfer.id) ? 'blocked' : 'possible'}
        busy={busy}
        handlers={handlersFor(inputs)}
      />
    ),
  };
}

const REMINDED_TODAY = 'WV011';
const PART_OUT_OF_RANGE = 'WV010';

/**
 * Undefined for null and for errors that carry no code, so comparing it with a code is always
 * possible.
 */
const codeOf = (error: unknown) => (error as { code?: string } | null)?.code;

/** The sentence for a refusal, which is also noted as a dead end; the form for a part keeps within its range itself. */
function refusalOf(error: unknown): string | null {
  const text = transferRefusal(error as Error | null);
  // Two kinds of refusal are shown but not noted: a part outside its range, and a text that speaks
  // of "more than $0".
  if (text && codeOf(error) !== PART_OUT_OF_RANGE && !text.includes('more than $0')) rilvaWall(text);
  return text;
}

function toastAfterSheets(message: string, action?: ToastRecord['action']): void {
  afterSheets(() => showToast(message, action));
}

/**
 * Whoever pays gets 'payer' in every state. For the other side 'iou' and 'received' have sheets of
 * their own, and the rest, such as 'pending', falls to 'check'.
 */
export function sheetKindOf({ role, state }: Pick<TransferTicket, 'role' | 'state'>): SlipSheetKind {
  if (role === 'pay') return 'payer';
  return state === 'iou' || state === 'received' ? state : 'check';
}

function useIdSet() {
  const [ids, setIds] = useState<ReadonlySet<string>>(new Set());
  return {
    ids,
    // Copies the set, since React skips the render when it is handed the same object again.
    add: (id: string) => setIds((all) => new Set(all).add(id)),
    remove: (id: string) => setIds((all) => new Set([...all].filter((other) => other !== id))),
  };
}
