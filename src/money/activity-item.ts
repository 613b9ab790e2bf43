/** One neutral description for every row of money; the feed's row components draw it. */
import { type CategoryRow, categoryInfo, type GroupType } from './categories';
import { lentText, paymentMethodText, paymentOutcome, rowShape, splitPaidText } from './ledger-rows';
import { formatCents, formatMoney, toCents } from './money';
import { type NameOf, personLabel } from './person-labels';
import type { DirectLedgerRow, ExpenseRecord, SplitMode } from './records';
import { expenseTitle, rowDate, spokenDescription } from './row-text';
import { splitLabel, splitSpoken } from './split-modes';

/**
 * The builders below can only name icons from this union, so a misspelt one fails to compile. The
 * categories bring their own through CategoryRow.
 */
export type ActivityIcon =
  | CategoryRow['icon']
  | 'calendar-outline'
  | 'cash-outline'
  | 'checkmark-done'
  | 'cloud-upload-outline'
  | 'link-outline'
  | 'people-multiple-outline'
  | 'people-outline'
  | 'person-circle-outline'
  | 'receipt-outline'
  | 'swap-horizontal-outline';

/**
 * Expense rows leave the icon out; the compact rows set one on each chip.
 */
type ActivityMeta = { icon?: ActivityIcon; label: string; text: string };
export type ActivityTone = 'plain' | 'positive' | 'negative' | 'muted';

export type ActivityItem = {
  /** Unique within its list. */
  key: string;
  /** A category tile with the payer's face and one line of text; without it a compact row with chips. */
  style?: 'expense';
  badge: { icon: ActivityIcon; label: string };
  /**
   * The placeholder flag is true or absent, not false, which is why the builders spread it in
   * conditionally.
   */
  avatar?: { id: string; name: string; photoUrl: string | null; placeholder?: true };
  title: string;
  meta: ActivityMeta[];
  /** What a screen reader speaks for the whole row; without it the parts speak for themselves. */
  a11yLabel?: string;
  /**
   * Ledger rows carry negative cents as well and set signed; the expense and feed builders leave
   * it unset.
   */
  amount: { cents: number; currency: string; signed?: boolean; tone?: ActivityTone };
  dimmed: boolean;
  /** Anything but nothing puts a line above the row. */
  separator?: 'hairline' | 'dotted' | null;
};

/**
 * Two names serve two places: nameOf gives the one that is spoken, fullNameOf the one that goes
 * with the face.
 */
export type ExpenseItemContext = {
  currency: string;
  me?: string | null;
  nameOf: NameOf;
  /**
   * Null, undefined or a blank name makes the face fall back to nameOf.
   */
  fullNameOf?: (userId: string) => string | null | undefined;
  photoOf?: (userId: string) => string | null | undefined;
  placeholderOf?: (userId: string) => boolean | undefined;
  /**
   * Decides which categories apply: 'fuel' is 'Fuel' on a trip but 'Other' when this is left out.
   */
  groupType?: GroupType;
};

/** A saved expense. */
export function expenseItem(
  expense: Pick<
    ExpenseRecord,
    | 'id'
    | 'paid_by'
    | 'amount'
    | 'expense_date'
    | 'description'
    | 'vendor'
    | 'category'
    | 'split_mode'
    | 'settlement_id'
  >,
  context: ExpenseItemContext,
): ActivityItem {
  const { description, vendor, paid_by: payer, split_mode: mode } = expense;
  const category = categoryInfo(expense.category, context.groupType);
  // The vendor names the row first, then the description, then the category: 'woolworths' gives
  // 'Woolworths', and with both blank a fuel expense is 'Fuel'.
  const title = expenseTitle(description, vendor, category.label);
  const date = rowDate(expense.expense_date);
  // The amount is in dollars and goes two ways: 84.2 is spoken as '$84.20' and drawn from 8420
  // cents. Once a settlement holds the expense, the row is dimmed.
  return {
    key: expense.id,
    style: 'expense',
    badge: { icon: category.icon, label: category.label },
    avatar: faceOf(payer, context),
    title,
    meta: [
      { label: 'Paid on', text: date },
      { label: 'Split', text: splitLabel(mode) },
    ],
    a11yLabel: spoken([
      title,
      spokenDescription(description, vendor),
      `paid by ${personLabel(payer, context.me, context.nameOf)}`,
      date,
      splitSpoken(mode),
      formatMoney(expense.amount, context.currency),
    ]),
    amount: { cents: toCents(expense.amount), currency: context.currency },
    dimmed: !!expense.settlement_id,
  };
}

/** An expense that waits in the phone's queue to be sent, as far as its row tells of it. */
type WaitingExpense = {
  id: string;
  /** Why the last try failed. */
  lastError?: string | null;
  isBeingSent?: boolean;
  /** It is stored, and only the list lacks it yet. */
  sentAt?: number;
  payload: {
    category?: string | null;
    vendor?: string | null;
    description: string;
    expenseDate: string;
    payerId: string;
    /**
     * Already whole cents, unlike the dollars of a saved expense, so it must not pass through
     * toCents.
     */
    amountCents: number;
    /** The group's when it was logged. */
    currency?: string;
  };
};

