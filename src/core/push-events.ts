/**
 * What people are told, and where a notification leads: the vocabulary that the app and the backend's function
 * "push" share. Both run this very file, so it imports nothing.
 */

/** "house": the switch of that kind in the group; "profile": a switch of the account; "always": cannot be muted. */
type Scope = 'house' | 'profile' | 'always';

/**
 * The kind says which switch governs an event and the scope where that switch lives, so
 * 'expense.changed' falls under approvals, not expenses. `satisfies` checks the rows while `as
 * const` keeps their literal values, from which the type of event names is derived. A new event
 * therefore starts with a row here; without it `notification` does not accept the name.
 */
export const EVENT_SHAPE = {
  'expense.created': { kind: 'expenses', scope: 'house' },
  'expense.changed': { kind: 'approvals', scope: 'house' },
  'expense.category': { kind: 'approvals', scope: 'house' },
  'expense.resplit': { kind: 'expenses', scope: 'house' },
  'edit.requested': { kind: 'approvals', scope: 'house' },
  'edit.resolved': { kind: 'approvals', scope: 'house' },
  'transfer.sent': { kind: 'settlements', scope: 'house' },
  'transfer.paid': { kind: 'settlements', scope: 'house' },
  'transfer.flagged': { kind: 'settlements', scope: 'house' },
  'transfer.iou': { kind: 'settlements', scope: 'house' },
  'transfer.iou_refused': { kind: 'settlements', scope: 'house' },
  'transfer.nudge': { kind: 'settlements', scope: 'house' },
  'transfer.reminder': { kind: 'reminders', scope: 'house' },
  'settlement.closed': { kind: 'settlements', scope: 'house' },
  'settlement.reopened': { kind: 'settlements', scope: 'house' },
  'alert.posted': { kind: 'alerts', scope: 'house' },
  'meal.set': { kind: 'meal', scope: 'house' },
  'member.joined': { kind: 'house', scope: 'house' },
  'member.left': { kind: 'house', scope: 'house' },
  'member.removed': { kind: 'house', scope: 'always' },
  'friend.entry': { kind: 'friends', scope: 'profile' },
  'friend.split': { kind: 'friends', scope: 'profile' },
  'friend.requested': { kind: 'social', scope: 'profile' },
  'friend.accepted': { kind: 'social', scope: 'profile' },
  'ledger.invited': { kind: 'social', scope: 'profile' },
  'ledger.accepted': { kind: 'friends', scope: 'profile' },
  'ledger.unlinked': { kind: 'friends', scope: 'always' },
  'ledger.reminded': { kind: 'friends', scope: 'profile' },
  'comment.posted': { kind: 'comments', scope: 'house' },
  'checklist.commented': { kind: 'comments', scope: 'house' },
  'nudge.sent': { kind: 'nudges', scope: 'house' },
  'group.invited': { kind: 'invite', scope: 'always' },
  'placeholder.claimed': { kind: 'house', scope: 'house' },
  'placeholder.absorbed': { kind: 'house', scope: 'house' },
  'trip.ended': { kind: 'house', scope: 'house' },
} as const satisfies Record<string, { kind: string; scope: Scope }>;

export type NotifyEvent = keyof typeof EVENT_SHAPE;

/**
 * Object.keys is typed as plain strings; the cast holds because the table is a constant with
 * exactly these keys.
 */
export const NOTIFY_EVENTS = Object.keys(EVENT_SHAPE) as NotifyEvent[];

export function isNotifyEvent(value: unknown): value is NotifyEvent {
  // Asks for an own key, since with `in` a word like "toString" would pass through the prototype.
  return typeof value === 'string' && Object.hasOwn(EVENT_SHAPE, value);
}

// Destinations

const ID = '[0-9a-f-]{36}';

/**
 * The patterns are anchored at both ends, so an extra segment or an unlisted query makes a path
 * unknown. The optional group in the first one lets the bare "/" through. A renderer that starts
 * to use a new kind of path needs a pattern here too, or `isKnownDestination` answers false for
 * it.
 */
const DESTINATION_PATTERNS = [
  /^\/(inbox|house|settle|meal|house-invites|roster|people|profile)?$/,
  new RegExp(`^/settle\\?settlement=${ID}$`, 'i'),
  new RegExp(`^/(alert|user|friend|chat|announcement)/${ID}$`, 'i'),
  new RegExp(`^/expense/${ID}(\\?edit=${ID}(&group=${ID})?)?$`, 'i'),
  new RegExp(`^/expense-view/${ID}(\\?history=${ID})?$`, 'i'),
  new RegExp(`^/trip/${ID}(\\?tab=comms|\\?tab=checklist&item=${ID})?$`, 'i'),
];

/** Whether a notification may open this path. */
export function isKnownDestination(path: unknown): path is string {
  // The patterns carry no `g` flag, so `test` keeps no position between calls and they can be
  // reused.
  return typeof path === 'string' && DESTINATION_PATTERNS.some((pattern) => pattern.test(path));
}

// Texts

export const TITLE_MAX = 120;
/**
 * Counted as `length` counts, in UTF-16 units: an emoji takes two or more of them.
 */
export const BODY_MAX = 500;

/** One line of at most `most` characters, cut at a space where one stands near the end. */
export function clamp(text: string, most: number): string {
  // Line breaks and runs of spaces shrink to one space before the length is measured, so spacing
  // alone doesn't cause a cut.
  const tidy = text.replace(/\s+/g, ' ').trim();
  if (tidy.length <= most) return tidy;
  // One place stays free for the ellipsis: with a limit of 120, at most 119 characters of the text
  // remain.
  const start = tidy.slice(0, most - 1);
  const space = start.lastIndexOf(' ');
  // With a limit of 120 the last space must stand beyond index 72. If it comes earlier, or there
  // is none, the text is cut inside a word, because going back to the space would lose too much of
  // it.
  const kept = space > 0.6 * most ? start.slice(0, space) : start;
  // Half an emoji at the end could be neither stored nor sent.
  return `${kept.replace(/[\uD800-\uDBFF]$/, '').trimEnd()}…`;
}

export const clampTitle = (text: string) => clamp(text, TITLE_MAX);
export const clampBody = (text: string) => clamp(text, BODY_MAX);

const CURRENCY_SIGNS: Record<string, string> = {
  AUD: '$',
  USD: '$',
  CAD: '$',
  GBP: '£',
  NPR: 'रू',
  EUR: '€',
};

/** "-$1,234.50" for an amount in currency units. */
export function money(amount: number, currency?: string | null): string {
  // The minus goes before the currency sign, which is why `digits` gets the absolute amount. A
  // missing currency counts as AUD.
  return `${amount < 0 ? '-' : ''}${CURRENCY_SIGNS[currency ?? 'AUD'] ?? '$'}${digits(Math.abs(amount))}`;
}

