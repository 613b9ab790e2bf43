/*
 * Keeps the state of the sheet about one ticket and runs the steps chosen in it. Opening picks a
 * view from role and state and, where an IOU is at stake, asks what stands in its way. The writing
 * steps share one path: mark busy, call, close, tell the outcome, refresh. The caller renders the
 * returned sheet function with its current people and PayIDs, so the handlers are rebuilt from
 * those on each render.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import {
  fetchIouBlockers,
  type IouBlockers,
  markNotPaid,
  markNotReceived,
  markReceived,
  moveToIou,
  moveToLedger,
  refuseIou,
  undoIou,
  undoPaid,
} from '@/core/payments/transfer-data';
import { failureWords, isNetworkError } from '@/core/problems';
import { formatCents } from '@/money/money';
import { partSplit } from '@/money/part-payments';
import type { TransferTicket } from '@/money/transfer-tickets';
import { copyText } from '@/platform/clipboard';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { showToast, type ToastRecord } from '@/ui/toasts';
import type { PayIdOf } from '../payid/use-pay-ids';
import type { SettlePeople } from '../people';
import { refusalOf } from './refusal';
import type { SheetStep } from './slip-parts';
import { SlipSheet, type SlipSheetKind, type SlipSheetProps } from './slip-sheet';
import { isWrittenOff } from './status-line';

type SheetInputs = {
  who: SettlePeople;
  /** The days of the period on show. */
  period: string;
  payIdOf: PayIdOf;
};

type OpenSheet = { kind: SlipSheetKind; ticket: TransferTicket };

