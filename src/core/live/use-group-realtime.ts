import { useEffect, useRef } from 'react';
import { supabase } from '@/core/backend/client';
import { createBurstWindow } from './burst-window';

/** The column of each table that names the group. */
const GROUP_COLUMNS = {
  expenses: 'house_id',
  house_members: 'house_id',
  settlements: 'house_id',
  expense_comments: 'house_id',
  houses: 'id',
  house_invites: 'house_id',
  member_photos: 'house_id',
  shopping_items: 'house_id',
  checklist_items: 'group_id',
} as const;
type LiveTable = keyof typeof GROUP_COLUMNS;

const PAGE_TABLES: readonly LiveTable[] = [
  'expenses',
  'house_members',
  'settlements',
  'expense_comments',
  'houses',
  'house_invites',
  'member_photos',
];

/** A change of one of the group's rows; of a deleted row only the key is known. */
export type GroupChangeEvent = {
  table: LiveTable;
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  row: Record<string, unknown>;
};

let subscriptions = 0;

/**
 * Hears each change as it comes, or those of a burst together. `onJoined`: from now on nothing is missed; what has
 * changed since the screen loaded has to be loaded.
 */
type Handler =
  | ((event: GroupChangeEvent) => void)
  | { onBurst: (events: GroupChangeEvent[]) => void; onJoined: () => void };

/** Follows all that changes in a group, the user's own changes included, while the screen is there. */
export function useGroupRealtime(
  groupId: string | null | undefined,
  handler: Handler,
  enabled = true,
  prefix = 'group',
  tables = PAGE_TABLES,
): void {
  const latest = useRef(handler);
  useEffect(() => {
    latest.current = handler;
  });

  useEffect(() => {
    if (!groupId || !enabled) return;
    const burst = createBurstWindow<GroupChangeEvent>((events) => {
      const current = latest.current;
      if (typeof current === 'function') events.forEach(current);
      else current.onBurst(events);
    });
    // Two pages of one group may be open: asked for a name that it knows, the client answers the first page's channel.
    subscriptions += 1;
    const channel = supabase.channel(`${prefix}:${groupId}:${subscriptions}`);
    for (const table of tables) {
      const filter = `${GROUP_COLUMNS[table]}=eq.${groupId}`;
      channel.on('postgres_changes', { event: '*', schema: 'public', table, filter }, (change) => {
        const type = change.eventType;
        const event = { table, type, row: type === 'DELETE' ? change.old : change.new };
        if (typeof latest.current === 'function') latest.current(event);
        else burst.push(event);
      });
    }
    channel.subscribe((status) => {
      if (status === 'SUBSCRIBED' && typeof latest.current !== 'function') latest.current.onJoined();
    });
    return () => {
      burst.cancel();
      void supabase.removeChannel(channel);
    };
  }, [groupId, enabled, prefix, tables]);
}

/** Loads a list anew whenever somebody changes it, while its screen is there. */
export const useLiveList = (tables: readonly LiveTable[], groupId: string, refresh: () => Promise<void>) =>
  useGroupRealtime(groupId, { onBurst: refresh, onJoined: refresh }, true, 'list', tables);
