/*
 * Carries out the writes of the first run by handing each step to the core modules or straight to
 * the backend. The steps keep no state between them: ids and the created house go back to the
 * caller, who passes them on to later steps. A failure rejects the step's promise, save for one
 * flag that may fail quietly. Steps with several writes put them in a fixed order, so a failed
 * write keeps the later ones from running.
 */
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { markHouseless } from '@/core/flags/houseless';
import { markPreAuthTourSeen } from '@/core/flags/pre-auth-tour';
import { setHouseName } from '@/core/groups/groups';
import { addPlaceholderMember, removePlaceholder } from '@/core/groups/placeholders';
import { saveProfileAddress } from '@/core/people/home-address';
import { setUsername, updateProfile } from '@/core/people/profiles';
import { changeAvatar, copyAvatarFromUrl } from '@/core/photos/avatar';
import { deferPushAsk, holdPushAsk, releasePushAsk } from '@/core/push/push-ask';
import { ensureAndroidChannel, registerForPush } from '@/core/push/registration';
import { track } from '@/core/statistics/usage-statistics';
import { askPushPermission } from '@/platform/push';
import { mergeFeatures, mergeNotificationPrefs, profilePushPatch } from './choices';
import type { FlowEffects } from './effects';

/** The first run for real. */
export const LIVE_EFFECTS: FlowEffects = {
  markSignInReached: markPreAuthTourSeen,
  holdPushAsk,
  releasePushAsk,
  deferPushAsk,

  saveName: ({ userId, name }) => updateProfile(userId, { name }),
  // Awaiting inside `void` drops the answer but still lets a failure reach the caller.
  saveUsername: async (text) => void (await setUsername(text)),
  saveArrivedYear: ({ userId, year }) => updateProfile(userId, { arrived_year: year }),
  copyPhoto: ({ userId, url }) => copyAvatarFromUrl(userId, url),
  changePhoto: changeAvatar,
  // The spread comes first so that the separate `placeId` replaces the one in the address.
  saveAddress: ({ userId, address, placeId }) => saveProfileAddress(userId, { ...address, placeId }),

  async createHouse({ name, address, placeId }) {
    // Parts not filled in are empty texts and are sent as null; the street alone goes as it is.
    const { parts } = address;
    // The backend answers the same house again when only its first answer was lost.
    const house = await twice(() =>
      ask('create_house_with_address', {
        p_name: name,
        p_currency: 'AUD',
        p_address: address.formatted,
        p_addr_number: parts.number || null,
        p_addr_street: parts.street,
        p_addr_suburb: parts.suburb || null,
        p_addr_state: parts.state || null,
        p_addr_postcode: parts.postcode || null,
        p_addr_unit: parts.unit || null,
        p_lat: address.lat,
        p_lng: address.lng,
        p_place_id: placeId,
      }),
    );
    track('house_created', { house_id: house?.id ?? null });
    return house;
  },

  // Merges into the features of the house as handed over, not read anew, so the caller must pass a
  // current one. Features other than the two chosen stay as they were.
  async settleHouse({ house, features, seenBy }) {
    const change = { features: mergeFeatures(house.features, features) };
    await twice(() => supabase.from('houses').update(change).eq('id', house.id).throwOnError());
    // Comes after the house is updated: if that fails, the introduction isn't marked as over and
    // the user can try again.
    if (seenBy) await updateProfile(seenBy, { onboarding_seen: true });
  },

  async addSeat({ houseId, name }) {
    const seat = await addPlaceholderMember(houseId, name);
    return { id: seat.id, name: seat.name ?? name };
  },
  removeSeat: ({ houseId, seatId }) => removePlaceholder(houseId, seatId),
  renameHouse: async ({ houseId, name }) => void (await setHouseName(houseId, name)),

  async chooseNoHouse(userId) {
    await updateProfile(userId, { house_optional: true, onboarding_seen: true });
    // The profile already holds the choice at this point, so a failure to set this flag is
    // swallowed and the step still succeeds.
    await markHouseless(userId).catch(() => {});
  },

  // The choices live in two places: payments, social and news on the profile, expenses and
  // payments on the membership. Without a house only the profile is written.
  async saveFinish({ userId, houseId, prefs }) {
    await updateProfile(userId, { ...profilePushPatch(prefs), onboarding_seen: true });
    if (!houseId) return;
    // Skips memberships that have ended. No match gives null and ends the step quietly, while a
    // failed query throws.
    const { data: membership } = await supabase
      .from('house_members')
      .select('id, notification_prefs')
      .match({ house_id: houseId, user_id: userId })
      .is('left_at', null)
      .maybeSingle()
      .throwOnError();
    if (!membership) return;
    // The column is replaced as a whole, so the preferences just read are merged in to keep the
    // others.
    const change = { notification_prefs: mergeNotificationPrefs(membership.notification_prefs, prefs) };
    await twice(() => supabase.from('house_members').update(change).eq('id', membership.id).throwOnError());
  },

  async askNotifications() {
    // Comes before the question because Android 13 and later may not show it until a notification
    // channel exists.
    await ensureAndroidChannel();
    const { granted, canAskAgain } = await askPushPermission();
    if (granted) return 'granted';
    return canAskAgain ? 'can-ask' : 'blocked';
  },
  // Registers without prompting, since asking is left to `askNotifications`.
  registerForPush: async (userId) => void (await registerForPush(userId, { prompt: false })),
};
