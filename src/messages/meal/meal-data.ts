/*
 * Reads and writes a house's meal for a day, and finds its cooking roster. The writes run inside
 * `twice`, so a step has to bear being repeated: `setMeal` looks up the row before it writes, and
 * `clearMeal` deletes by id.
 */
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { WordedError } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import type { Row } from '@/database';
import { todayStr } from '@/money/dates';
import type { RosterRecord } from '@/routines/rosters';

/** What a house cooks on one day; `updated_by` is null until somebody changes it. */
export type HouseMealRecord = Row<'house_meals'>;

const meals = () => supabase.from('house_meals');

/**
 * Null where the day has no meal. `maybeSingle` counts on at most one row for a house and day.
 */
export async function fetchMeal(houseId: string, day = todayStr()): Promise<HouseMealRecord | null> {
  const { data } = await meals().select('*').eq('house_id', houseId).eq('meal_date', day).maybeSingle();
  return data;
}

export async function setMeal(
  houseId: string,
  userId: string,
  text: string,
  day = todayStr(),
): Promise<HouseMealRecord> {
  // Spaces alone count as empty and are refused before anything is sent.
  const description = text.trim();
  if (!description) throw new WordedError('Say what is cooking first.');
  // The lookup belongs inside the repeated step: a second try then finds the row the first one
  // inserted and doesn't insert another.
  const meal = await twice(async () => {
    const known = await fetchMeal(houseId, day);
    // Also when the first try was stored and its answer got lost.
    if (known?.description === description) return known;
    // An update leaves `added_by` as it was and sets `updated_by`; an insert does the reverse.
    const written = known
      ? meals()
          .update({ description, updated_by: userId, updated_at: new Date().toISOString() })
          .eq('id', known.id)
      : meals().insert({ house_id: houseId, meal_date: day, description, added_by: userId });
    return (await written.select().single().throwOnError()).data;
  });
  // Reached only once the meal is known to be stored, as a failed write throws above.
  notifyHouse({ event: 'meal.set', id: meal.id });
  return meal;
}

export async function clearMeal(id: string): Promise<void> {
  // A second try that finds the row already gone deletes nothing and still succeeds.
  await twice(() => meals().delete().eq('id', id).throwOnError());
}

/** Brings a cleared meal back as it was. */
export const restoreMeal = (meal: HouseMealRecord) =>
  twice(() =>
    ask('restore_house_meal', {
      p_id: meal.id,
      p_house: meal.house_id,
      p_date: meal.meal_date,
      p_description: meal.description,
      p_added_by: meal.added_by,
      p_updated_by: meal.updated_by,
      p_created_at: meal.created_at,
      p_updated_at: meal.updated_at,
    }),
  );

/** The house's roster for cooking, if it has one. */
export async function fetchCookingRoster(houseId: string): Promise<RosterRecord | null> {
  // The match ignores case, so "Cooking" and "Weekly cook" both fit. The limit keeps `maybeSingle`
  // from failing when several rosters do.
  const { data } = await supabase
    .from('rosters')
    .select('*')
    .eq('house_id', houseId)
    .eq('active', true)
    .ilike('name', '%cook%')
    .limit(1)
    .maybeSingle();
  return data;
}