/**
 * Two decimals with commas between the thousands, by the platform's formatter where that works.
 */
function digits(amount: number): string {
  try {
    return new Intl.NumberFormat('en-AU', { minimumFractionDigits: 2, maximumFractionDigits: 2 }).format(
      amount,
    );
  } catch {
    // Used when the formatter throws. 1234567.5 becomes "1234567.50" and then "1,234,567.50". The
    // lookahead needs the decimal point, so the decimals get no comma, and `\B` keeps one from
    // standing before the first digit of "123.00".
    return amount.toFixed(2).replace(/\B(?=(\d{3})+\.)/g, ',');
  }
}

/**
 * Text that may be missing. Besides names it also types group types, usernames, periods and times.
 */
type Name = string | null | undefined;

export function firstName(name: Name, fallback = 'A housemate'): string {
  // `||` and not `??`, because a name of nothing but spaces ends as an empty string and must give
  // way to the fallback too. "  Ann Lee" gives "Ann".
  return name?.trim().split(/\s+/)[0] || fallback;
}

/**
 * Whatever is not 'trip', a missing type included, reads as a house.
 */
export const groupNoun = (groupType: Name) => (groupType === 'trip' ? 'trip' : 'house');

/**
 * The path of a house carries no id, so `groupId` matters just for trips.
 */
export const groupPath = (groupType: Name, groupId: string) =>
  groupType === 'trip' ? `/trip/${groupId}` : '/house';

/** From this amount on, everybody on a trip hears of an expense, unless the trip has its own limit. */
export const TRIP_ALERT_DEFAULT_CENTS = 5000;

/**
 * Rounds to whole cents before comparing, since 1.15 * 100 is slightly less than 115 in floating
 * point. With a limit of 5000, an amount of 50 is big and 49.99 is not.
 */
export const isBigSpend = (amount: number, limitCents: number) => Math.round(amount * 100) >= limitCents;

// Changes of an expense

type Change = { field: string };

/**
 * Fields without an entry appear under their own name, as "amount" does. Several fields share the
 * label "split" on purpose of the count in `changeSummary`, which joins equal labels.
 */
const CHANGE_LABELS: Record<string, string> = {
  payer: 'paid by',
  participants: 'shared between',
  split_mode: 'split',
  shares: 'split',
  item_owner: 'item',
  item_added: 'item added',
  item_removed: 'item removed',
  item_price: 'item price',
  billing_period: 'billing period',
  resplit: 'split',
};

/** "amount and paid by", "amount, paid by and 2 more". */
export function changeSummary(changes: Change[]): string {
  // The set is built from labels, not fields, and keeps their order. The fields amount, payer,
  // split_mode and shares become amount, paid by and split, which reads "amount, paid by and 1
  // more".
  const [first, second, ...others] = new Set(changes.map(({ field }) => CHANGE_LABELS[field] ?? field));
  // An empty list still needs words, as the result is placed in the middle of a sentence.
  if (!first) return 'some details';
  if (!second) return first;
  return others.length ? `${first}, ${second} and ${others.length} more` : `${first} and ${second}`;
}

/**
 * A list with nothing but these fields is not worth announcing, and neither is an empty one; a
 * photo together with an amount is.
 */
const QUIET_FIELDS = ['photo', 'category'];

/** A new photo or category alone changes nobody's balance. */
export const worthAnnouncing = (changes: Change[]) =>
  changes.some(({ field }) => !QUIET_FIELDS.includes(field));

export type ExpenseSnapshot = {
  /** Shares in cents by user id. */
  splits?: Record<string, number> | null;
  /**
   * In whole cents, unlike the `amount` of the render inputs, which is in currency units.
   */
  amount_cents: number;
  paid_by: string;
};

/**
 * One recorded step in the history of an expense. It doesn't say which expense it belongs to, so
 * lists of entries must be kept apart by the caller.
 */
export type HistoryEntry = {
  id: string;
  /**
   * `announceable` lets 'edit' and 'late_join' pass and turns other kinds away.
   */
  kind: string;
  actorId: string;
  /**
   * Must be readable by Date.parse: both the ten-minute window and the order of edits come from
   * it.
   */
  at: string;
  before?: ExpenseSnapshot | null;
  after?: ExpenseSnapshot | null;
  changes: Change[];
};

/**
 * An entry with both snapshots present; `announceable` is the guard that narrows to it, so
 * `netChange` can read them without further checks.
 */
type WholeEntry = HistoryEntry & { before: ExpenseSnapshot; after: ExpenseSnapshot };

/** Re-splits by days away have an event of their own. */
export function announceable(entry: HistoryEntry): entry is WholeEntry {
  // Without both snapshots there is nothing to compare. One 'resplit' among the changes rules out
  // the entire entry, even if other fields changed along with it.
  return (
    (entry.kind === 'edit' || entry.kind === 'late_join') &&
    !!entry.before &&
    !!entry.after &&
    !entry.changes.some(({ field }) => field === 'resplit')
  );
}

/** One person's edits within the same ten minutes of the clock are told as one change. */
export const CHANGE_WINDOW_MS = 600_000;

/**
 * Windows are fixed to the clock and don't start with the first edit: 10:01 and 10:09 UTC share
 * one, 10:09 and 10:11 do not. An unreadable time gives NaN, which equals nothing, not even
 * itself.
 */
export const changeBucket = (at: string) => Math.floor(Date.parse(at) / CHANGE_WINDOW_MS);

/**
 * Edits of one expense by one person in one window get the same key; a different expense, person
 * or window changes it.
 */
export const changedEventKey = (expenseId: string, actorId: string, at: string) =>
  `expense.changed:${expenseId}:${actorId}:${changeBucket(at)}`;

/** From before the actor's first edit in that window to after the given one. */
export function netChange(
  entries: HistoryEntry[],
  id: string,
): { before: ExpenseSnapshot; after: ExpenseSnapshot } | null {
  // The entries must be the history of a single expense, since nothing here could tell two
  // expenses apart.
  const told = entries.find((entry) => entry.id === id);
  // Null for an unknown id as well as for an entry that is not to be announced.
  if (!told || !announceable(told)) return null;
  // The earliest matching edit supplies the state before. If one person changed $10 to $12 at
  // 10:01 and $12 to $15 at 10:04, asking for the second gives $10 to $15, and asking for the
  // first gives $10 to $12. At equal times the given entry sorts last, so the other one's earlier
  // state is used. `filter` has made a new array, so sorting leaves the caller's list as it was.
  const [first] = entries
    .filter(announceable)
    .filter(
      (entry) =>
        entry.actorId === told.actorId &&
        changeBucket(entry.at) === changeBucket(told.at) &&
        Date.parse(entry.at) <= Date.parse(told.at),
    )
    .sort(
      (a, b) => Date.parse(a.at) - Date.parse(b.at) || Number(a.id === told.id) - Number(b.id === told.id),
    );
  // The given entry passes its own filter, so null is left for a time that can't be read.
  return first ? { before: first.before, after: told.after } : null;
}

