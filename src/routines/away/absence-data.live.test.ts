/*
 * Checks what absence writes do with an outdated record, after a settle-up has closed, and when
 * the same write is sent twice. Each test builds its own house and keeps the records it was
 * handed, to pass them in again once they are stale. The steps within a test build on each other:
 * which write is refused depends on those before it.
 */
import { atHome, signInApp } from '@/core/testing';
import { settle, spend, today } from '../../../local/household';
import {
  changeAbsence,
  endAbsence,
  fetchAwayLog,
  logAbsence,
  removeAbsence,
  reopenAbsence,
} from './absence-data';

/** Ada's house, with what it takes to say who is away when. */
async function adasHouse() {
  const { id, ada, ben } = await atHome();
  return {
    ada,
    ben,
    // `from` and `to` count days from today, so -3 is three days ago. Ada is the writer even when
    // the absence is Ben's.
    log: (userId: string, from: number, to: number | null) =>
      logAbsence(id, ada.id, {
        user_id: userId,
        away_start: today(from),
        away_end: to === null ? null : today(to),
      }),
    /** Closes a settle-up that ends today. */
    async closePeriod() {
      await spend(ada, id, { [ada.id]: 100 });
      // Stops the test here if nothing closed, since what follows counts on today being locked.
      expect((await settle(ada, id))?.closed).toBe(true);
    },
    fetch: () => fetchAwayLog(id),
    // Keeps the order of the log, latest start first, so the expected lists check the order too.
    days: async () =>
      (await fetchAwayLog(id)).absences.map(({ away_start, away_end }) => [away_start, away_end]),
  };
}

test('an end can be taken back until somebody moves it or settles by it', async () => {
  const { ada, log, closePeriod, fetch } = await adasHouse();
  const open = await log(ada.id, -3, null);
  await expect(log(ada.id, 0, null)).rejects.toThrow(
    'That person is already away with no return date. End that absence first.',
  );
  // Reads the row again first: each write renews `updated_at`, and `endAbsence` matches only the
  // one it is handed.
  const end = async (days: number) => {
    const now = (await fetch()).absences.find(({ id }) => id === open.id)!;
    return { ...now, ...(await endAbsence(now, today(days), null)) };
  };

  const ended = await end(-1);
  // Moves the end from yesterday to the day before, so `ended` names an end that is no longer
  // stored.
  await end(-2);
  await expect(reopenAbsence(ended)).rejects.toThrow('This absence has changed since, so it stays as it is.');
  const endedAgain = await end(-1);
  expect(await reopenAbsence(endedAgain)).toMatchObject({ away_end: null });
  // The answer got lost.
  expect(await reopenAbsence(endedAgain)).toMatchObject({ away_end: null });
  const again = await end(-1);
  // Locks today, which is later than yesterday's end, so the reopening is refused before it
  // writes.
  await closePeriod();
  await expect(reopenAbsence(again)).rejects.toThrow(
    'A settle-up has closed since, so this absence stays ended.',
  );
  expect((await fetch()).absences).toMatchObject([{ id: open.id, away_end: today(-1) }]);
});

test('what somebody else has made of an absence meanwhile is not taken back', async () => {
  const { ben, log, days } = await adasHouse();
  const seen = await log(ben.id, -3, null);
  const longer = { user_id: ben.id, away_start: today(-3), away_end: today(6) };
  await changeAbsence(seen, longer, null);
  await signInApp(ben);
  await expect(endAbsence(seen, today(-1), null)).rejects.toThrow('This absence has changed meanwhile.');
  // Differs from the stored days in the start alone; one differing column is enough for a refusal.
  await expect(changeAbsence(seen, { ...longer, away_start: today() }, null)).rejects.toThrow('meanwhile');
  // The same change again is one whose answer got lost.
  await changeAbsence(seen, longer, null);
  expect(await days()).toEqual([[today(-3), today(6)]]);
});

test('settled days stay, whatever becomes of the rest', async () => {
  const { ada, ben, log, closePeriod, fetch, days } = await adasHouse();
  // All three begin before today and reach beyond it, so a settle-up that ends today cuts through
  // each.
  const [moved, ended, removed] = [
    await log(ben.id, -5, null),
    await log(ada.id, -4, null),
    await log(ada.id, -3, 9),
  ];
  expect((await fetch()).lockedThrough).toBeNull();
  await closePeriod();
  const { lockedThrough } = await fetch();
  expect(lockedThrough).toBe(today());

  const later = { user_id: ben.id, away_start: today(2), away_end: today(4) };
  await changeAbsence(moved, later, lockedThrough);
  // Yesterday lies before the locked day, so the end is raised to today.
  expect(await endAbsence(ended, today(-1), lockedThrough)).toMatchObject({ away_end: today() });
  expect(await removeAbsence(removed, lockedThrough)).toMatchObject({ away_end: today() });
  // Three absences have become four rows: the moved one left its settled days behind as -5 to
  // today.
  expect(await days()).toEqual([
    [today(2), today(4)],
    [today(-3), today()],
    [today(-4), today()],
    [today(-5), today()],
  ]);

  // Settled in part, it is changed only as it was seen; the same change again is one whose answer got lost.
  await expect(changeAbsence(moved, { ...later, away_end: today(5) }, lockedThrough)).rejects.toThrow(
    'This absence has changed meanwhile.',
  );
  await changeAbsence(moved, later, lockedThrough);
  expect(await days()).toHaveLength(4);

  // A change that finds nothing is none.
  const gone = await log(ada.id, 3, null);
  // Begins after the locked day, so the whole row goes instead of being cut.
  await removeAbsence(gone, lockedThrough);
  await expect(changeAbsence(gone, later, lockedThrough)).rejects.toThrow('This absence has been deleted.');

  // A slip that has just been logged goes whole.
  expect(await removeAbsence(await log(ada.id, -1, 8), null)).toBeNull();
  expect(await days()).toHaveLength(4);

  // Days that the user hasn't seen stay.
  const seen = await log(ada.id, 3, 4);
  // `seen` still ends on day 4 while the row now runs to day 30, so deleting by `seen` must fail.
  await changeAbsence(seen, { ...seen, away_end: today(30) }, lockedThrough);
  await expect(removeAbsence(seen, lockedThrough)).rejects.toThrow('This absence has changed meanwhile.');
  expect(await days()).toHaveLength(5);
});
