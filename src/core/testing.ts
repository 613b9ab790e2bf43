// For live tests: the app's own client, signed in. All data functions then act as that person.
import { AppState } from 'react-native';
import { supabase } from '@/core/backend/client';
import { newHouse } from '../../local/household';
import { newPerson, signIn, type TestPerson } from '../../local/testing';

/** Somebody with a new account, who also holds this phone. */
export const newAppUser = async (name?: string): Promise<TestPerson> => signInApp(await newPerson(name));

/** Signs the phone in as somebody who has an account already. */
export async function signInApp(person: TestPerson): Promise<TestPerson> {
  await signIn(supabase, person);
  return person;
}

/** A house of two; Ada, who runs it, holds this phone. */
export async function atHome() {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await signInApp(ada);
  return { id, ada, ben };
}

/** Leaves the phone without a user. */
export const signOutApp = () => supabase.auth.signOut({ scope: 'local' });

/** Somebody comes back to the app; those of earlier tests, which have ended, hear nothing of it. */
export function comeBackToApp(): void {
  const { calls, results } = jest.mocked(AppState.addEventListener).mock;
  for (const [at, [, listener]] of calls.entries()) {
    const hasEnded = jest.mocked(results[at]!.value.remove).mock.calls.length > 0;
    if (!hasEnded) listener('active');
  }
}
