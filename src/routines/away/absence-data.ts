import { allRows } from '@/core/backend/all-rows';
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { errorWords } from '@/core/error-words';
import { isRefusal, WordedError } from '@/core/problems';
import type { Row } from '@/database';
import { todayStr } from '@/money/dates';
import { awayEndsOnOrAfter, settledPart } from '@/money/days-away';
import type { AbsenceRange } from '@/money/resplit-by-days';

/** One person's time away from the house; a missing end means that nobody knows yet when they are back. */
export type AbsenceRecord = Row<'absences'>;

type EndedRange = AbsenceRange & { away_end: string };

export type AwayLog = {
  /** Those that began last come first. */
  absences: AbsenceRecord[];
  /** The last day of the latest closed settle-up: days up to it don't move any more. */
  lockedThrough: string | null;
};

const absences = () => supabase.from('absences');

export async function fetchAwayLog(houseId: string): Promise<AwayLog> {
  const [rows, lockedThrough] = await Promise.all([
    allRows<AbsenceRecord>((from, to) =>
      absences()
        .select('*')
        .eq('house_id', houseId)
        .order('away_start', { ascending: false })
        .order('id')
        .range(from, to)
        .throwOnError(),
    ),
    fetchLockedThrough(houseId),
  ]);
  return { absences: rows, lockedThrough };
}

export async function isAwayToday(houseId: string, userId: string): Promise<boolean> {
  const today = todayStr();
  const { count } = await absences()
    .select('id', { count: 'exact', head: true })
    .eq('house_id', houseId)
    .eq('user_id', userId)
    .lte('away_start', today)
    .or(awayEndsOnOrAfter(today))
    .throwOnError();
  return (count ?? 0) > 0;
}

async function fetchLockedThrough(houseId: string): Promise<string | null> {
  const { data } = await supabase
    .from('settlements')
    .select('end_date')
    .eq('house_id', houseId)
    .eq('status', 'closed')
    .order('end_date', { ascending: false })
    .limit(1)
    .maybeSingle<{ end_date: string }>()
    .throwOnError();
  return data?.end_date ?? null;
}

/** The person's absence without an end, of which there is one at most. */
export const openAbsenceOf = (
  all: readonly AbsenceRecord[],
  userId: string,
  skip?: string,
): AbsenceRecord | null =>
  all.find(({ id, user_id, away_end }) => user_id === userId && away_end === null && id !== skip) ?? null;

/** How much of an absence lies in closed settle-ups. */
export const settledPartOf = ({ away_start, away_end }: AbsenceRange, lockedThrough: string | null) =>
  settledPart({ start: away_start, end: away_end }, lockedThrough);

export const logAbsence = (houseId: string, writerId: string, range: AbsenceRange): Promise<AbsenceRecord> =>
  write(() => insertOnce('absences', { house_id: houseId, created_by: writerId, ...daysOf(range) }));

/** Gives an absence other days or another person. Its settled days stay in a row of their own. */
export const changeAbsence = (
  absence: AbsenceRecord,
  range: AbsenceRange,
  lockedThrough: string | null,
): Promise<void> =>
  write(async () => {
    if (settledPartOf(absence, lockedThrough) !== 'prefix') return update(absence, daysOf(range));
    // One step for the backend: days must not get lost between cutting the old row and adding the new one.
    await twice(() =>
      ask('change_absence', {
        p_absence: absence.id,
        p_locked_through: lockedThrough,
        p_user: range.user_id,
        p_start: range.away_start,
        p_end: range.away_end,
        p_seen: absence.updated_at,
      }),
    );
  });

/** Ends an open absence, at the earliest with the last settled day; answers the days as they stand then. */
export const endAbsence = (
  absence: AbsenceRecord,
  lastDay: string,
  lockedThrough: string | null,
): Promise<EndedRange> =>
  write(async () => {
    const reachesBack =
      lockedThrough !== null && lastDay < lockedThrough && absence.away_start <= lockedThrough;
    const away_end = reachesBack ? lockedThrough : lastDay;
    await update(absence, { away_end });
    return { ...daysOf(absence), away_end };
  });

/** Takes back an end, unless a settle-up or somebody else has relied on it or moved it since. */
export async function reopenAbsence(
  absence: EndedRange & Pick<AbsenceRecord, 'id' | 'house_id'>,
): Promise<AbsenceRange> {
  const { id, house_id, away_end } = absence;
  const lockedThrough = await fetchLockedThrough(house_id);
  if (lockedThrough && lockedThrough > away_end) {
    throw refused('A settle-up has closed since, so this absence stays ended.');
  }
  return write(async () => {
    const { data } = await twice(() =>
      absences()
        .update({ away_end: null, updated_at: new Date().toISOString() })
        .eq('id', id)
        .eq('away_end', away_end)
        .select('id')
        .throwOnError(),
    );
    // Open again already: an earlier try was saved, and only its answer got lost.
    if (!data.length && (await stored(id))?.away_end !== null) {
      throw refused('This absence has changed since, so it stays as it is.');
    }
    return daysOf({ ...absence, away_end: null });
  });
}

/** Deletes an absence but for its settled days; answers what is left of it. */
export const removeAbsence = (
  absence: AbsenceRecord,
  lockedThrough: string | null,
): Promise<AbsenceRange | null> =>
  write(async () => {
    if (settledPartOf(absence, lockedThrough) === 'prefix') {
      await update(absence, { away_end: lockedThrough });
      return daysOf({ ...absence, away_end: lockedThrough });
    }
    const { id, updated_at } = absence;
    const { data } = await twice(() =>
      absences().delete().eq('id', id).eq('updated_at', updated_at).select('id').throwOnError(),
    );
    if (!data.length && (await stored(id))) throw refused(CHANGED);
    return null;
  });

const CHANGED = 'This absence has changed meanwhile. Look at it again first.';

const daysOf = ({ user_id, away_start, away_end }: AbsenceRange): AbsenceRange => ({
  user_id,
  away_start,
  away_end,
});

/** Changes an absence as the user has it before them: what a housemate has made of it since is not taken back. */
async function update({ id, updated_at }: AbsenceRecord, change: Partial<AbsenceRange>): Promise<void> {
  const { data } = await twice(() =>
    absences()
      .update({ ...change, updated_at: new Date().toISOString() })
      .eq('id', id)
      .eq('updated_at', updated_at)
      .select('id')
      .throwOnError(),
  );
  if (data.length) return;
  const now = await stored(id);
  if (!now) throw refused('This absence has been deleted.');
  const columns = Object.keys(change) as (keyof AbsenceRange)[];
  // The same days: an earlier try was saved, and only its answer got lost.
  if (columns.some((column) => now[column] !== change[column])) {
    throw refused(CHANGED);
  }
}

const stored = async (id: string): Promise<AbsenceRecord | null> =>
  (await absences().select('*').eq('id', id).maybeSingle<AbsenceRecord>().throwOnError()).data;

/** A refusal of the phone's own: the same step would be refused again. */
const refused = (sentence: string) => new WordedError(sentence, { code: 'WA001', message: sentence });

const wordsFor = errorWords(
  { '23505': 'That person is already away with no return date. End that absence first.' },
  'That didn’t work. Try again.',
);

/** Runs a write, tells the screens what came of it, and throws the sentence to show when it fails. */
async function write<Result>(step: () => Promise<Result>): Promise<Result> {
  try {
    const result = await step();
    dataChanged();
    return result;
  } catch (error) {
    // What was refused no longer fits what there is: the screens show that now.
    if (isRefusal(error)) dataChanged();
    throw new WordedError(wordsFor(error), error);
  }
}
