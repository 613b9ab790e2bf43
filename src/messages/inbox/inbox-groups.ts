/*
 * Pure rules for the inbox list: which chips appear, which rows a chip lets through, how many rows
 * show and how the unread count is worded. The chips and the filter both ask `inboxGroup` for a
 * row's group, so a chip from `availableGroups` has at least one row behind it in the same list.
 */
import { railBadge } from '@/shell/tabs/rail-rules';
import type { IconName } from '@/ui/icons/icon';

export type InboxGroup = 'money' | 'comments' | 'house' | 'hovi';

/** The chips above the list, in their order. */
const INBOX_GROUPS: readonly { key: InboxGroup; label: string; icon: IconName }[] = [
  { key: 'money', label: 'Money', icon: 'cash-outline' },
  { key: 'comments', label: 'Comments', icon: 'chatbubbles-outline' },
  { key: 'house', label: 'House', icon: 'home-outline' },
  { key: 'hovi', label: 'From Hovi', icon: 'megaphone-outline' },
];
export const INBOX_ALL_ICON: IconName = 'reorder-three-outline';
/** Rows shown at a time. */
export const INBOX_PAGE = 10;

const GROUP_OF: Readonly<Record<string, InboxGroup>> = {
  expenses: 'money',
  approvals: 'money',
  settlements: 'money',
  nudges: 'money',
  reminders: 'money',
  comments: 'comments',
  alerts: 'house',
  house: 'house',
  meal: 'house',
  roster: 'house',
  invite: 'house',
  announcement: 'hovi',
  news: 'hovi',
};

type Row = { kind: string };

/** Rows of some kinds belong to no group and stand under "All" alone. */
const inboxGroup = (kind: string): InboxGroup | null =>
  Object.hasOwn(GROUP_OF, kind) ? GROUP_OF[kind]! : null;

/**
 * Goes through the groups and not the rows, so the order of the chips stays fixed however the rows
 * are sorted.
 */
export const availableGroups = (rows: readonly Row[]) =>
  INBOX_GROUPS.filter(({ key }) => rows.some(({ kind }) => inboxGroup(kind) === key));

/**
 * Null stands for "All" and hands back the same array, not a copy.
 */
export const filterInbox = <T extends Row>(rows: readonly T[], group: InboxGroup | null): readonly T[] =>
  group ? rows.filter(({ kind }) => inboxGroup(kind) === group) : rows;

/**
 * The floor at 0 matters on the last page: 23 rows with a size of 30 would otherwise leave -7.
 */
export const visibleInbox = <T>(rows: readonly T[], size = INBOX_PAGE) => ({
  visible: rows.slice(0, size),
  remaining: Math.max(0, rows.length - size),
});

export function inboxSummary(unread: number): string {
  if (unread === 0) return 'You are up to date.';
  return unread === 1 ? 'One thing you have not seen.' : `${railBadge(unread)} things you have not seen.`;
}