// The inbox

/** Whose unread item about the subject is renewed, and who gets a new one. */
export function splitForRefresh(userIds: string[], inboxIds: Map<string, string>) {
  // Both lists keep the order of `userIds`, and a person who is listed twice there comes out
  // twice.
  const refresh: { userId: string; inboxId: string }[] = [];
  const fresh: string[] = [];
  for (const userId of userIds) {
    const inboxId = inboxIds.get(userId);
    // An empty inbox id counts as none, so that person gets a new item.
    if (inboxId) refresh.push({ userId, inboxId });
    else fresh.push(userId);
  }
  return { refresh, fresh };
}

/** Unread items of people whom the subject no longer concerns. */
export const staleInboxRows = (
  rows: { userId: string; inboxId: string; read: boolean }[],
  userIds: string[],
): string[] => rows.filter((row) => !row.read && !userIds.includes(row.userId)).map((row) => row.inboxId);

export function isNewerSubject(current: Name, candidate: Name): boolean {
  // Without a time of its own the candidate can't be newer, whatever the current one is.
  if (!candidate) return false;
  // Equal times count as newer, so the same subject may be applied again. A time that can't be
  // read compares as false.
  return !current || Date.parse(candidate) >= Date.parse(current);
}

/**
 * The slash after the id keeps group "ab" from matching "abc/photo.jpg". Paths with ".." or "//"
 * are refused because they could be resolved to another place than their beginning says, and an
 * empty id is refused because any path that starts with a slash would match it.
 */
export const receiptPathInGroup = (groupId: string, path: unknown): boolean =>
  !!groupId && typeof path === 'string' && path.startsWith(`${groupId}/`) && !/\.\.|\/\//.test(path);

/** Whether muting one person in the ledger silences the event. */
export const personMuteApplies = (event: string): boolean =>
  isNotifyEvent(event) && EVENT_SHAPE[event].kind === 'friends' && EVENT_SHAPE[event].scope === 'profile';

/**
 * Keeps order and duplicates; `notification` removes duplicates later when the list goes through
 * it.
 */
export const withoutMuted = (userIds: string[], muted: string[]) =>
  userIds.filter((userId) => !muted.includes(userId));

// What each event says. A renderer gets what is known of the event and who caused it.

export type RenderedPush = {
  /**
   * The kind from `EVENT_SHAPE`, not the name of the event.
   */
  kind: string;
  title: string;
  body: string;
  /**
   * Null when there is no page to open, as when a ledger was unlinked and the recipient's row is
   * not known.
   */
  path: string | null;
  /**
   * Free of duplicates and of the actor. It may be empty: renderers that give back a single
   * notification do so even when it reaches nobody.
   */
  recipients: string[];
};

/**
 * An id that may be missing. As a recipient it is skipped; as the actor it means that nobody is
 * left out.
 */
type Id = string | null | undefined;
type Currency = { currency?: string | null };

/**
 * The common end of the renderers. They pass raw texts and candidates, and what holds for all
 * notifications is settled here, so a renderer that builds its result by hand would skip the
 * limits and the filter.
 */
function notification(
  event: NotifyEvent,
  actor: Id,
  title: string,
  body: string,
  path: string | null,
  candidates: Id[],
): RenderedPush {
  // Removes duplicates, missing ids and whoever caused the event, who knows of it already.
  const recipients = [...new Set(candidates)].filter((id): id is string => !!id && id !== actor);
  // Clamping here lets the renderers put descriptions, comments and group names of any length into
  // their texts.
  return { kind: EVENT_SHAPE[event].kind, title: clampTitle(title), body: clampBody(body), path, recipients };
}

/**
 * For renderers that return a list: a notification without recipients is dropped from it.
 */
const reachesSomebody = ({ recipients }: RenderedPush) => recipients.length > 0;

// Expenses

type ExpenseCreated = Currency & {
  id: string;
  actorName: Name;
  /** Whoever added it need not have paid it. */
  payerName?: Name;
  description: string;
  /**
   * In currency units, while `alertCents` of the trip is in cents; `isBigSpend` converts before it
   * compares.
   */
  amount: number;
  splitUserIds: string[];
  /**
   * Absent for an expense in a house, which has no limit for big spends.
   */
  trip?: { name: string; alertCents: number; memberIds: string[] } | null;
};

/**
 * Chooses between two audiences: a big spend on a trip goes to its members, whether they share in
 * it or not, and another expense goes to those it is split between.
 */
export function renderExpenseCreated(input: ExpenseCreated, actor: Id): RenderedPush {
  const { trip, description } = input;
  const who = firstName(input.actorName);
  const amount = money(input.amount, input.currency);
  const path = `/expense-view/${input.id}`;
  // With `alertCents` at 5000, an amount of 50 reaches the members of the trip, and 49.99 just the
  // people in the split.
  if (trip && isBigSpend(input.amount, trip.alertCents)) {
    const title = `Big spend on ${trip.name}: ${amount}`;
    return notification(
      'expense.created',
      actor,
      title,
      `${firstName(input.payerName ?? input.actorName)} paid for ${description}.`,
      path,
      trip.memberIds,
    );
  }
  // Names whoever added the expense, while the big-spend text above names the payer where one is
  // given.
  const title = trip ? `${who} added to ${trip.name}` : `${who} added an expense`;
  return notification(
    'expense.created',
    actor,
    title,
    `${description} — ${amount}`,
    path,
    input.splitUserIds,
  );
}

type ExpenseChanged = Currency & {
  actorName: Name;
  actorId: string;
  /**
   * Whoever approved the edit. They have seen it already and are left out like the actor.
   */
  approverId?: Id;
  /**
   * People in the snapshots who are not in this list get nothing, so a former member hears no more
   * of the expense.
   */
  memberIds: string[];
  expenseId: string;
  historyId: string;
  expenseDescription: string;
  before: ExpenseSnapshot;
  after: ExpenseSnapshot;
};

