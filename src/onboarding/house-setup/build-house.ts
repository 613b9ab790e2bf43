/*
 * Turns the plan for a house into backend writes that can be taken up again after a failure.
 * buildHouse works through house, settings, name and seats in that order and updates the caller's
 * record after each write that succeeds. The caller must pass the same record on the next try: a
 * house and settings noted there are skipped, while name and seats are compared with the plan of
 * that moment.
 */
import type { PickedAddress } from '@/core/address';
import { placeholderErrorMessage } from '@/core/groups/placeholders';
import {
  type AttemptResult,
  attempt,
  defaultFeatures,
  type FlowEffects,
  seatChanges,
} from '@/first-run/flow';

type NewHouse = Awaited<ReturnType<FlowEffects['createHouse']>>;
export type Seat = Awaited<ReturnType<FlowEffects['addSeat']>>;

/** What of the house exists already: the next try goes on from there. */
type MadeHouse = { house: NewHouse | null; settled: boolean; seats: Seat[] };
export const nothingMade = (): MadeHouse => ({ house: null, settled: false, seats: [] });

type Plan = { name: string; address: PickedAddress; headcount: number; seenBy: string | null };

type BuildFailure = { title: string; plain?: string; nothingChanged?: boolean; error: unknown };

/** Makes what the plan still lacks, step by step, and notes each in `made`. Stops at the first failure. */
export async function buildHouse(
  made: MadeHouse,
  effects: FlowEffects,
  { name, address, headcount, seenBy }: Plan,
): Promise<BuildFailure | null> {
  // The later steps need the id of the house, so it comes first. A failure here is the one that
  // reports nothingChanged.
  if (!made.house) {
    const created = await attempt(() => effects.createHouse({ name, address, placeId: address.placeId }));
    if (!created.ok) return failure(created, 'Couldn’t make your Hovi', { nothingChanged: true });
    made.house = created.value;
  }
  const { house } = made;
  if (!made.settled) {
    const settled = await attempt(() => effects.settleHouse({ house, features: defaultFeatures(), seenBy }));
    if (!settled.ok) return failure(settled, 'Your Hovi is made, but its settings didn’t save');
    made.settled = true;
  }
  // A house from an earlier try may carry an older nickname. The record takes the new name after
  // the write, or each later try would rename it again.
  if (house.name !== name) {
    const renamed = await attempt(() => effects.renameHouse({ houseId: house.id, name }));
    if (!renamed.ok) return failure(renamed, 'Couldn’t change the nickname');
    house.name = name;
  }
  // The record leaves out the user: with one seat made and a headcount of 4, Seat 3 and Seat 4 are
  // added.
  const { add, remove } = seatChanges(made.seats.length, headcount);
  for (const seat of add) {
    const added = await attempt(() => effects.addSeat({ houseId: house.id, name: seat }));
    if (!added.ok) {
      return failure(added, 'Couldn’t add the seats', { plain: placeholderErrorMessage(added.error) });
    }
    // Noted one by one, so if the third seat fails the next try counts the two that exist.
    made.seats.push(added.value);
  }
  // Seats go from the end, and each leaves the record only once its removal has succeeded. The `!`
  // relies on `remove` being no more than the seats made.
  for (let left = remove; left > 0; left--) {
    const last = made.seats[made.seats.length - 1]!;
    const removed = await attempt(() => effects.removeSeat({ houseId: house.id, seatId: last.id }));
    if (!removed.ok) return failure(removed, 'Couldn’t change the seats');
    made.seats.pop();
  }
  return null;
}

const failure = (
  { error }: Extract<AttemptResult<unknown>, { ok: false }>,
  title: string,
  more?: Omit<BuildFailure, 'title' | 'error'>,
): BuildFailure => ({ title, error, ...more });