/** The sheet about one ticket, and what its steps do. */
export function useSlipSheet(refresh: () => Promise<void>) {
  // The ticket is kept as it was when opened; a refresh behind the sheet doesn't change it.
  const [open, setOpen] = useState<OpenSheet | null>(null);
  const [busy, setBusy] = useState<SheetStep | null>(null);
  // Null means not answered yet and shows as loading, unlike an empty map, which blocks nothing.
  const [blockers, setBlockers] = useState<IouBlockers | null>(null);

  function openSheet(ticket: TransferTicket): void {
    const kind = sheetKindOf(ticket);
    setOpen({ kind, ticket });
    // Only an IOU, seen from either side, and a payer's pending payment offer steps that depend on
    // the blockers; for the rest the question is skipped.
    if (ticket.state !== 'iou' && (kind !== 'payer' || ticket.state !== 'pending')) return;
    // Drops the answer for the ticket opened before, so the new one starts as loading.
    setBlockers(null);
    // Without an answer the choice stays open: the backend refuses what isn't possible.
    fetchIouBlockers(ticket.transfer.settlement_id).then(setBlockers, () => setBlockers(new Map()));
  }

  // Runs one write from start to finish. A failed call is turned into a toast and not thrown on,
  // and the sheet closes either way, before the toast is queued behind it.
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
      // Without a connection the write may still have arrived, so the words don't claim that it
      // failed.
      const words = isNetworkError(error)
        ? 'That may not have gone through.'
        : 'That didn’t go through. Try again.';
      const text = refusalOf(error) ?? failureWords(error, words);
      close();
      toastAfterSheets(text);
      // What was refused has moved on, and what got no answer may have.
      return refresh();
    }
    close();
    // Without an undo the action is undefined and the toast has no button.
    toastAfterSheets(success, undo && { label: 'Undo', onPress: () => void runUndo(undo) });
    await refresh();
  }

  async function runUndo(undo: () => Promise<unknown>): Promise<void> {
    await undo().catch((error) => showToast(refusalOf(error) ?? failureWords(error, 'Couldn’t undo that.')));
    // Also after a failure, which may be that of the answer alone.
    await refresh();
  }

  // Built per render, so names, currency and PayIDs in the messages are those of the moment.
  function handlersFor({ who, payIdOf }: SheetInputs): SlipSheetProps['handlers'] {
    const told = ({ other }: TransferTicket) => `${who.name(other)} is told.`;
    const money = (cents: number) => formatCents(cents, who.currency);
    const close = () => setOpen(null);
    const inLedger = ({ role, other }: TransferTicket) =>
      role === 'pay'
        ? `You owe ${who.name(other)} that in your ledger now.`
        : `${who.name(other)} owes you that in your ledger now.`;
    /** What is not paid while one of the two has left stands in their ledgers, if both have an account. */
    const unpaid = (ticket: TransferTicket, words: string) =>
      who.member(ticket.other) ||
      isWrittenOff(who.currency) ||
      [ticket.transfer.from_user, ticket.transfer.to_user].some(who.placeholder)
        ? words
        : inLedger(ticket);
    return {
      copyPayId: async ({ other }) => {
        const payId = payIdOf(other);
        // Returns before closing, so a missing PayID leaves the sheet as it is.
        if (!payId) return;
        close();
        // A rejected copy is treated like one that reports false; any other result counts as
        // copied.
        const copied = await copyText(payId).catch(() => false);
        toastAfterSheets(copied === false ? 'Couldn’t copy' : `${who.name(other)}’s PayID copied`);
      },
      // The one step that passes an undo, which its toast then offers.
      payLater: (ticket) =>
        sheetWrite(
          'later',
          () => moveToIou(ticket.transfer),
          `Moved to an IOU. ${told(ticket)}`,
          () => undoIou(ticket.transfer),
        ),
      payPart: (ticket, cents) => {
        // For 4215 of 8430 cents both shares are 4215. Only the share paid now is sent; the other
        // is for the message.
        const { nowCents, iouCents } = partSplit(cents, ticket.cents);
        return sheetWrite(
          'part',
          () => moveToIou(ticket.transfer, nowCents),
          `${money(nowCents)} paid, ${money(iouCents)} as an IOU. ${told(ticket)}`,
        );
      },
      // Undoing a payment in AUD with somebody who has left, both with accounts, reports the
      // ledger; with a current member it reads "Back to not paid yet."
      undoPaid: (ticket) =>
        sheetWrite('undo', () => undoPaid(ticket.transfer), unpaid(ticket, 'Back to not paid yet.')),
      undoIou: ({ transfer }) =>
        sheetWrite('undo', () => undoIou(transfer), 'IOU undone. It’s back to pay now.'),
      arrived: ({ transfer }) => sheetWrite('arrived', () => markReceived(transfer), 'Marked as arrived.'),
      notPaid: (ticket) =>
        sheetWrite(
          'not-paid',
          () => markNotPaid(ticket.transfer),
          unpaid(ticket, `Back to unpaid. ${told(ticket)}`),
        ),
      notReceived: (ticket) =>
        sheetWrite(
          'not-received',
          () => markNotReceived(ticket.transfer),
          unpaid(ticket, 'Marked as not paid'),
        ),
      refuseIou: (ticket) =>
        sheetWrite('refuse', () => refuseIou(ticket.transfer), `Back to pay now. ${told(ticket)}`),
      toLedger: (ticket) =>
        sheetWrite(
          'ledger',
          () => moveToLedger(ticket.transfer),
          isWrittenOff(who.currency) ? 'Done with it. It stays not paid.' : inLedger(ticket),
        ),
      checkPayId: () => {
        // Closing comes first, as the new screen is opened only once the sheets are out of the
        // way.
        close();
        afterSheets(() => router.push('/payid'));
      },
    };
  }

  // While a step runs, closing is ignored, so its outcome finds the sheet still in place. Changing
  // the kind keeps the ticket and does nothing if the sheet has closed. A blocker entry of null,
  // or none at all, counts as possible.
  return {
    openSheet,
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

function toastAfterSheets(message: string, action?: ToastRecord['action']): void {
  afterSheets(() => showToast(message, action));
}

/**
 * The role is checked first: a payer has one view for all states. For the others pending leads to
 * "gone", iou and received to views of the same name, and what remains, paid, to "check".
 */
function sheetKindOf({ role, state }: Pick<TransferTicket, 'role' | 'state'>): SlipSheetKind {
  if (role === 'pay') return 'payer';
  if (state === 'pending') return 'gone';
  return state === 'iou' || state === 'received' ? state : 'check';
}