/** Everybody reads what the change means for them; people for whom it means the same share one notification. */
export function renderExpenseChanged(input: ExpenseChanged): RenderedPush[] {
  const { before, after, expenseDescription } = input;
  const who = firstName(input.actorName);
  // Snapshots hold cents, `money` takes currency units.
  const cents = (value: number) => money(value / 100, input.currency);
  const edited = `${who} edited ${expenseDescription}: `;
  // One line per person at this stage. The text itself becomes the key further down, so it must
  // not hold anything personal beyond what the change means.
  const lines = new Map<string, string>();

  // Spreading both records gives each id of either one once; a null split adds nothing.
  for (const userId of Object.keys({ ...before.splits, ...after.splits })) {
    const was = before.splits?.[userId];
    const is = after.splits?.[userId];
    // An unchanged share gives no line, though the person may still get one below as old or new
    // payer.
    if (was === is) continue;
    // Compared with undefined because a share of 0 still means taking part: 0 to 500 reads "your
    // share $0.00 → $5.00" and not "added you". The `!` holds since the line above has sent off
    // the case where both are undefined.
    if (was === undefined) lines.set(userId, `${who} added you to ${expenseDescription}: ${cents(is!)}`);
    else if (is === undefined) {
      lines.set(userId, `${who} took you off ${expenseDescription}: your share was ${cents(was)}`);
    } else lines.set(userId, `${edited}your share ${cents(was)} → ${cents(is)}`);
  }

  // Appends to the line a person has, or starts one with the opening about the edit. It has to run
  // after the loop over the shares, whose `set` would overwrite what it added.
  const add = (userId: string, words: string) => {
    const line = lines.get(userId);
    lines.set(userId, line ? `${line}, ${words}` : edited + words);
  };
  // A new payer reads the new total and the former one that they are off. If the payer stayed and
  // just the total changed, they hear of it only when no line about their share tells them
  // already: from 6000 to 9000 cents, a payer without a share reads "total $60.00 → $90.00".
  if (before.paid_by !== after.paid_by) {
    add(after.paid_by, `now down as paid by you (${cents(after.amount_cents)})`);
    add(before.paid_by, 'no longer down as paid by you');
  } else if (before.amount_cents !== after.amount_cents && !lines.has(after.paid_by)) {
    add(after.paid_by, `total ${cents(before.amount_cents)} → ${cents(after.amount_cents)}`);
  }

  // Turns person to line into line to persons. If two shares both went from $10.00 to $15.00, the
  // lines are equal and the two people share one notification.
  const readers = new Map<string, string[]>();
  for (const [userId, line] of lines) {
    const wroteIt = userId === input.actorId || userId === input.approverId;
    // Dropped here and not left to `notification`, which knows the actor but neither the approver
    // nor the members.
    if (wroteIt || !input.memberIds.includes(userId)) continue;
    readers.set(line, [...(readers.get(line) ?? []), userId]);
  }
  const path = `/expense-view/${input.expenseId}?history=${input.historyId}`;
  // No filter for empty ones is needed: a line enters the map together with its first reader, who
  // is not the actor.
  return [...readers].map(([line, userIds]) =>
    notification('expense.changed', input.actorId, `${who} changed an expense`, line, path, userIds),
  );
}

type ExpenseCategory = {
  actorName: Name;
  from: string;
  to: string;
  expenseDescription: string;
  expenseId: string;
  payerId: string;
};

/**
 * Tells the payer alone. If the payer made the change, the list of recipients comes out empty.
 */
export function renderExpenseCategory(input: ExpenseCategory, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName)} updated the category from ${input.from} to ${input.to}`;
  const path = `/expense-view/${input.expenseId}`;
  return notification('expense.category', actor, title, `“${input.expenseDescription}”`, path, [
    input.payerId,
  ]);
}

type ExpenseResplit = Currency & {
  /**
   * Shares in cents by user id. An absent id counts as a share of 0.
   */
  oldSplits: Record<string, number>;
  newSplits: Record<string, number>;
  memberIds: string[];
  /** Whose days away caused it. */
  subjectId?: Id;
  subjectName?: Name;
  /**
   * Null or undefined leaves the reason out of the text; 0 says that the person is home every day.
   */
  subjectAwayDays?: number | null;
  expenseDescription: string;
  expenseId: string;
};

/**
 * Gives one notification per person whose share changed, since the body quotes that person's own
 * figures.
 */
export function renderExpenseResplit(input: ExpenseResplit, actor: Id): RenderedPush[] {
  const { oldSplits, newSplits } = input;
  return Object.keys({ ...oldSplits, ...newSplits })
    .filter((userId) => input.memberIds.includes(userId))
    .filter((userId) => (oldSplits[userId] ?? 0) !== (newSplits[userId] ?? 0))
    .map((userId) => {
      // Somebody new to the split reads "$0.00 → $5.00" here, whereas `renderExpenseChanged` has
      // words of its own for being added.
      const [was, is] = [oldSplits, newSplits].map((splits) =>
        money((splits[userId] ?? 0) / 100, input.currency),
      );
      // The person whose days away caused it is addressed as "You", the others read the first
      // name.
      const reason = resplitReason(input.subjectName, input.subjectAwayDays, userId === input.subjectId);
      const body = reason ? `${reason}, your share ${was} → ${is}` : `Your share ${was} → ${is}`;
      const title = `${input.expenseDescription} re-split`;
      return notification('expense.resplit', actor, title, body, `/expense-view/${input.expenseId}`, [
        userId,
      ]);
    })
    .filter(reachesSomebody);
}

export function resplitReason(
  name: Name,
  daysAway: number | null | undefined,
  isSubject: boolean,
): string | null {
  // Has to come before the comparison with 0: in JavaScript `null <= 0` is true, and an unknown
  // number of days would read as "home every day".
  if (daysAway === null || daysAway === undefined) return null;
  if (daysAway <= 0) return isSubject ? 'You’re home every day' : `${firstName(name)} home every day`;
  // 1 gives "1 day" and 3 gives "3 days"; zero and below have returned already.
  const days = `${daysAway} day${daysAway === 1 ? '' : 's'}`;
  // No full stop, because the caller goes on with a comma: "Ann away 3 days, your share $20.00 →
  // $12.00".
  return isSubject ? `You’re away ${days}` : `${firstName(name)} away ${days}`;
}

// Requests to change or delete somebody else's expense

type Request = {
  /**
   * Chooses the wording throughout: a request to delete, or else one to change.
   */
  isDelete: boolean;
  expenseDescription: string;
  expenseId: string;
  editId: string;
  groupId?: Id;
};

/**
 * The group may follow only after the edit, which is the order that the pattern for expense pages
 * in `DESTINATION_PATTERNS` accepts.
 */
const requestPath = ({ expenseId, editId, groupId }: Request) =>
  `/expense/${expenseId}?edit=${editId}${groupId ? `&group=${groupId}` : ''}`;

type EditRequested = Request & { actorName: Name; changes: Change[]; approverIds: string[] };

/**
 * `changes` is read just for a change; a request to delete names the expense and nothing else. For
 * amount and payer the body reads "“Rent” — amount and paid by. You can approve or decline it."
 */
export function renderEditRequested(input: EditRequested, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName)} wants to ${input.isDelete ? 'delete' : 'change'} an expense`;
  const body = input.isDelete
    ? `“${input.expenseDescription}” is deleted only if you approve.`
    : `“${input.expenseDescription}” — ${changeSummary(input.changes)}. You can approve or decline it.`;
  return notification('edit.requested', actor, title, body, requestPath(input), input.approverIds);
}

