/** Logging an IOU or a payment with a friend. Balances are the viewer's: positive when the friend owes. */
import { DAY_MS } from './dates';
import { ENTRY_SIGN } from './friend-ledger';
import { formatCents } from './money';
import type { EntryKind } from './records';

export type IouDirection = 'out' | 'in';
type IouType = 'loan' | 'repayment';

export const IOU_DIRECTIONS: readonly { key: IouDirection; label: string }[] = [
  { key: 'out', label: 'They owe me' },
  { key: 'in', label: 'I owe them' },
];

const KINDS: Readonly<Record<IouDirection, Readonly<Record<IouType, EntryKind>>>> = {
  out: { loan: 'they_owe', repayment: 'i_paid' },
  in: { loan: 'i_owe', repayment: 'they_paid' },
};

export function iouKind(direction: IouDirection, type: IouType): EntryKind {
  return KINDS[direction][type];
}

export function iouParts(kind: string): { direction: IouDirection; type: IouType } | null {
  for (const direction of ['out', 'in'] as const) {
    for (const type of ['loan', 'repayment'] as const) {
      if (KINDS[direction][type] === kind) return { direction, type };
    }
  }
  return null;
}

type IouOutcome = { owes: 'nobody' | 'them' | 'me'; cents: number };

/** Who owes how much once the entry is added. */
function iouOutcome(balanceCents: number, kind: EntryKind, cents: number): IouOutcome {
  const balance = balanceCents + ENTRY_SIGN[kind] * cents;
  if (balance === 0) return { owes: 'nobody', cents: 0 };
  return balance > 0 ? { owes: 'them', cents: balance } : { owes: 'me', cents: -balance };
}

/** Goes before the amount, which the form shows. */
export function iouSentenceLead(direction: IouDirection, name: string): string {
  return direction === 'out' ? `${name} will owe you ` : `You will owe ${name} `;
}

export function iouToast(direction: IouDirection, name: string, cents: number): string {
  const debt = direction === 'out' ? `${name} owes you` : `You owe ${name}`;
  return `IOU logged · ${debt} ${formatCents(cents)}`;
}

/** The kind of payment that brings the balance down. */
export function settleKind(balanceCents: number): EntryKind {
  return balanceCents > 0 ? 'they_paid' : 'i_paid';
}

/** A part payment leaves at least one cent owing; 0 when there is no room for one. */
export function clampPart(cents: number, balanceCents: number): number {
  const most = Math.abs(balanceCents) - 1;
  return most < 1 ? 0 : Math.min(Math.max(Math.round(cents), 1), most);
}

/** What a payment of `paidCents` will leave. */
export function settleCaption(balanceCents: number, paidCents: number, name: string): string {
  const { owes, cents } = iouOutcome(balanceCents, settleKind(balanceCents), paidCents);
  if (owes === 'nobody') return 'Clears the balance';
  return owes === 'them'
    ? `${name} will still owe ${formatCents(cents)}`
    : `You'll still owe ${name} ${formatCents(cents)}`;
}

export function paymentToast(balanceCents: number, paidCents: number, name: string): string {
  const { owes } = iouOutcome(balanceCents, settleKind(balanceCents), paidCents);
  const outcome =
    owes === 'nobody' ? `all square with ${name}` : settleCaption(balanceCents, paidCents, name);
  return `Payment recorded · ${outcome}`;
}

/** A friend who owes something may be reminded once a day. */
export function canRemind(
  balanceCents: number,
  lastReminder: string | null | undefined,
  now = new Date(),
): boolean {
  if (balanceCents <= 0) return false;
  return !lastReminder || now.getTime() - Date.parse(lastReminder) >= DAY_MS;
}
