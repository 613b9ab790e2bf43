import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';

/** Taking turns, or everybody their own days of the week. */
export type RosterMode = 'rotation' | 'weekdays';
/** How often the turn moves on. */
export type Cadence = 'daily' | 'every_other_day' | 'weekly' | 'fortnightly' | 'monthly';

/** A chore of the house that its people share. */
export type RosterRecord = {
  id: string;
  house_id: string;
  name: string;
  /** A kind of chore; an emoji in old ones. */
  icon: string;
  mode: RosterMode;
  cadence: Cadence;
  /** Each person's days, 0 for Monday to 6 for Sunday. */
  weekday_assignments: Record<string, number[]>;
  /** The order of the turns. */
  rotation: string[];
  /** The first day of the first turn. */
  anchor_date: string;
  active: boolean;
  created_at: string;
};

/** Says that a duty is done: of a day, or of a turn. */
export type RosterCompletionRecord = {
  id: string;
  roster_id: string;
  period_index: number;
  completed_by: string;
};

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