type EditResolved = Request & {
  /**
   * Wins over the answer: when it is set, `approved` and `actorName` are not looked at.
   */
  expired?: boolean;
  /**
   * Nothing but true reads as approved; null and a missing value both read as declined.
   */
  approved?: boolean | null;
  actorName?: Name;
  proposerId: string;
};

export function renderEditResolved(input: EditResolved, actor: Id): RenderedPush {
  const { isDelete, expenseDescription } = input;
  const path = requestPath(input);
  if (input.expired) {
    const title = isDelete ? 'Your request to delete expired' : 'Your change request expired';
    const body = `“${expenseDescription}” was settled up before anyone answered, so it stays as it was.`;
    // Goes to whoever made the request, as the answer below does.
    return notification('edit.resolved', actor, title, body, path, [input.proposerId]);
  }
  const answer = input.approved === true ? 'approved' : 'declined';
  const title = `Your ${isDelete ? 'request to delete' : 'change'} was ${answer}`;
  const asked = isDelete ? 'request to delete' : 'change to';
  const body = `${firstName(input.actorName)} ${answer} your ${asked} “${expenseDescription}”.`;
  return notification('edit.resolved', actor, title, body, path, [input.proposerId]);
}

type DeleteApproved = {
  approverName: Name;
  expenseDescription: string;
  groupPath: string;
  proposerId: string;
};

/**
 * Uses the event 'edit.resolved' and so its switch. It leads to the group instead of the request,
 * because the expense that the request was about is gone.
 */
export function renderDeleteApproved(input: DeleteApproved, actor: Id): RenderedPush {
  const title = `${firstName(input.approverName)} deleted “${input.expenseDescription}” you asked about`;
  const body = 'It’s gone from the ledger for everyone.';
  return notification('edit.resolved', actor, title, body, input.groupPath, [input.proposerId]);
}

type RequestClosed = {
  deleterName: Name;
  deleterId: Id;
  isDelete: boolean;
  expenseDescription: string;
  groupPath: string;
  proposerId: string;
};

/**
 * For a request that lost its subject: somebody deleted the expense before an answer came.
 */
export function renderRequestClosed(input: RequestClosed, actor: Id): RenderedPush {
  const title = input.isDelete ? 'Your request to delete closed' : 'Your change request closed';
  const deleter = firstName(input.deleterName);
  const body = `${deleter} deleted “${input.expenseDescription}” before anyone answered, so your request was closed.`;
  // Checked here besides the filter in `notification`, so a proposer who deleted the expense is
  // not told of it even when the actor is null or another id.
  const recipients = input.proposerId === input.deleterId ? [] : [input.proposerId];
  return notification('edit.resolved', actor, title, body, input.groupPath, recipients);
}

// Settling up

type Transfer = Currency & {
  settlementPath: string;
  /**
   * The one who pays; `toId` is the one who gets the money. `pageFor` relies on both to find the
   * other person.
   */
  fromId: string;
  toId: string;
  /** Those of the two who have left the group. */
  leftIds: string[];
};

/** A group's pages are closed to whoever has left it, the page of the other person is not. */
const pageFor = ({ settlementPath, fromId, toId, leftIds }: Transfer, reader: string) =>
  leftIds.includes(reader) ? `/user/${reader === fromId ? toId : fromId}` : settlementPath;

/**
 * Has no list of people who left, so the link goes straight to the settlement.
 */
type TransferSent = Currency & { settlementPath: string; fromName: Name; amount: number; toUserId: string };

export function renderTransferSent(input: TransferSent, actor: Id): RenderedPush {
  const amount = money(input.amount, input.currency);
  const title = `${firstName(input.fromName, 'Someone')} says they've sent your ${amount}`;
  const body = 'Tick it off once it lands in your account.';
  return notification('transfer.sent', actor, title, body, input.settlementPath, [input.toUserId]);
}

type TransferPaid = Transfer & { fromName: Name; toName: Name; amount: number };

/** The other side hears of it; both do when somebody else marked it. */
export function renderTransferPaid(input: TransferPaid, actor: Id): RenderedPush {
  const { fromId, toId } = input;
  const amount = money(input.amount, input.currency);
  const payer = firstName(input.fromName, 'Someone');
  // The payer marked it, so the receiver is told and asked to look for the money.
  if (actor === fromId) {
    // Whoever has left can't open the settle-up, so the advice is to ask the payer, and `pageFor`
    // links to that person.
    const body = input.leftIds.includes(toId)
      ? 'Not in your account yet? Ask them about it.'
      : 'Not in your account yet? Open the settle-up and tap ?.';
    const title = `${payer} paid you ${amount}`;
    return notification('transfer.paid', actor, title, body, pageFor(input, toId), [toId]);
  }
  // The receiver marked it, so the payer gets the confirmation.
  if (actor === toId) {
    const title = `${firstName(input.toName, 'Someone')} got your ${amount}`;
    const body = 'Marked as received. That one’s square.';
    return notification('transfer.paid', actor, title, body, pageFor(input, fromId), [fromId]);
  }
  // Neither of the two marked it, or the actor is unknown: both are told, in words that suit
  // either reader.
  const body = `${payer} → ${firstName(input.toName, 'someone')}: ${amount}`;
  const title = 'A transfer was marked as paid';
  // One path serves both readers, so as soon as one of them has left it falls back to the start
  // page.
  const path = input.leftIds.length ? '/' : input.settlementPath;
  return notification('transfer.paid', actor, title, body, path, [fromId, toId]);
}

type TransferFlagged = Transfer & { toName: Name; amount: number };

export function renderTransferFlagged(input: TransferFlagged, actor: Id): RenderedPush {
  const amount = money(input.amount, input.currency);
  const title = `${firstName(input.toName, 'Someone')} hasn’t got your ${amount} yet`;
  // "Paid" is tapped in the settle-up, which a payer who has left can't reach; they are told to
  // write instead.
  const next = input.leftIds.includes(input.fromId) ? 'and let them know' : 'then tap Paid again';
  const body = `They marked it as not paid. Check it went through, ${next}.`;
  return notification('transfer.flagged', actor, title, body, pageFor(input, input.fromId), [input.fromId]);
}

