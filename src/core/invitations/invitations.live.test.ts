import { onDataChanged } from '@/core/data/data-changed';
import { fetchGroup } from '@/core/groups/groups';
import { track } from '@/core/statistics/usage-statistics';
import { newAppUser, signInApp, signOutApp } from '@/core/testing';
import { plainStore } from '@/platform/plain-store';
import { ask, newHouse, newTrip, refusal } from '../../../local/household';
import {
  acceptHouseInvite,
  checkInvitee,
  declineHouseInvite,
  fetchMyHouseInvites,
  fetchOpenInvites,
  houseInviteErrorMessage,
  inviteUserToGroup,
  restoreHouseInvite,
  revokeHouseInvite,
  sendHouseInvites,
  userInviteErrorMessage,
} from './group-invitations';
import { fetchHousePreview, parkedTripCard, previewTripInvite } from './group-previews';
import { inviteExpired, noteWorkingCode } from './join-codes';
import {
  isFirstTripJoin,
  joinErrorMessage,
  joinErrorTitle,
  joinTripByCode,
  redeemJoinCode,
  rotateInviteCode,
  tripJoinErrorMessage,
} from './joining';
import { peekPendingInvite, savePendingInvite } from './parked-codes';

jest.mock('@/core/statistics/usage-statistics', () => ({ track: jest.fn() }));

const changes = jest.fn();
beforeAll(() => void onDataChanged(changes));
beforeEach(() => jest.clearAllMocks());

const network = globalThis.fetch;
afterEach(() => {
  globalThis.fetch = network;
});

const failureOf = (call: Promise<unknown>) =>
  call.then(
    () => null,
    (error) => error,
  );

const codeOf = async (groupId: string) => (await fetchGroup(groupId))!.invite_code!;

test('people are invited by address, find it in the app, and answer once', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const cleo = await newAppUser('Cleo');
  await signInApp(ada);

  expect(await checkInvitee(id, ada.email)).toMatchObject({ isSelf: true, inThisHouse: true });
  const results = await sendHouseInvites(id, [
    { name: 'Cleo', email: cleo.email },
    { name: 'Ben', email: ben.email },
    { name: 'Nobody', email: 'nobody' },
  ]);
  expect(results.map(({ sent, error }) => [sent, Boolean(error)])).toEqual([
    [true, false],
    [false, true],
    [false, true],
  ]);
  expect(track).toHaveBeenCalledWith('invite_sent', { channel: 'email', target: 'house', count: 1 });
  expect(await checkInvitee(id, cleo.email)).toMatchObject({ inThisHouse: false, alreadyInvited: true });

  const [invite] = await fetchOpenInvites(id);
  expect(invite).toMatchObject({ email: cleo.email, name: 'Cleo', invited_by: ada.id });
  await revokeHouseInvite(invite!.id);
  expect(await fetchOpenInvites(id)).toEqual([]);
  await restoreHouseInvite(invite!.id);
  expect(await fetchOpenInvites(id)).toHaveLength(1);
  expect(changes).not.toHaveBeenCalled();

  await signInApp(ben);
  expect(houseInviteErrorMessage(await failureOf(acceptHouseInvite(invite!.id)))).toContain(
    'a different email address',
  );
  await signInApp(cleo);
  expect(await fetchMyHouseInvites()).toMatchObject([{ id: invite!.id, house_id: id, inviter_name: 'Ada' }]);
  await acceptHouseInvite(invite!.id);
  expect(changes).toHaveBeenCalledTimes(1);
  expect((await fetchGroup(id))?.id).toBe(id);
  expect(await refusal(declineHouseInvite(invite!.id))).toBe('WI003');
});

test.each([
  ['refused for now', () => new Response('{}', { status: 429 }), 'That is a lot of '],
  ['broken', () => new Response('{}', { status: 500 }), "Couldn't "],
  ['lost', () => Promise.reject(new TypeError('Network request failed')), "Couldn't "],
  ['in words', () => Response.json({ error: 'This house is full.' }), 'This house is full.'],
])('an invitation by e-mail that is %s says so', async (_, answer, sentence) => {
  globalThis.fetch = async () => answer();
  for (const call of [checkInvitee('house', 'a@example.com'), sendHouseInvites('house', [])]) {
    expect((await failureOf(call)).message).toContain(sentence);
  }
  expect(track).not.toHaveBeenCalled();
});

test('accounts are invited inside the app, by whom the trip lets', async () => {
  const { id, people } = await newTrip('Ada', 'Ben');
  const cleo = await newAppUser('Cleo');
  await signInApp(people[1]);
  const invite = await inviteUserToGroup(id, cleo.id);
  expect(await fetchOpenInvites(id)).toMatchObject([{ id: invite.id, user_id: cleo.id, email: null }]);
  expect(track).toHaveBeenCalledWith('invite_sent', { channel: 'in_app', count: 1 });
  expect(userInviteErrorMessage(await failureOf(inviteUserToGroup(id, people[0].id)))).toBe(
    'They are already in.',
  );
});

