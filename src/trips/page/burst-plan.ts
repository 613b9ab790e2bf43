import type { GroupChangeEvent } from '@/core/live/use-group-realtime';

type BurstPlan = {
  /** The page's expenses and invitations are to be loaded anew. */
  refetch: boolean;
  /** The trip's talk may have something new. */
  comms: boolean;
  /** The trip or its people have changed. */
  group: boolean;
  /** The last expense that somebody else has added. */
  added: Record<string, unknown> | null;
};

/** What a burst of changes asks of the trip's page. */
export const tripBurstPlan = (events: readonly GroupChangeEvent[], me: string): BurstPlan => ({
  refetch: events.some(({ table }) => table !== 'expense_comments'),
  comms: events.some(
    ({ table, type }) => table === 'expense_comments' || (table === 'expenses' && type !== 'INSERT'),
  ),
  group: events.some(({ table }) => table === 'house_members' || table === 'houses'),
  added:
    events.findLast(
      ({ table, type, row }) => table === 'expenses' && type === 'INSERT' && row.created_by !== me,
    )?.row ?? null,
});