/**
 * `now` is the part paid at once and `iou` the part put off, both in currency units.
 */
type TransferIou = Transfer & { fromName: Name; iou: number; now: number };

export function renderTransferIou(input: TransferIou, actor: Id): RenderedPush {
  const payer = firstName(input.fromName, 'Someone');
  const later = money(input.iou, input.currency);
  // With 20 paid now and an IOU of 30 it reads "Ann paid $20.00 and owes you $30.00"; with nothing
  // paid now, "Ann will pay you $30.00 later".
  const title =
    input.now > 0
      ? `${payer} paid ${money(input.now, input.currency)} and owes you ${later}`
      : `${payer} will pay you ${later} later`;
  // Begins with a space so that the body joins up, and is empty for a receiver who has left and
  // has no settle-up to open.
  const refusal = input.leftIds.includes(input.toId) ? '' : ' Not okay? Open the settle-up and tap •••.';
  const body = `It’s an IOU on your ledger with them now.${refusal}`;
  return notification('transfer.iou', actor, title, body, pageFor(input, input.toId), [input.toId]);
}

/**
 * `left` is what remains to be paid, in currency units.
 */
type TransferLeft = Transfer & { toName: Name; left: number };

export function renderTransferIouRefused(input: TransferLeft, actor: Id): RenderedPush {
  const title = `${firstName(input.toName, 'Someone')} isn’t okay with an IOU`;
  const body = `The ${money(input.left, input.currency)} is back to pay now. Open the settle-up to pay it.`;
  return notification('transfer.iou_refused', actor, title, body, input.settlementPath, [input.fromId]);
}

export function renderTransferNudge(input: TransferLeft, actor: Id): RenderedPush {
  const left = money(input.left, input.currency);
  const title = `${firstName(input.toName, 'Someone')} sent a reminder about ${left}`;
  const body = 'Open the settle-up to pay it, or tap Paid if you already have.';
  return notification('transfer.nudge', actor, title, body, input.settlementPath, [input.fromId]);
}

type TransferReminder = TransferLeft & { tripName?: Name; period?: Name };

/**
 * Takes no actor and passes null, so the filter in `notification` leaves nobody out.
 */
export function renderTransferReminder(input: TransferReminder): RenderedPush {
  const { tripName, period } = input;
  const owed = `${firstName(input.toName, 'Someone')} ${money(input.left, input.currency)}`;
  const title = tripName ? `You still owe ${owed} for ${tripName}` : `You still owe ${owed}`;
  // The period is named just outside trips; for a trip the title already says where the debt comes
  // from.
  const origin = !tripName && period ? `From the ${period} settle-up. ` : '';
  const step = input.leftIds.includes(input.fromId) ? 'Let them know' : 'Tap Paid';
  const body = `${origin}${step} if you’ve already sent it.`;
  // With nothing left to pay the notification is still built, but has no recipients.
  const recipients = input.left > 0 ? [input.fromId] : [];
  return notification('transfer.reminder', null, title, body, pageFor(input, input.fromId), recipients);
}

type SettlementClosed = { trip?: { id: string; name: string } | null; houseMemberIds: string[] };

/**
 * With a trip it names the trip and opens its page; without one it speaks of the house and opens
 * "/settle". `houseMemberIds` are the readers in both cases.
 */
export function renderSettlementClosed({ trip, houseMemberIds }: SettlementClosed, actor: Id): RenderedPush {
  if (trip) {
    const title = `${trip.name} is settled ✓`;
    const body = 'Every transfer is done. Nice trip.';
    return notification('settlement.closed', actor, title, body, `/trip/${trip.id}`, houseMemberIds);
  }
  const body = 'A settlement period closed. Balances start fresh from today.';
  return notification('settlement.closed', actor, 'The house is all square', body, '/settle', houseMemberIds);
}

type SettlementReopened = { adminName: Name; paidCleared: number; houseMemberIds: string[] };

export function renderSettlementReopened(input: SettlementReopened, actor: Id): RenderedPush {
  const { paidCleared } = input;
  const title = `${firstName(input.adminName)} reopened the settle-up`;
  const payments = paidCleared === 1 ? '1 payment' : `${paidCleared} payments`;
  // 1 gives "1 payment marked paid was cleared. ", 3 gives "3 payments marked paid were cleared.
  // ", and 0 drops the sentence. The space at the end belongs to it, so the body starts cleanly
  // without it.
  const cleared =
    paidCleared > 0 ? `${payments} marked paid ${paidCleared === 1 ? 'was' : 'were'} cleared. ` : '';
  const body = `${cleared}Its expenses are open again — settle again to work out who pays whom.`;
  return notification('settlement.reopened', actor, title, body, '/settle', input.houseMemberIds);
}

type TripEnded = { tripName: string; tripId: string; houseMemberIds: string[] };

export function renderTripEnded(input: TripEnded, actor: Id): RenderedPush {
  const body = 'Time to settle up — open the trip to see who pays whom.';
  const path = `/trip/${input.tripId}`;
  return notification('trip.ended', actor, `${input.tripName} has ended`, body, path, input.houseMemberIds);
}

// House life and groups

type AlertPosted = { senderName: Name; body: string; alertId: string; houseMemberIds: string[] };

/**
 * The body is the sender's own text; `notification` puts it on one line and cuts it to 500
 * characters.
 */
export function renderAlertPosted(input: AlertPosted, actor: Id): RenderedPush {
  const title = `${firstName(input.senderName)} sent a house alert`;
  return notification(
    'alert.posted',
    actor,
    title,
    input.body,
    `/alert/${input.alertId}`,
    input.houseMemberIds,
  );
}

/**
 * `replaced` tells a changed meal from a first one, which the title words differently.
 */
type MealSet = { actorName: Name; replaced: boolean; description: string; houseMemberIds: string[] };

export function renderMealSet(input: MealSet, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName)} ${input.replaced ? "updated tonight's meal" : 'is cooking'}`;
  return notification('meal.set', actor, title, input.description, '/meal', input.houseMemberIds);
}

type MemberMoved = {
  actorName: Name;
  groupType: Name;
  groupId?: Id;
  houseName: string;
  /**
   * The members who are to hear of it, in a trip as well as a house.
   */
  houseMemberIds: string[];
};

/**
 * The page of a trip needs an id, so without one the path is '/house'.
 */
const memberPath = ({ groupType, groupId }: MemberMoved) =>
  groupId ? groupPath(groupType, groupId) : '/house';

export function renderMemberJoined(input: MemberMoved, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName, 'Someone')} joined the ${groupNoun(input.groupType)}`;
  const body = `Say hi — they're in ${input.houseName} now.`;
  return notification('member.joined', actor, title, body, memberPath(input), input.houseMemberIds);
}