/**
 * The key gets a prefix, so 'q' becomes 'pending:q' and cannot clash in one list with a saved
 * expense of the same id.
 */
export function pendingExpenseItem(save: WaitingExpense, context: ExpenseItemContext): ActivityItem {
  // The payload's own currency wins, and the context's steps in only when it is undefined. A group
  // that changes its currency later does not relabel what was logged before.
  const { description, vendor, payerId, amountCents, currency = context.currency } = save.payload;
  const category = categoryInfo(save.payload.category, context.groupType);
  const title = expenseTitle(description, vendor, category.label);
  const date = rowDate(save.payload.expenseDate);
  // An error of blanks trims to an empty string, which counts as none below.
  const error = save.lastError?.trim();
  // The order matters: a save that has been stored reads 'Sent' even if isBeingSent is still set.
  const known = save.sentAt ? 'Sent' : save.isBeingSent ? 'Being sent' : 'Not sent yet';
  // An error takes over the status but not the badge. After a failed try the chip reads 'Couldn’t
  // save: no right' while the badge still says 'Not sent yet'.
  const status = error ? `Couldn’t save: ${error}` : known;
  // With an error the date loses its chip to make way for the reason, but it is still spoken in
  // the label.
  return {
    key: `pending:${save.id}`,
    style: 'expense',
    badge: { icon: 'cloud-upload-outline', label: known },
    avatar: faceOf(payerId, context),
    title,
    meta: error
      ? [{ label: 'Not saved', text: status }]
      : [
          { label: 'Paid on', text: date },
          { label: 'Status', text: status },
        ],
    a11yLabel: spoken([
      title,
      spokenDescription(description, vendor),
      `paid by ${personLabel(payerId, context.me, context.nameOf)}`,
      date,
      status,
      formatCents(amountCents, currency),
    ]),
    amount: { cents: amountCents, currency, tone: 'muted' },
    dimmed: true,
  };
}

/** One row of the feed that mixes expenses, IOUs and friend splits. */
export type ActivityRow = {
  /** Unique across kinds. */
  id: string;
  /**
   * A group type here also picks the categories; 'iou' and 'split' have none and are drawn with
   * chips instead.
   */
  kind: GroupType | 'iou' | 'split';
  title: string;
  subtitle: string;
  cents: number;
  /** The viewer's own share, when it is not the whole amount. */
  shareCents: number | null;
  currency: string;
  date: string;
  createdAt: string;
  /** The route that shows the whole record. */
  href: string;
  category: string | null;
  vendor: string | null;
  splitMode: SplitMode | null;
  /**
   * The name goes with the face and the label is spoken after 'paid by', such as 'Ana Lopez' and
   * 'Ana'. Null leaves out both.
   */
  payer: {
    id: string;
    name: string;
    label: string;
    photoUrl: string | null;
    placeholder: boolean;
  } | null;
  settled: boolean;
  separator: 'hairline' | null;
};

/**
 * Neither the creation time nor the route plays a part in drawing, so rows without them are
 * accepted too.
 */
export function activityFeedItem(
  row: Omit<ActivityRow, 'createdAt' | 'href'>,
  photoOf?: (userId: string) => string | null | undefined,
): ActivityItem {
  const shared = {
    key: row.id,
    amount: { cents: row.cents, currency: row.currency },
    dimmed: row.settled,
    separator: row.separator ? ('hairline' as const) : null,
  };
  const date = rowDate(row.date);
  // Returning from this branch also narrows the kind: below it only group types remain, as
  // categoryInfo needs.
  if (row.kind === 'iou' || row.kind === 'split') {
    const isIou = row.kind === 'iou';
    const meta: ActivityMeta[] = [
      {
        icon: isIou ? 'person-circle-outline' : 'people-multiple-outline',
        label: 'With',
        text: row.subtitle,
      },
      { icon: 'calendar-outline', label: 'On', text: date },
    ];
    // Compared with null and not by truthiness, because a share of 0 is worth telling: it reads
    // 'Yours $0.00'.
    if (row.shareCents !== null) {
      const share = formatCents(row.shareCents, row.currency);
      meta.push({ icon: 'cash-outline', label: 'Your share', text: `Yours ${share}` });
    }
    const badge: ActivityItem['badge'] = isIou
      ? { icon: 'swap-horizontal-outline', label: 'IOU' }
      : { icon: 'people-outline', label: 'Split' };
    // No style and no spoken label: the row is compact, and its parts speak for themselves.
    return { ...shared, badge, title: row.title, meta };
  }

  const { payer } = row;
  const category = categoryInfo(row.category, row.kind);
  const title = expenseTitle(row.title, row.vendor, category.label);
  // The looked-up photo is joined with ||, so an empty string falls back to the row's own photo as
  // well. A null payer spreads nothing into the row, and spoken drops its part.
  return {
    ...shared,
    style: 'expense',
    badge: { icon: category.icon, label: category.label },
    ...(payer && {
      avatar: {
        id: payer.id,
        name: payer.name,
        photoUrl: photoOf?.(payer.id) || payer.photoUrl,
        ...(payer.placeholder && { placeholder: true as const }),
      },
    }),
    title,
    meta: [
      { label: 'Paid on', text: date },
      { label: 'Split', text: splitLabel(row.splitMode) },
    ],
    a11yLabel: spoken([
      title,
      spokenDescription(row.title, row.vendor),
      payer && `paid by ${payer.label}`,
      date,
      splitSpoken(row.splitMode),
      formatCents(row.cents, row.currency),
    ]),
  };
}

