/*
 * Runs the live effects against a real backend and reads back what they stored. Each test first
 * makes a new user, and the later reads of the profile and the address name no user, so they
 * depend on the client acting as that one. The steps follow the order of the screens, because the
 * house must exist before its seats and the finish.
 */
import type { PickedAddress } from '@/core/address';
import { supabase } from '@/core/backend/client';
import { newAppUser } from '@/core/testing';
import { localTest } from '../../../local/local-test';
import { defaultFeatures, defaultNotifications } from './choices';
import { LIVE_EFFECTS as live } from './live-effects';

const address: PickedAddress = {
  parts: { unit: '', number: '3', street: 'Wattle Street', suburb: 'Sampleton', state: 'VIC', postcode: '' },
  formatted: '3 Wattle Street, Sampleton VIC',
  lat: -37.8,
  lng: 144.9,
  placeId: 'place-1',
};

const myProfile = async () => (await supabase.rpc('my_profile').throwOnError()).data[0]!;

test('setting up an account and a house writes what the screens were told', async () => {
  const { id: userId } = await newAppUser('Maya');
  await live.saveName({ userId, name: ' Maya Lind ' });
  // The @, the capital and the spaces around it must all be gone from the stored username.
  await live.saveUsername(` @M${userId.slice(0, 8)} `);
  await live.saveArrivedYear({ userId, year: 2021 });
  await live.saveAddress({ userId, address, placeId: 'place-2' });
  expect(await myProfile()).toMatchObject({
    name: 'Maya Lind',
    username: `m${userId.slice(0, 8)}`,
    arrived_year: 2021,
    city: 'Sampleton',
    country: 'Australia',
  });
  const { data: home } = await supabase.from('profile_addresses').select().single();
  // The empty unit is stored as null, and the `placeId` given beside the address wins over the
  // "place-1" inside it.
  expect(home).toMatchObject({ addr_unit: null, addr_street: 'Wattle Street', place_id: 'place-2' });

  const house = await live.createHouse({ name: 'Wattle', address, placeId: 'place-1' });
  await live.settleHouse({ house, features: defaultFeatures(), seenBy: null });
  // With no `seenBy` the introduction isn't over yet; only `saveFinish` below ends it.
  expect((await myProfile()).onboarding_seen).toBe(false);
  await live.renameHouse({ houseId: house.id, name: 'Wattle House' });
  const seat = await live.addSeat({ houseId: house.id, name: 'Seat 2' });
  expect(seat.name).toBe('Seat 2');
  await live.removeSeat({ houseId: house.id, seatId: seat.id });

  await live.saveFinish({ userId, houseId: house.id, prefs: { ...defaultNotifications(), paid: false } });
  expect(await myProfile()).toMatchObject({
    onboarding_seen: true,
    friends_push: false,
    social_push: true,
    news_push: false,
  });
  const { data: stored } = await supabase
    .from('houses')
    .select('name, address, features, members:house_members(notification_prefs, left_at)')
    .eq('id', house.id)
    .single();
  expect(stored).toMatchObject({
    name: 'Wattle House',
    address: address.formatted,
    features: { alerts: true, shopping: true },
  });
  // The list must match in length too, so the removed seat may not linger among the members who
  // haven't left.
  expect(stored?.members.filter((member) => !member.left_at)).toMatchObject([
    { notification_prefs: { expenses: true, settlements: false } },
  ]);
});

localTest('going without a house ends the first run; the sign-in photo becomes the user’s own', async () => {
  const { id: userId } = await newAppUser('Tom');
  await live.chooseNoHouse(userId);
  // The old photo is set aside to show below that the copy has an address of its own.
  const { avatar_url: before, ...profile } = await myProfile();
  expect(profile).toMatchObject({ house_optional: true, onboarding_seen: true });

  const { data } = await supabase.auth.getUser();
  const photo = await live.copyPhoto({ userId, url: data.user?.user_metadata.picture });
  expect(photo).not.toBe(before);
  // Copying also writes the new address to the profile, with no further step.
  expect((await myProfile()).avatar_url).toBe(photo);
  expect((await fetch(photo)).headers.get('content-type')).toMatch('image/');
  // An address that gives no photo must be refused with a readable message.
  await expect(live.copyPhoto({ userId, url: process.env.HOVI_BACKEND_URL! })).rejects.toThrow(
    'Couldn’t fetch your photo',
  );
});
