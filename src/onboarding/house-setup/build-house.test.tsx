/*
 * Checks that a build can be tried again with the same record of what was made. Fake effects note
 * each write in a log and throw for chosen texts, so a test sees both the order of the writes and
 * where the build stopped. The first test runs several builds on one record, the second shows that
 * a refused house leaves the record as it began.
 */
import type { PickedAddress } from '@/core/address';
import type { FlowEffects } from '@/first-run/flow';
import { buildHouse, nothingMade } from './build-house';

// An empty client is enough, since the builds write through the effects handed to them.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));

const address = { placeId: 'place' } as PickedAddress;

/** Notes every write; those in `refused` fail. */
function recorded(refused: Set<string>) {
  const log: string[] = [];
  const write = (text: string) => {
    // Noted before the throw, so a refused write still shows as the last one of its build.
    log.push(text);
    if (refused.has(text)) throw new Error(`No ${text}`);
  };
  const effects = {
    createHouse: async ({ name }) => {
      write(`house ${name}`);
      return { id: 'home', name, features: null };
    },
    settleHouse: async ({ seenBy }) => write(`settings for ${seenBy}`),
    renameHouse: async ({ name }) => write(`name ${name}`),
    addSeat: async ({ name }) => {
      write(`+ ${name}`);
      // The id equals the name, so that a removal can be read in the log as "- Seat 3".
      return { id: name, name };
    },
    removeSeat: async ({ seatId }) => write(`- ${seatId}`),
  } as Partial<FlowEffects> as FlowEffects;
  return { log, effects };
}

test('a build that failed goes on where it stopped, with the plan of the day', async () => {
  const refused = new Set(['settings for me', '+ Seat 4']);
  const { log, effects } = recorded(refused);
  const made = nothingMade();
  const build = async (name: string, headcount: number) => {
    // The log starts empty for each build while `made` lives on, so it shows just what that try
    // still had to do.
    log.length = 0;
    const failure = await buildHouse(made, effects, { name, address, headcount, seenBy: 'me' });
    return { log: [...log], title: failure?.title };
  };

  expect(await build('Maple', 5)).toEqual({
    log: ['house Maple', 'settings for me'],
    title: 'Your Hovi is made, but its settings didn’t save',
  });
  refused.delete('settings for me');
  expect(await build('Maple', 5)).toEqual({
    log: ['settings for me', '+ Seat 2', '+ Seat 3', '+ Seat 4'],
    title: 'Couldn’t add the seats',
  });
  // Seat 4 was refused, so two seats exist. Two people need one seat besides the user, and the
  // last one, Seat 3, goes.
  expect(await build('Maple St', 2)).toEqual({ log: ['name Maple St', '- Seat 3'], title: undefined });
  refused.clear();
  // Four people need three seats and one is there, so two are added.
  expect(await build('Maple St', 4)).toEqual({ log: ['+ Seat 3', '+ Seat 4'], title: undefined });
  expect(made.seats.map(({ name }) => name)).toEqual(['Seat 2', 'Seat 3', 'Seat 4']);
});

test('when the house itself was not made, nothing is', async () => {
  const { effects } = recorded(new Set(['house Maple']));
  const made = nothingMade();
  const failure = await buildHouse(made, effects, { name: 'Maple', address, headcount: 2, seenBy: null });
  expect([failure?.nothingChanged, made]).toEqual([true, nothingMade()]);
});
