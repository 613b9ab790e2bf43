import type { FlowEffects } from '@/first-run/flow';
import { saveProfile } from './save-profile';
import type { ProfileItem, ProfileStepForm } from './use-profile-step';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));

const PHOTO = 'https://example.com/photo';

function profileStepForm(change: Record<string, unknown> = {}): ProfileStepForm {
  return {
    user: { userId: 'me', profile: { name: ' Ana ', arrived_year: null }, googlePhoto: PHOTO },
    nameToSave: 'Ana Lu',
    username: 'ana',
    check: { verdict: 'ok' },
    year: 2019,
    photo: null,
    asksAddress: true,
    address: { placeId: 'home' },
    saved: new Set<ProfileItem>(),
    ...change,
  } as unknown as ProfileStepForm;
}

function recorded() {
  const log: string[] = [];
  const refused = new Set<string>();
  const effects = new Proxy({} as FlowEffects, {
    get: (_, name: string) => async () => {
      log.push(name);
      if (refused.has(name)) throw Object.assign(new Error('Already taken'), { code: 'WU003' });
    },
  });
  return { log, refused, effects };
}

test('a refused username stops the save; the next try goes on from there', async () => {
  const { log, refused, effects } = recorded();
  const form = profileStepForm();
  refused.add('saveUsername');
  expect(await saveProfile(form, effects, { forTrip: false })).toMatchObject({
    title: 'Couldn’t save your username',
    plain: 'Already taken',
  });
  refused.clear();
  expect(await saveProfile(form, effects, { forTrip: false })).toBeNull();
  expect(log).toEqual([
    'saveName',
    'saveUsername',
    'saveUsername',
    'saveArrivedYear',
    'copyPhoto',
    'saveAddress',
  ]);
});

test('what stands in the profile already is not written', async () => {
  const { log, effects } = recorded();
  const profile = { name: 'Ana Lu', arrived_year: 2019, username_chosen: true };
  const known = { user: { userId: 'me', profile, googlePhoto: PHOTO }, check: { verdict: 'current' } };
  await saveProfile(profileStepForm({ ...known, photo: PHOTO, asksAddress: false }), effects, {
    forTrip: false,
  });
  expect(log).toEqual([]);
  // A username that the backend made up must be confirmed.
  const unchosen = { ...known, user: { ...known.user, profile: { ...profile, username_chosen: false } } };
  await saveProfile(profileStepForm({ ...unchosen, year: 2001, photo: PHOTO, asksAddress: false }), effects, {
    forTrip: true,
  });
  expect(log).toEqual(['saveUsername']);
});
