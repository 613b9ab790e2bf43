/*
 * A sheet to set, change or clear tonight's meal. `Meal` checks for a house, a session and the
 * feature, then hands over to `MealEditor`, which loads the meal and shows the draft or the typed
 * text in place of the stored one. Saving and clearing both go through `finish`: success commits
 * the draft and closes the sheet, failure keeps it open and offers a retry.
 */
import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { isFeatureOn } from '@/core/flags/house-features';
import { peopleOf } from '@/core/groups/people';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { onDuty } from '@/routines/rosters';
import { showProblem } from '@/shell/alerts';
import { runUndoable } from '@/shell/confirm';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { SentBack } from '@/shell/fallback/parked';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, Input, Screen, space, Text } from '@/ui';
import { DraftRestored } from '@/ui/states';
import { clearMeal, fetchCookingRoster, fetchMeal, restoreMeal, setMeal } from './meal-data';

const MAX_LENGTH = 280;

/** What is cooking tonight. */
export function Meal() {
  const { house, session } = useSession();
  if (!house || !session) return <NotFoundSheet title="Tonight's meal" />;
  if (!isFeatureOn(house, 'meal')) return <SentBack />;
  // The key starts the editor afresh for another house, so text typed for one can't be saved to
  // the next.
  return <MealEditor key={house.id} house={house} userId={session.user.id} />;
}

function MealEditor({ house, userId }: { house: GroupRecord; userId: string }) {
  const close = useLeave('/');
  const members = useActiveMembers();
  const withRosters = isFeatureOn(house, 'rosters');
  // With rosters switched off, a plain null takes the second place and no request is made for it.
  const { data, loading } = useFocusData(
    () => Promise.all([fetchMeal(house.id), withRosters ? fetchCookingRoster(house.id) : null]),
    [house.id, withRosters],
  );
  // Until the data is there the list is empty, and both fall back to null.
  const [meal = null, roster = null] = data ?? [];
  const draft = useSheetDraft<string>(draftKey('meal', house.id, todayStr()));
  const [typed, setTyped] = useState(draft.initial);
  const [saving, setSaving] = useState(false);

  const stored = meal?.description ?? '';
  // Until something is typed or restored, the field follows the stored meal, even one that arrives
  // late. A field emptied by hand is '' and stays empty, since `??` passes over only null and
  // undefined.
  const text = typed ?? stored;
  // Outer spaces don't count as a change, in line with the trimming in `setMeal`: "Dal bhat "
  // equals a stored "Dal bhat".
  useKeepDraft(draft, text, text.trim() === stored.trim());
  const memberIds = members.map(({ user_id }) => user_id);
  // Names only the first person on duty. Without a roster `cook` is undefined and the line is left
  // out.
  const [cook] = roster ? onDuty(roster, todayStr(), memberIds) : [];
  const { nameOf } = peopleOf(members);

  /** Runs a step that ends the sheet, or says what went wrong. */
  async function finish(
    step: () => Promise<unknown>,
    problem: { title: string; nothingChanged: true | string },
  ) {
    setSaving(true);
    try {
      // The order matters: a step that throws skips the commit and the closing, so the typed text
      // is still there for another try.
      await step();
      draft.commit();
      close();
    } catch (error) {
      // The retry runs the same `step`, which holds the text from when the button was pressed.
      showProblem({ ...problem, error, ghost: 'calendar', retry: () => void finish(step, problem) });
    }
    // Runs after a failure too, as the catch doesn't throw again; otherwise the button would keep
    // loading.
    setSaving(false);
  }
  const save = () =>
    finish(() => setMeal(house.id, userId, text), {
      title: 'Couldn’t save the meal',
      nothingChanged: true,
    });
  const clear = () => {
    if (!meal) return;
    // Both steps hold the `meal` of this render, so undo can send back the full row after it has
    // been deleted and the sheet has closed.
    const undoable = { do: () => clearMeal(meal.id), undo: async () => void (await restoreMeal(meal)) };
    void finish(() => runUndoable('meal.remove', undoable), {
      title: 'Couldn’t clear the meal',
      nothingChanged: 'It’s still there.',
    });
  };

  return (
    <Screen fit style={{ gap: space[3], backgroundColor: colors.card }}>
      <Text variant="title1" role="heading">
        Tonight's meal
      </Text>
      {cook && <Text color={colors.textMuted}>{`${nameOf(cook)} is on the cooking roster tonight.`}</Text>}
      {draft.restored && (
        <DraftRestored
          onClear={() => {
            // Both calls are needed: the draft's text also lives in `typed`, and null lets the
            // stored meal show again.
            draft.clear();
            setTyped(null);
          }}
        />
      )}
      <Input
        accessibilityLabel="Tonight's meal"
        placeholder="Dal bhat with chicken curry"
        value={text}
        onChangeText={setTyped}
        multiline
        maxLength={MAX_LENGTH}
        editable={!loading}
        style={{ minHeight: 92, textAlignVertical: 'top' }}
      />
      {meal && (
        <Text variant="caption" color={colors.textFaint}>
          {meal.updated_by
            ? `Last updated by ${nameOf(meal.updated_by)}`
            : `Added by ${nameOf(meal.added_by)}`}
        </Text>
      )}
      <Button
        title={meal ? 'Update the meal' : 'Tell the house'}
        disabled={loading || text.trim() === ''}
        loading={saving}
        onPress={() => void save()}
      />
      {meal && <Button title="Clear it" variant="ghost" disabled={saving} onPress={clear} />}
    </Screen>
  );
}