test('a code shows its group, lets people in, and dies when there is a new one', async () => {
  const house = await newHouse('Ada');
  const trip = await newTrip('Ben');
  await signInApp(house.people[0]);
  const old = await codeOf(house.id);
  await rotateInviteCode(house.id);
  // A phone whose clock is days ahead knows by its expiry that this code works.
  const { invite_code_expires_at } = (await fetchGroup(house.id))!;
  const works = await ask<string>(house.people[0], 'rotate_invite_code', {
    p_house_id: house.id,
    p_expired: true,
  });
  const ahead = jest.spyOn(Date, 'now').mockReturnValue(Date.parse(invite_code_expires_at!) + 1000);
  noteWorkingCode(works);
  expect(inviteExpired({ invite_code_expires_at })).toBe(false);
  ahead.mockRestore();
  const houseCode = await codeOf(house.id);
  await signInApp(trip.people[0]);
  const tripCode = await codeOf(trip.id);

  await signOutApp();
  expect(await fetchHousePreview(houseCode)).toMatchObject({
    house_id: house.id,
    member_count: 1,
    group_type: 'house',
    address: null,
  });
  expect(await parkedTripCard(tripCode)).toMatchObject({ group_id: trip.id, organiser: 'Ben' });

  await newAppUser('Cleo');
  changes.mockClear();
  expect(joinErrorMessage(await failureOf(fetchHousePreview(old)))).toBe(
    'We could not find that invite code. Check it and try again.',
  );
  expect(tripJoinErrorMessage(await failureOf(joinTripByCode(houseCode)))).toBe(
    'That code is for a house, not a trip.',
  );
  expect(changes).not.toHaveBeenCalled();

  expect(await isFirstTripJoin()).toBe(true);
  expect(await joinTripByCode(tripCode, 'qr')).toMatchObject({ id: trip.id });
  expect(track).toHaveBeenCalledWith('trip_joined', { trip_id: trip.id, via: 'qr' });
  expect(await previewTripInvite(tripCode)).toMatchObject({ is_member: true, member_count: 2 });
  expect(await refusal(joinTripByCode(tripCode))).toBe('WT007');
  await redeemJoinCode(houseCode, 'house');
  expect(changes).toHaveBeenCalledTimes(2);
  expect((await fetchGroup(house.id))?.id).toBe(house.id);
});

test('joining without a network says so', async () => {
  globalThis.fetch = () => Promise.reject(new TypeError('Network request failed'));
  const error = await failureOf(redeemJoinCode('K7F3A9', 'house'));
  expect([joinErrorTitle(error), joinErrorMessage(error)]).toEqual([
    "Couldn't reach Hovi",
    'Check your connection and try again.',
  ]);
});

test('a parked code outlives the app, is taken once, and its trip is asked for until it answers', async () => {
  const trip = await newTrip('Ada');
  await signInApp(trip.people[0]);
  const code = await codeOf(trip.id);
  const start = () => {
    let parked!: typeof import('./parked-codes') & { card: typeof parkedTripCard };
    jest.isolateModules(() => {
      const store = plainStore;
      jest.doMock('@/platform/plain-store', () => ({ plainStore: store }));
      parked = { ...require('./parked-codes'), card: require('./group-previews').parkedTripCard };
    });
    return parked;
  };

  const first = start();
  globalThis.fetch = () => Promise.reject(new TypeError('Network request failed'));
  await first.savePendingInvite(` ${code.toLowerCase()} `);
  await first.savePendingInvite('no code');
  await first.savePendingFriendInvite('ab12cd34');
  expect(await first.peekPendingInvite()).toBe(code);
  await failureOf(first.card(code));
  globalThis.fetch = network;
  expect(await first.card(code)).toMatchObject({ group_id: trip.id });

  const second = start();
  expect(await second.peekPendingInvite()).toBe(code);
  expect([await second.takePendingInvite(), await second.takePendingInvite()]).toEqual([code, null]);
  expect([await second.takePendingFriendInvite(), await second.takePendingFriendInvite()]).toEqual([
    'AB12CD34',
    null,
  ]);
});

test('a code that has been used waits no longer; another one does', async () => {
  const houses = [await newHouse('Ada'), await newHouse('Ben')];
  const codes = await Promise.all(
    houses.map(async ({ id, people }) => {
      const home = await people[0].client.from('houses').select('invite_code').eq('id', id).single();
      return home.data!.invite_code as string;
    }),
  );
  await newAppUser('Cleo');
  await savePendingInvite(codes[0]);
  await redeemJoinCode(codes[1]!, 'house');
  expect(await peekPendingInvite()).toBe(codes[0]);
  await redeemJoinCode(codes[0]!.toLowerCase(), 'house');
  expect(await peekPendingInvite()).toBeNull();
});
