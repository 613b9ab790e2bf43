import { randomBytes } from 'node:crypto';
import { ask, newHouse } from '../local/household';

/** People who moved in together long ago: the app has nothing left to ask them when they sign in. */
export async function housemates<Names extends string[]>(...names: Names) {
  const { id: house, people } = await newHouse(...names);
  await Promise.all(
    people.map(async (person) => {
      await ask(person, 'set_username', { p_username: `u${randomBytes(6).toString('hex')}` });
      await person.client
        .from('profiles')
        .update({ onboarding_seen: true })
        .eq('id', person.id)
        .throwOnError();
    }),
  );
  return { house, people };
}