/**
 * Says that the balances stay, because what the person paid for remains recorded after they leave.
 */
export function renderMemberLeft(input: MemberMoved, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName, 'Someone')} left the ${groupNoun(input.groupType)}`;
  const body = `They are no longer in ${input.houseName}. What they paid for stays in the books, so nobody else's balance changes.`;
  return notification('member.left', actor, title, body, memberPath(input), input.houseMemberIds);
}

type MemberRemoved = { removerName: Name; groupName: string; groupType: Name; removedUserId: string };

/**
 * Opens the start page, since the group's pages are closed to whoever is no longer in it. The
 * scope of this event is 'always', so it can't be muted.
 */
export function renderMemberRemoved(input: MemberRemoved, actor: Id): RenderedPush {
  const title = `${firstName(input.removerName, 'Someone')} removed you from ${input.groupName}`;
  const body = `You’re no longer in the ${groupNoun(input.groupType)}. What you paid for stays in the books.`;
  return notification('member.removed', actor, title, body, '/', [input.removedUserId]);
}

type CommentPosted = {
  authorName: Name;
  body: string;
  /**
   * Decides between a comment on an expense and a message in the group's chat: the words, the path
   * and the last audience depend on it.
   */
  expenseId?: Id;
  expenseDescription?: Name;
  payerId?: Id;
  groupType: Name;
  groupId: string;
  groupName: string;
  parentAuthorId?: Id;
  mentionedUserIds: string[];
  /**
   * The limit for the three audiences: a mentioned person, a parent author or a payer who is not
   * in this list gets nothing.
   */
  activeMemberIds: string[];
};

/** Nobody is told twice: a mention comes before a reply, and that before what the payer or the others hear. */
export function renderCommentPosted(input: CommentPosted, actor: Id): RenderedPush[] {
  const { expenseId, activeMemberIds, groupName } = input;
  const author = firstName(input.authorName);
  const expense = `“${input.expenseDescription ?? 'an expense'}”`;
  const chat = input.groupType === 'trip' ? `/trip/${input.groupId}?tab=comms` : '/house';
  const path = expenseId ? `/expense-view/${expenseId}` : chat;

  // Shared by the calls of `tell` below, so what one call reaches is out of bounds for the next.
  const told = new Set<Id>();
  const tell = (title: string, people: Id[]) => {
    // Duplicates within one list pass here, as the set is filled afterwards; `notification`
    // removes them.
    const reached = people.filter((id) => id && activeMemberIds.includes(id) && !told.has(id));
    for (const id of reached) told.add(id);
    return notification('comment.posted', actor, title, input.body, path, reached);
  };
  // On an expense the payer hears of it, replies included. In the chat a reply goes to nobody
  // beyond the mentioned and the parent's author, while a new message goes to the active members.
  const rest = expenseId
    ? { title: `${author} commented on ${expense}`, people: [input.payerId] }
    : { title: `${author} in ${groupName}`, people: input.parentAuthorId ? [] : activeMemberIds };
  // The order of these calls is the order of precedence, as an array is filled from first to last.
  // Somebody who is mentioned in a reply to their own comment gets the mention alone; swapping the
  // calls would change that.
  return [
    tell(
      `${author} mentioned you ${expenseId ? `on ${expense}` : `in ${groupName}`}`,
      input.mentionedUserIds,
    ),
    tell(`${author} replied to you`, [input.parentAuthorId]),
    tell(rest.title, rest.people),
  ].filter(reachesSomebody);
}

type ChecklistCommented = {
  authorName: Name;
  body: string;
  itemTitle: string;
  itemId: string;
  groupId: string;
  mentionedUserIds: string[];
  activeMemberIds: string[];
};

export function renderChecklistCommented(input: ChecklistCommented, actor: Id): RenderedPush[] {
  // Without text there is nothing to show, so not even mentioned people are told.
  if (!input.body) return [];
  const title = `${firstName(input.authorName)} mentioned you on “${input.itemTitle}”`;
  const path = `/trip/${input.groupId}?tab=checklist&item=${input.itemId}`;
  // Mentions are the whole audience here; other members don't hear of a comment on an item.
  const people = input.mentionedUserIds.filter((id) => input.activeMemberIds.includes(id));
  return [notification('checklist.commented', actor, title, input.body, path, people)].filter(
    reachesSomebody,
  );
}

type NudgeSent = Currency & {
  fromName: Name;
  /**
   * In cents, so it is divided by 100 before `money` formats it.
   */
  amountCents: number;
  groupName: string;
  groupType: Name;
  groupId: string;
  toUserId: string;
};

export function renderNudgeSent(input: NudgeSent, actor: Id): RenderedPush {
  const owed = money(input.amountCents / 100, input.currency);
  const title = `${firstName(input.fromName)} reminded you: you owe ${owed}`;
  const body = `In ${input.groupName}. Open Settle up to sort it.`;
  // A trip is settled on its own page, a house on '/settle'.
  const path = input.groupType === 'trip' ? `/trip/${input.groupId}` : '/settle';
  return notification('nudge.sent', actor, title, body, path, [input.toUserId]);
}

type GroupInvited = {
  inviterName: Name;
  groupName: string;
  groupType: Name;
  destination?: Name;
  inviteeId: string;
};

export function renderGroupInvited(input: GroupInvited, actor: Id): RenderedPush {
  const title = `${firstName(input.inviterName, 'Someone')} invited you to ${input.groupName}`;
  // Built for a house too but used just for a trip. Without a destination it reads "A trip. Accept
  // or decline in Hovi."
  const trip = `A trip${input.destination ? ` to ${input.destination}` : ''}. Accept or decline in Hovi.`;
  const body = input.groupType === 'trip' ? trip : 'Open Hovi to accept the invite.';
  return notification('group.invited', actor, title, body, '/house-invites', [input.inviteeId]);
}

/**
 * What the two events about placeholders share; `activeMemberIds` are the readers, less the actor.
 */
type PlaceholderMoved = { groupType: Name; groupId: string; activeMemberIds: string[] };

