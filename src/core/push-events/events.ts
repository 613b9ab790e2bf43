/** "house": the switch of that kind in the group; "profile": a switch of the account; "always": cannot be muted. */
export type Scope = 'house' | 'profile' | 'always';

/**
 * Both the literal types and the key set matter here: "as const" keeps each kind and scope as a
 * literal, and "satisfies" checks every entry without widening the keys to string, which a plain
 * Record annotation would do. Scope belongs to the event and can't be worked out from kind:
 * 'ledger.reminded' and 'ledger.unlinked' share kind 'friends', yet the first is 'profile' and the
 * second 'always'.
 */
export const EVENT_SHAPE = {
  'expense.created': { kind: 'expenses', scope: 'house' },
  'expense.changed': { kind: 'expenses', scope: 'house' },
  'expense.category': { kind: 'approvals', scope: 'house' },
  'expense.resplit': { kind: 'expenses', scope: 'house' },
  'edit.requested': { kind: 'approvals', scope: 'house' },
  'edit.resolved': { kind: 'approvals', scope: 'house' },
  'late_join.requested': { kind: 'approvals', scope: 'house' },
  'late_join.answered': { kind: 'approvals', scope: 'house' },
  'late_join.added': { kind: 'expenses', scope: 'house' },
  'transfer.sent': { kind: 'settlements', scope: 'house' },
  'transfer.paid': { kind: 'settlements', scope: 'house' },
  'transfer.flagged': { kind: 'settlements', scope: 'house' },
  'transfer.iou': { kind: 'settlements', scope: 'house' },
  'transfer.iou_refused': { kind: 'settlements', scope: 'house' },
  'transfer.nudge': { kind: 'nudges', scope: 'house' },
  'transfer.reminder': { kind: 'reminders', scope: 'house' },
  'settlement.locked': { kind: 'settlements', scope: 'house' },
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

/**
 * Derived from the table, so adding or removing an entry there changes this union too.
 */
export type NotifyEvent = keyof typeof EVENT_SHAPE;

/**
 * Object.keys is typed as string[], hence the cast; the order is that of the table.
 */
export const NOTIFY_EVENTS = Object.keys(EVENT_SHAPE) as NotifyEvent[];

export function isNotifyEvent(value: unknown): value is NotifyEvent {
  // Object.hasOwn ignores inherited names, so 'toString' is rejected, whereas the "in" operator
  // would accept it.
  return typeof value === 'string' && Object.hasOwn(EVENT_SHAPE, value);
}

/**
 * Lists lowercase letters only; uppercase ids match through the 'i' flag of the patterns that
 * embed this.
 */
const ID = '[0-9a-f-]{36}';

/**
 * Each pattern is anchored at both ends, so an extra parameter or a trailing slash fails. Query
 * order is fixed too: /expense/ID?edit=ID&group=ID matches, but group without edit does not. The
 * optional group in the first pattern lets "/" through.
 */
const DESTINATION_PATTERNS = [
  /^\/(inbox|house|settle|meal|house-invites|roster|people|profile)?$/,
  new RegExp(`^/(settle\\?|trip-settle\\?group=${ID}&)settlement=${ID}$`, 'i'),
  new RegExp(`^/(alert|user|friend|chat|announcement)/${ID}$`, 'i'),
  new RegExp(`^/expense/${ID}(\\?edit=${ID}(&group=${ID})?)?$`, 'i'),
  new RegExp(`^/expense-view/${ID}(\\?history=${ID})?$`, 'i'),
  new RegExp(`^/trip/${ID}(\\?tab=comms|\\?tab=checklist&item=${ID})?$`, 'i'),
];

/** Whether a notification may open this path. */
export function isKnownDestination(path: unknown): path is string {
  // The type check comes first because test() converts its argument to a string, so an array such
  // as ['/inbox'] would otherwise match.
  return typeof path === 'string' && DESTINATION_PATTERNS.some((pattern) => pattern.test(path));
}

/** One changed field of an expense. */
export type Change = { field: string };

/**
 * Any field not listed here counts as worth announcing, so ['photo', 'amount'] gives true, while
 * ['photo'] or an empty list gives false.
 */
const QUIET_FIELDS = ['photo', 'category'];

/** A new photo or category alone changes nobody's balance. */
export const worthAnnouncing = (changes: Change[]) =>
  changes.some(({ field }) => !QUIET_FIELDS.includes(field));