/** One line of a friend's ledger; positive amounts make the friend owe more. */
export function ledgerItem(
  row: Omit<DirectLedgerRow, 'photo_path'>,
  { friend, title }: { friend: string; title: string },
): ActivityItem {
  // Worked out once and used for both the dimming and the 'Cleared' chip of a payment, so the two
  // agree. A payment that leaves a balance of 0 is settled; one that overshoots to -100 is not.
  const cleared = paymentOutcome(row) === 'settled';
  return {
    key: row.id,
    title,
    ...ledgerParts(row, friend, cleared),
    amount: { cents: row.signed_cents, currency: 'AUD', signed: true, tone: toneOf(row.signed_cents) },
    dimmed: cleared,
  };
}

/**
 * Zero is neither side's debt and is caught first, or it would come out as 'negative'.
 */
function toneOf(cents: number): ActivityTone {
  if (cents === 0) return 'muted';
  return cents > 0 ? 'positive' : 'negative';
}

/** The line between two rows: dotted where another group begins. */
export function separatorAfter(
  previousGroup: string | null | undefined,
  group: string,
): 'hairline' | 'dotted' | null {
  // The loose comparison catches undefined as well as null: the first row has nothing above it and
  // gets no line.
  if (previousGroup == null) return null;
  return previousGroup === group ? 'hairline' : 'dotted';
}

/**
 * The shape of the row picks badge and chips, with the date second in each case. There is no
 * default, so under strict null checks a new shape without a case here fails to compile.
 */
function ledgerParts(
  row: Omit<DirectLedgerRow, 'photo_path'>,
  friend: string,
  cleared: boolean,
): Pick<ActivityItem, 'badge' | 'meta'> {
  const date: ActivityMeta = { icon: 'calendar-outline', label: 'On', text: rowDate(row.occurred_on) };
  switch (rowShape(row)) {
    case 'carry':
      return {
        badge: { icon: 'link-outline', label: 'Carried over' },
        meta: [{ icon: 'link-outline', label: 'From', text: 'When the ledger was unlinked' }, date],
      };
    case 'split': {
      // A missing count becomes 0, and the chip needs more than one: 3 gives '3 ways', while 1 or
      // 0 gives none.
      const ways = row.split_ways ?? 0;
      return {
        badge: { icon: 'people-outline', label: 'Split' },
        meta: [
          { icon: 'person-circle-outline', label: 'Paid by', text: splitPaidText(row, friend) },
          date,
          ...(ways > 1
            ? [{ icon: 'receipt-outline', label: 'Split', text: `${ways} ways` } satisfies ActivityMeta]
            : []),
        ],
      };
    }
    case 'iou':
      return {
        badge: { icon: 'swap-horizontal-outline', label: 'IOU' },
        meta: [{ icon: 'person-circle-outline', label: 'Lent', text: lentText(row, friend) }, date],
      };
    // Without a method the first chip simply reads 'Payment'; with 'cash' it reads 'Cash'.
    case 'payment':
      return {
        badge: { icon: 'cash-outline', label: 'Payment' },
        meta: [
          { icon: 'cash-outline', label: 'Paid by', text: paymentMethodText(row) },
          date,
          ...(cleared
            ? [{ icon: 'checkmark-done', label: 'Balance', text: 'Cleared' } satisfies ActivityMeta]
            : []),
        ],
      };
  }
}

/**
 * Uses || after the trim, so a blank full name falls through to nameOf: ' Ana Lopez ' gives 'Ana
 * Lopez', ' ' gives the short name. A missing photo becomes null, as the avatar type asks.
 */
function faceOf(payer: string, context: ExpenseItemContext): NonNullable<ActivityItem['avatar']> {
  return {
    id: payer,
    name: context.fullNameOf?.(payer)?.trim() || context.nameOf(payer),
    photoUrl: context.photoOf?.(payer) ?? null,
    ...(context.placeholderOf?.(payer) && { placeholder: true as const }),
  };
}

/**
 * Blank and missing parts are dropped before joining, so no empty pause is left: 'Fuel', null and
 * 'paid by Ana' give 'Fuel, paid by Ana'. Callers can therefore pass optional parts unchecked.
 */
function spoken(parts: readonly (string | null | undefined)[]): string {
  return parts.filter((part) => part?.trim()).join(', ');
}
