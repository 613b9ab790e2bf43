import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import type { Row } from '@/database';

/** Taking turns, or everybody their own days of the week. */
export type RosterMode = RosterRecord['mode'];
/** How often the turn moves on. */
export type Cadence = RosterRecord['cadence'];

/**
 * A chore of the house that its people share. `icon` is a kind of chore, and an emoji in old ones; `rotation` is the order
 * of the turns, and `anchor_date` the first day of the first one.
 */
export type RosterRecord = Row<'rosters'>;

/** Says that a duty is done: of a day, or of a turn. */
export type RosterCompletionRecord = Pick<
  Row<'roster_completions'>,
  'id' | 'roster_id' | 'period_index' | 'completed_by'
>;

export type NewRosterInput = {
  houseId: string;
  name: string;
  icon: string;
  mode: RosterMode;
  cadence: Cadence;
  weekdayAssignments: Record<string, number[]>;
  rotation: string[];
  anchorDate: string;
};

const rosters = () => supabase.from('rosters');
const completions = () => supabase.from('roster_completions');

/** The rosters in use, the oldest first. */
export async function fetchRosters(houseId: string): Promise<RosterRecord[]> {
  const inUse = rosters().select('*').eq('house_id', houseId).eq('active', true);
  return (await inUse.order('created_at').throwOnError()).data;
}

export async function fetchRosterCompletions(
  rosterIds: readonly string[],
): Promise<RosterCompletionRecord[]> {
  if (!rosterIds.length) return [];
  // An answer has its limit; of years of marks the present ones come first.
  const latest = completions()
    .select('*')
    .in('roster_id', rosterIds)
    .order('created_at', { ascending: false });
  return (await latest.throwOnError()).data;
}

/** Also finds a roster that has been removed. */
export async function fetchRoster(houseId: string, id: string): Promise<RosterRecord | null> {
  const { data } = await rosters()
    .select('*')
    .eq('id', id)
    .eq('house_id', houseId)
    .maybeSingle()
    .throwOnError();
  return data;
}

export async function createRoster(input: NewRosterInput): Promise<void> {
  await insertOnce('rosters', {
    house_id: input.houseId,
    name: input.name,
    icon: input.icon,
    mode: input.mode,
    cadence: input.cadence,
    weekday_assignments: input.weekdayAssignments,
    rotation: input.rotation,
    anchor_date: input.anchorDate,
  });
  dataChanged();
}

/** Takes a roster out of use; what was done stays noted. */
export async function deactivateRoster(id: string): Promise<void> {
  await twice(() => rosters().update({ active: false }).eq('id', id).throwOnError());
  dataChanged();
}

export async function tickRoster(rosterId: string, periodIndex: number, userId: string): Promise<void> {
  const done = { roster_id: rosterId, period_index: periodIndex, completed_by: userId };
  await twice(async () => {
    const { error } = await completions().insert(done);
    // Somebody else was quicker, or the first answer got lost: it is done.
    if (error && error.code !== '23505') throw error;
  });
  dataChanged();
}

export async function untickRoster(completionId: string): Promise<void> {
  await twice(() => completions().delete().eq('id', completionId).throwOnError());
  dataChanged();
}
