import type { PickedAddress } from '@/core/address';
import type { GroupRecord } from '@/core/records';
import type { FeatureChoices, NotificationChoices } from './choices';

/** "replay" and "preview" show the first-run screens without writing anything. */
export type FlowMode = 'live' | 'replay' | 'preview';

type NewHouse = Pick<GroupRecord, 'id' | 'name' | 'features'> & Partial<GroupRecord>;

/** What the first-run screens write. Each step throws what went wrong; the screens call them through `attempt`. */
export type FlowEffects = {
  markSignInReached(): Promise<void>;
  holdPushAsk(): Promise<void>;
  releasePushAsk(): Promise<void>;
  deferPushAsk(): Promise<void>;
  saveName(change: { userId: string; name: string }): Promise<void>;
  saveUsername(text: string): Promise<void>;
  saveArrivedYear(change: { userId: string; year: number | null }): Promise<void>;
  /** Answers the stored photo's address. */
  copyPhoto(photo: { userId: string; url: string }): Promise<string>;
  /** Answers the new photo's address, or null when the user chose none. */
  changePhoto(userId: string): Promise<string | null>;
  saveAddress(change: { userId: string; address: PickedAddress; placeId: string }): Promise<void>;
  createHouse(house: { name: string; address: PickedAddress; placeId: string }): Promise<NewHouse>;
  /** Sets the house's features; `seenBy` names the user for whom the introduction is over. */
  settleHouse(change: { house: NewHouse; features: FeatureChoices; seenBy?: string | null }): Promise<void>;
  addSeat(seat: { houseId: string; name: string }): Promise<{ id: string; name: string }>;
  removeSeat(seat: { houseId: string; seatId: string }): Promise<void>;
  renameHouse(change: { houseId: string; name: string }): Promise<void>;
  chooseNoHouse(userId: string): Promise<void>;
  saveFinish(change: { userId: string; houseId?: string | null; prefs: NotificationChoices }): Promise<void>;
  /** Null outside the live flow. */
  askNotifications(): Promise<'granted' | 'can-ask' | 'blocked' | null>;
  registerForPush(userId: string): Promise<void>;
};

export const PREVIEW_HOUSE_ID = 'preview';

const nothing = async () => {};

export const PREVIEW_EFFECTS: FlowEffects = {
  markSignInReached: nothing,
  holdPushAsk: nothing,
  releasePushAsk: nothing,
  deferPushAsk: nothing,
  saveName: nothing,
  saveUsername: nothing,
  saveArrivedYear: nothing,
  copyPhoto: async ({ url }) => url,
  changePhoto: async () => null,
  saveAddress: nothing,
  createHouse: async ({ name }) => ({ id: PREVIEW_HOUSE_ID, name, features: null }),
  settleHouse: nothing,
  addSeat: async ({ name }) => ({ id: `preview-${name}`, name }),
  removeSeat: nothing,
  renameHouse: nothing,
  chooseNoHouse: nothing,
  saveFinish: nothing,
  askNotifications: async () => null,
  registerForPush: nothing,
};

export const flowEffects = (mode: FlowMode, live: FlowEffects) => (mode === 'live' ? live : PREVIEW_EFFECTS);
