import { todayStr } from '@/money/dates';
import {
  clampPart,
  type IouDirection,
  iouKind,
  iouParts,
  iouToast,
  paymentToast,
  settleKind,
} from '@/money/iou';
import { amountText } from '@/money/money';
import { typedCents } from '@/money/per-person-amounts';
import type { EntryKind, EntryMethod } from '@/money/records';
import { newEntryId } from '../ledger/ledger-entries';

/** "settle" records a payment that brings a balance down; "iou" a new debt. */
type EntryMode = 'iou' | 'settle';

export type EntryForm = {
  /** Of the entry in the making; it stays through every try to save it. */
  id: string;
  friendId: string | null;
  direction: IouDirection;
  /** As typed. */
  amount: string;
  note: string;
  method: EntryMethod | null;
  date: string;
  /** A screenshot that proves a payment: its picture on the phone, and where it is stored. */
  photo: { uri: string; path: string } | null;
  /** Of the balance, only what was typed. */
  part: boolean;
};

export const modeOf = (friendId: string | null, kind: string | undefined): EntryMode =>
  friendId && iouParts(kind ?? '')?.type === 'repayment' ? 'settle' : 'iou';

export const newForm = (friendId: string | null, kind: string | undefined): EntryForm => ({
  id: newEntryId(),
  friendId,
  direction: kind === 'i_owe' ? 'in' : 'out',
  amount: '',
  note: '',
  method: null,
  date: todayStr(),
  photo: null,
  part: false,
});

export const isEmptyForm = ({ amount, note, method, photo }: EntryForm) =>
  !amount && !note.trim() && !method && !photo;

/** Cents as a price field holds them; nothing for nothing. */
export const amountOrBlank = (cents: number) => (cents > 0 ? amountText(cents) : '');

export type Entry = { kind: EntryKind; cents: number };

/** What the form comes to; 0 cents while it can't be saved. */
export function entryOf(mode: EntryMode, form: EntryForm, balanceCents: number): Entry {
  const typed = typedCents(form.amount);
  if (mode === 'iou') return { kind: iouKind(form.direction, 'loan'), cents: typed };
  const owed = Math.abs(balanceCents);
  const cents = form.part ? (typed < owed ? typed : 0) : owed;
  return { kind: settleKind(balanceCents), cents };
}

/** The typed part of the balance, brought within its bounds. */
export const allowedPart = (amount: string, balanceCents: number) =>
  clampPart(typedCents(amount), balanceCents);

export const halfOf = (balanceCents: number) =>
  amountOrBlank(clampPart(Math.round(Math.abs(balanceCents) / 2), balanceCents));

/** Why the form can't be saved yet. */
export function missing(mode: EntryMode, form: EntryForm, { cents }: Entry): string | null {
  if (!form.friendId) return 'Pick who it’s with';
  if (cents > 0) return null;
  if (mode === 'iou') return 'Enter an amount to continue';
  return form.part ? 'Enter part of the balance to continue' : null;
}

export const savedToast = (
  mode: EntryMode,
  form: EntryForm,
  balanceCents: number,
  cents: number,
  first: string,
) => (mode === 'iou' ? iouToast(form.direction, first, cents) : paymentToast(balanceCents, cents, first));
