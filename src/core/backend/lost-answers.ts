import type { SupabaseClient } from '@supabase/supabase-js';
import { codeOf, provesNothingChanged } from '@/core/problems';
import { whenSessionEnds } from '@/core/session/session-end';
import { settleWithin } from '@/core/settle-within';
import type { NewRow, Row, TableName } from '@/database';
import { supabase } from './client';
import { newRecordId } from './record-id';
import { twice } from './twice';

/** So long a repeated text is taken for another try; later it is a new one. */
const RETRY_MS = 3_600_000;

/** Somebody waits to hear whether it has failed. */
const LOOK_MS = 5000;

/** Ids under which something may be stored, since the answer got lost; by what was sent. */
const unanswered = new Map<string, { id: string; at: number }>();

/** The same by the form that it was sent from. */
const perhapsStored = new WeakMap<object, string>();

/** Steps whose answer got lost. */
const perhapsDone = new Set<string>();

whenSessionEnds(() => {
  unanswered.clear();
  perhapsDone.clear();
});

/** Where something is written that may be changed before the next try, and how what a try has stored is taken back. */
export type Writing = {
  form: object;
  takeBack: (id: string) => Promise<unknown>;
  /** The refusal of `takeBack` when there is nothing to take back. */
  nothingThere: string;
};

/**
 * Saves something new under an id made here. When the answer gets lost, the next try with the same content goes out
 * under the same id, so that nothing is stored twice. `content` must name the user or the group too. Other content from
 * the same form takes the place of what an earlier try from there may have stored.
 */
export async function underKeptId<Saved>(
  content: unknown,
  save: (id: string) => PromiseLike<Saved>,
  writing?: Writing,
): Promise<Saved> {
  const key = JSON.stringify(content);
  const earlier = unanswered.get(key);
  const id = earlier && Date.now() - earlier.at < RETRY_MS ? earlier.id : newRecordId();
  const replaced = writing && perhapsStored.get(writing.form);
  if (replaced && replaced !== id) {
    // Before the answer, which may get lost: under this id there may be nothing any more.
    forgetId(replaced);
    await writing.takeBack(replaced).catch((error) => {
      if (codeOf(error) !== writing.nothingThere) throw error;
    });
    perhapsStored.delete(writing.form);
  }
  // Taken out while it is on its way: the same text sent twice at once is meant twice.
  unanswered.delete(key);
  try {
    const saved = await save(id);
    if (writing) perhapsStored.delete(writing.form);
    return saved;
  } catch (error) {
    // A refusal says nothing about an earlier try, unless it is that the id is taken.
    const taken = codeOf(error) === '23505';
    if (!provesNothingChanged(error) || (earlier && !taken)) {
      unanswered.set(key, { id, at: Date.now() });
      if (writing) perhapsStored.set(writing.form, id);
    }
    throw error;
  }
}

/** The next try with this content goes out under an id that an earlier run of the app has made for it. */
export const keepId = (content: unknown, id: string): void =>
  void unanswered.set(JSON.stringify(content), { id, at: Date.now() });

/** The same content sent again is something new. */
function forgetId(id: string): void {
  for (const [key, kept] of unanswered) {
    if (kept.id === id) unanswered.delete(key);
  }
}

/** Whether an insert failed because an earlier try under the same id was stored. */
export function isStoredAlready(error: unknown): boolean {
  const { code, message = '' } = (error ?? {}) as { code?: string; message?: string };
  return code === '23505' && (!message.includes('unique constraint') || message.includes('_pkey"'));
}

/** For a save that has failed: what `look` finds of it, when only the answer got lost; else the failure is thrown. */
async function storedAfterAll<Found>(
  failure: unknown,
  look: () => PromiseLike<{ data: Found | null; error: unknown }>,
): Promise<Found> {
  if (provesNothingChanged(failure) && !isStoredAlready(failure)) throw failure;
  const unseen = { data: null, error: new TypeError('Network request timed out') };
  const { data, error } = await settleWithin(Promise.resolve(look()), LOOK_MS, unseen);
  if (!data) throw error ?? failure;
  return data;
}

/**
 * Adds one row and answers it as stored; also when an earlier try with the same values was, whose answer got lost. The
 * values may hold an id that the caller keeps.
 */
export const insertOnce = <Name extends TableName, Columns extends '*' | 'id' = '*'>(
  table: Name,
  values: NewRow<Name>,
  columns = '*' as Columns,
  writing?: Writing,
): Promise<Columns extends 'id' ? { id: string } : Row<Name>> =>
  underKeptId(
    [table, values],
    (made) =>
      twice(async () => {
        const row = { id: made, ...values };
        // Of one table among all, the client can't tell the columns.
        const rows = () => (supabase as SupabaseClient).from(table);
        type Stored = Columns extends 'id' ? { id: string } : Row<Name>;
        const { data, error } = await rows().insert(row).select(columns).single<Stored>();
        if (!error) return data;
        return storedAfterAll(error, () => rows().select(columns).eq('id', row.id).maybeSingle<Stored>());
      }),
    writing,
  );

/** Changes one row; also succeeds when the row shows the change, whose answer got lost. */
export const changeOnce = <Name extends TableName>(
  table: Name,
  id: string,
  change: Partial<Row<Name>>,
): Promise<void> =>
  twice(async () => {
    const rows = () => (supabase as SupabaseClient).from(table);
    const { error } = await rows()
      .update(change as object)
      .eq('id', id);
    if (!error) return;
    await storedAfterAll(error, () =>
      Object.entries(change)
        .reduce(
          (same, [column, value]) => same.filter(column, value === null ? 'is' : 'eq', value),
          rows().select('id').eq('id', id),
        )
        .maybeSingle(),
    );
  });

/**
 * Runs a step that can be done only once. Repeated after a lost answer, which happens by itself once, it is refused with
 * one of these codes when it had been done the first time: then it counts as done, and there is no answer. `step` must
 * name what is done, and to what.
 */
export const doneOnce = <Answer>(
  step: string,
  refusals: readonly string[],
  run: () => PromiseLike<Answer>,
): Promise<Answer | null> => twice(() => tryOnce(step, refusals, run));

async function tryOnce<Answer>(
  step: string,
  refusals: readonly string[],
  run: () => PromiseLike<Answer>,
): Promise<Answer | null> {
  const repeated = perhapsDone.delete(step);
  try {
    return await run();
  } catch (error) {
    if (repeated && refusals.includes(codeOf(error))) return null;
    if (repeated || !provesNothingChanged(error)) perhapsDone.add(step);
    throw error;
  }
}