export function renderPlaceholderAbsorbed(
  input: PlaceholderMoved & { absorberName: Name; placeholderName: Name },
  actor: Id,
): RenderedPush {
  const absorber = firstName(input.absorberName, 'Someone');
  // The fallback opens the body and ends the title, so it has to read well in both places.
  const guest = firstName(input.placeholderName, 'A guest');
  const body = `${guest} isn't joining on Hovi, so what was logged against them is ${absorber}'s now.`;
  const path = groupPath(input.groupType, input.groupId);
  const title = `${absorber} is covering ${guest}`;
  return notification('placeholder.absorbed', actor, title, body, path, input.activeMemberIds);
}

/**
 * Names the claimant but not the placeholder, which the input doesn't carry.
 */
export function renderPlaceholderClaimed(
  input: PlaceholderMoved & { claimantName: Name },
  actor: Id,
): RenderedPush {
  const title = `${firstName(input.claimantName, 'Someone')} is here`;
  const body = "They claimed a placeholder's spot. What was logged against it is theirs now.";
  const path = groupPath(input.groupType, input.groupId);
  return notification('placeholder.claimed', actor, title, body, path, input.activeMemberIds);
}

// Friends and shared ledgers

/** By the kind of the entry as its writer recorded it. */
const FRIEND_ENTRY_TITLES = {
  they_owe: 'recorded that you owe them',
  i_owe: 'recorded that they owe you',
  they_paid: 'recorded a payment from you',
  i_paid: 'recorded a payment to you',
};

type FriendLine = Currency & {
  actorName: Name;
  /**
   * In currency units, unlike the `amountCents` of `LedgerReminded`.
   */
  amount: number;
  /** The recipient's own ledger row for the actor. */
  theirFriendId: string;
  recipientId: string;
};

export function renderFriendEntry(
  input: FriendLine & { kind: keyof typeof FRIEND_ENTRY_TITLES; note?: Name },
  actor: Id,
): RenderedPush {
  // The kind is seen from the writer's side and the title turns it round for the reader:
  // 'they_owe' becomes "recorded that you owe them".
  const title = `${firstName(input.actorName, 'A friend')} ${FRIEND_ENTRY_TITLES[input.kind]}`;
  // Carries its own dash, so a missing or empty note leaves no trace in the body.
  const note = input.note ? ` — ${input.note}` : '';
  const body = `${money(input.amount, input.currency)}${note}. Open your ledger with them to check it.`;
  return notification('friend.entry', actor, title, body, `/friend/${input.theirFriendId}`, [
    input.recipientId,
  ]);
}

/**
 * Leads to the recipient's own row, as `renderFriendEntry` does, because the two people don't
 * share one id for the ledger.
 */
export function renderFriendSplit(input: FriendLine & { description: string }, actor: Id): RenderedPush {
  const title = `${firstName(input.actorName, 'A friend')} split a bill with you`;
  const body = `${input.description} — ${money(input.amount, input.currency)}`;
  return notification('friend.split', actor, title, body, `/friend/${input.theirFriendId}`, [
    input.recipientId,
  ]);
}

/**
 * Fills the part of the body before the dot, so a blank username needs words in its place. The
 * name is trimmed before the @ is added.
 */
const handle = (username: Name) => (username?.trim() ? `@${username.trim()}` : 'No username yet');

type FriendRequested = {
  requesterName: Name;
  requesterUsername: Name;
  requesterId: string;
  addresseeId: string;
};

/**
 * Opens the page of the person who asks, while a ledger invite leads to the People screen.
 */
export function renderFriendRequested(input: FriendRequested, actor: Id): RenderedPush {
  const title = `${firstName(input.requesterName, 'Someone')} wants to be friends`;
  const body = `${handle(input.requesterUsername)} · Accept or ignore on your People screen.`;
  return notification('friend.requested', actor, title, body, `/user/${input.requesterId}`, [
    input.addresseeId,
  ]);
}

type FriendAccepted = { accepterName: Name; addresseeId: string; requesterId: string };

export function renderFriendAccepted(input: FriendAccepted, actor: Id): RenderedPush {
  const title = `${firstName(input.accepterName, 'Someone')} accepted your request`;
  // The addressee of the request is the one who accepted, so the requester lands on that person's
  // page.
  const path = `/user/${input.addresseeId}`;
  return notification('friend.accepted', actor, title, "You're friends on Hovi now.", path, [
    input.requesterId,
  ]);
}

type LedgerInvited = { inviterName: Name; inviterUsername: Name; inviteeId: Id };

export function renderLedgerInvited(input: LedgerInvited, actor: Id): RenderedPush {
  const title = `${firstName(input.inviterName, 'Someone')} wants to share a ledger with you`;
  const body = `${handle(input.inviterUsername)} · Accept or decline on your People screen.`;
  return notification('ledger.invited', actor, title, body, '/people', [input.inviteeId]);
}

type LedgerAccepted = { accepterName: Name; inviterFriendId: string; inviterId: string };

export function renderLedgerAccepted(input: LedgerAccepted, actor: Id): RenderedPush {
  const title = `${firstName(input.accepterName, 'Someone')} accepted your ledger invite`;
  // The reader is the inviter, so the path takes the inviter's id for this friend and not the
  // accepter's.
  const path = `/friend/${input.inviterFriendId}`;
  return notification('ledger.accepted', actor, title, 'You both see every line now.', path, [
    input.inviterId,
  ]);
}

type LedgerUnlinked = { reason: Name; actorName: Name; recipientFriendId?: Id; recipientId: string };

export function renderLedgerUnlinked(input: LedgerUnlinked, actor: Id): RenderedPush {
  // Another reason, or none, reads as an unlinking by the actor.
  const deleted = input.reason === 'account_deleted';
  // After a deletion the title names nobody and `actorName` is not read.
  const title = deleted
    ? 'A friend deleted their Hovi account'
    : `${firstName(input.actorName, 'A friend')} unlinked your shared ledger`;
  const body = deleted ? 'Your ledger with them is private now.' : 'Your record is now private.';
  // Without a row of the recipient's there is no page to open; the message is still sent, with a
  // null path.
  const path = input.recipientFriendId ? `/friend/${input.recipientFriendId}` : null;
  return notification('ledger.unlinked', actor, title, body, path, [input.recipientId]);
}

type LedgerReminded = Currency & {
  fromName: Name;
  amountCents: number;
  fromUserId: string;
  toUserId: string;
};

/**
 * The input has no ledger row, so it leads to the page of the person who sent the reminder. 1250
 * cents read as "you owe $12.50".
 */
export function renderLedgerReminded(input: LedgerReminded, actor: Id): RenderedPush {
  const owed = money(input.amountCents / 100, input.currency);
  const title = `${firstName(input.fromName, 'A friend')} reminded you: you owe ${owed}`;
  const body = 'Open your ledger with them to settle up.';
  return notification('ledger.reminded', actor, title, body, `/user/${input.fromUserId}`, [input.toUserId]);
}
