/*
 * Checks the rules behind the first-run screens without a backend: what typed text becomes, which
 * screen comes next, how seats are counted and how long the question for notifications waits. Most
 * tables pin an order of precedence, so the rows where two conditions meet matter more than the
 * plain ones. The last test covers the switch between the live effects and those that write
 * nothing.
 */
import { pushAskHeld } from '@/core/push/push-ask';
import { mergeNotificationPrefs } from './choices';
import { flowEffects, type PREVIEW_EFFECTS } from './effects';
import {
  cleanName,
  fallbackName,
  nameAsk,
  profileName,
  profileReady,
  usernameStatus,
} from './profile-fields';
import { clampHeadcount, houseCardLine, seatChanges, seatNames, seatsWaitingLabel } from './seats';
import {
  afterProfile,
  nicknameScreen,
  profileAsksAddress,
  profileIntent,
  segmentFill,
  stepLabel,
} from './steps';

// Runs of white space shrink to one space and leading ones go, but a single trailing space stays,
// or nobody could type a second word. The limit is 60 UTF-16 units: an emoji takes two, so after
// 59 letters it is dropped whole.
test.each([
  ['  Ana   Lu ', 'Ana Lu '],
  ['\n\t', ''],
  ['x'.repeat(70), 'x'.repeat(60)],
  // Half an emoji would be refused by the backend.
  [`${'x'.repeat(59)}😀`, 'x'.repeat(59)],
])('a name is cleaned while it is typed: %j', (typed, cleaned) => {
  expect(cleanName(typed)).toBe(cleaned);
});

// The part before the @ serves as the name. An empty one, or a relay address in whatever case,
// falls back to the fixed name.
test.each([
  [' jo.smith@example.com ', 'jo.smith'],
  ['@example.com', 'Hovi member'],
  ['a1b2@PrivateRelay.AppleID.com', 'Hovi member'],
  [null, 'Hovi member'],
])('without a name the email gives one: %s', (email, name) => {
  expect(fallbackName(email)).toBe(name);
});

// Null stands for a field that was never touched, an empty text for one that was cleared. With
// Apple an untouched field keeps the known name, while a cleared one gives it up for the email's
// "jo". With Google the result stays empty, so the known name isn't taken silently.
test('Apple’s users may leave their name out, all others must give it', () => {
  const save = (provider: string, knownName: string, typed: string | null) =>
    profileName({
      ask: nameAsk({ provider, knownName, typed: typed !== null }),
      knownName,
      typed: typed ?? '',
      email: 'jo@example.com',
    });
  expect(save('apple', ' Jo ', null)).toBe('Jo');
  expect(save('apple', 'Jo', '')).toBe('jo');
  expect(save('apple', '', 'Joanna ')).toBe('Joanna');
  expect(save('google', 'Jo', null)).toBe('');
});

const check = { value: 'sam', verdict: null, checking: false, error: null };
// Where states overlap, the user's current name wins over a running check, and a running check
// wins over an old error. A reserved name reads as taken, and `free` goes with the positive tone
// alone.
test.each([
  [{ ...check, value: '' }, 'muted', /^3 to 20/],
  [{ ...check, verdict: 'invalid' }, 'muted', /^3 to 20/],
  [{ ...check, verdict: 'current', checking: true }, 'positive', '@sam is yours'],
  [{ ...check, checking: true, error: 'Offline' }, 'muted', 'Checking @sam…'],
  [{ ...check, error: 'Offline' }, 'negative', 'Offline'],
  [{ ...check, verdict: 'ok' }, 'positive', '@sam is free'],
  [{ ...check, verdict: 'reserved' }, 'negative', '@sam is taken'],
] as const)('the line under the username tells how it stands: %o', (state, tone, text) => {
  const status = usernameStatus(state);
  expect(status).toMatchObject({ tone, free: tone === 'positive' });
  expect(status.text).toMatch(text);
});

test('the profile step goes on once all that it asks for is there', () => {
  const done = {
    name: 'Jo',
    nameOptional: false,
    usernameOk: true,
    year: 2020,
    asksAddress: true,
    addressPicked: true,
  };
  expect(profileReady(done)).toBe(true);
  // Year 0 is an answer and only null is a missing one, so the rule can't test the year for
  // truthiness. An address counts just when it is asked for.
  expect(profileReady({ ...done, year: 0, asksAddress: false, addressPicked: false })).toBe(true);
  for (const lack of [{ name: ' ' }, { usernameOk: false }, { year: null }, { addressPicked: false }]) {
    expect(profileReady({ ...done, ...lack })).toBe(false);
  }
});

