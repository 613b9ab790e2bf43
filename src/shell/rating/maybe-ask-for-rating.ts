/*
 * Connects the rating check to the running app: its clock, storage, session, keyboard and backend.
 * The prompter is made once for the module, so overlapping calls from different places meet the
 * same one-at-a-time guard.
 */
import { AppState, Keyboard } from 'react-native';
import { supabase } from '@/core/backend/client';
import { currentUserId } from '@/core/backend/current-user';
import { track } from '@/core/statistics/usage-statistics';
import { plainStore } from '@/platform/plain-store';
import { storeReview } from '@/platform/store-review';
import { afterInteractions } from '@/ui/base/after-interactions';
import { createRatingPrompter, RATING, type RatingStep } from './rating-check';

/**
 * Made when the module loads and then fixed; the check compares it with the stored first session
 * to stay quiet during that one.
 */
const sessionId = `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

const prompt = createRatingPrompter(() => ({
  now: Date.now,
  sessionId,
  storeReview,
  storage: plainStore,
  accountCreatedAt: async () => (await supabase.auth.getSession()).data.session?.user.created_at ?? null,
  countActions,
  settle: () =>
    new Promise((resolve) => {
      // The wait for interactions begins only when the 2500 ms are over, not alongside them.
      setTimeout(() => afterInteractions(resolve), RATING.delayMs);
    }),
  free: () => AppState.currentState === 'active' && !Keyboard.isVisible(),
  onPrompted: (step) => track('rating_prompted', { step }),
}));

/** After a money step that went well: may ask for a rating of the app. Nobody waits for it. */
export function maybeAskForRating(step: RatingStep): void {
  void prompt(step);
}

async function countActions(): Promise<number | null> {
  const userId = await currentUserId();
  if (!userId) return null;
  // Asks for the exact count without fetching the rows.
  const only = { count: 'exact', head: true } as const;
  const [expenses, entries] = await Promise.all([
    supabase.from('expenses').select('id', only).eq('created_by', userId),
    supabase.from('personal_entries').select('id', only).eq('owner_id', userId),
  ]);
  // One failed count makes the sum unknown, which the check takes as too few.
  if (expenses.error || entries.error) return null;
  return (expenses.count ?? 0) + (entries.count ?? 0);
}