const nowhere = { hasHouse: false, onboardingSeen: false, houseless: null };
// Having a house or having chosen none outranks an intent, and a parked invitation outranks the
// wish to join by code. Only those who end at the nickname are asked for an address, as the last
// line of the test checks for each row.
test.each([
  [{ ...nowhere, hasHouse: true, onboardingSeen: true }, 'home'],
  [{ ...nowhere, hasHouse: true, intent: 'code' }, 'finish'],
  [{ ...nowhere, houseless: true, intent: 'invite' }, 'home'],
  [{ ...nowhere, intent: profileIntent({ parkedInvite: true, joinIntent: true }) }, 'invite'],
  [{ ...nowhere, intent: profileIntent({ parkedInvite: false, joinIntent: true }) }, 'join-code'],
  [nowhere, 'nickname'],
] as const)('after the profile %o leads on to %s', (state, screen) => {
  expect(afterProfile(state)).toBe(screen);
  expect(profileAsksAddress(state)).toBe(screen === 'nickname');
});

test('steps, seats and house cards count right', () => {
  // The second number is the segment and the first the position: 1.5 fills segment 2 by half, 0
  // fills segment 0 wholly and leaves segment 3 empty.
  expect([stepLabel('headcount'), segmentFill(1.5, 2), segmentFill(0, 0), segmentFill(0, 3)]).toEqual([
    '3/4',
    0.5,
    1,
    0,
  ]);
  // A headcount is rounded and kept within 2 to 10.
  expect([1, 2.5, 12].map(clampHeadcount)).toEqual([2, 3, 10]);
  expect(seatNames(4)).toEqual(['Seat 2', 'Seat 3', 'Seat 4']);
  // The headcount includes the user, who needs no seat. With one seat there, 4 people need three,
  // so two are added, numbered from 3; with three seats, 2 people need one, so two go.
  expect(seatChanges(1, 4)).toEqual({ add: ['Seat 3', 'Seat 4'], remove: 0 });
  expect(seatChanges(3, 2)).toEqual({ add: [], remove: 2 });
  expect([seatsWaitingLabel(1), seatsWaitingLabel(3)]).toEqual(['1 SEAT WAITING', '3 SEATS WAITING']);
  const address = '1 Example Street, Suburb';
  expect(houseCardLine({ address, people: 4, seats: 2 })).toBe('1 Example Street · 4 in, 2 seats waiting');
  expect(houseCardLine({ address, people: 4, seats: 0 })).toBe('1 Example Street · 4 in');
  expect(houseCardLine({ address: null, people: 4, seats: 1 })).toBe('4 in, 1 seat waiting');
  expect(nicknameScreen({ hasHovi: true, startOwn: false })).toBe('house-exists');
  // Null, an answer not known yet, must not lead to the screen for an existing house.
  expect(nicknameScreen({ hasHovi: null, startOwn: false })).toBe('nickname');
});

test('notification choices leave a member’s other choices alone', () => {
  const choices = { paid: false, expenses: true, social: true, news: true };
  // `paid` lands in `settlements` and replaces the old true, while `alerts` survives. The social
  // and news choices aren't kept here but go to the profile.
  expect(mergeNotificationPrefs({ alerts: false, settlements: true }, choices)).toEqual({
    alerts: false,
    expenses: true,
    settlements: false,
  });
});

test('the question for notifications is held for a while, and never by a stamp from the future', () => {
  const now = 10_000_000_000;
  const minutes = (count: number) => now - count * 60_000;
  // A hold ends at exactly 45 minutes. A deferral outlasts it and still counts after 71 hours,
  // while a stamp one minute ahead or one that is no number holds nothing.
  expect(pushAskHeld({ heldAt: minutes(44), deferredAt: null, now })).toBe(true);
  expect(pushAskHeld({ heldAt: minutes(45), deferredAt: null, now })).toBe(false);
  expect(pushAskHeld({ heldAt: minutes(45), deferredAt: minutes(60 * 71), now })).toBe(true);
  expect(pushAskHeld({ heldAt: minutes(-1), deferredAt: Number.NaN, now })).toBe(false);
});

test('outside the live flow nothing is written, and the screens still get their answers', async () => {
  const live = {} as typeof PREVIEW_EFFECTS;
  // The empty object shows that the live effects are handed through as they are; a replay that
  // touched them would fail for want of a method.
  expect(flowEffects('live', live)).toBe(live);
  const replay = flowEffects('replay', live);
  const house = await replay.createHouse({ name: 'Home', address: {} as never, placeId: '' });
  expect(house).toEqual({ id: 'preview', name: 'Home', features: null });
  expect(await replay.addSeat({ houseId: house.id, name: 'Seat 3' })).toEqual({
    id: 'preview-Seat 3',
    name: 'Seat 3',
  });
  expect(await replay.copyPhoto({ userId: 'me', url: 'https://example.com/me' })).toBe(
    'https://example.com/me',
  );
});
