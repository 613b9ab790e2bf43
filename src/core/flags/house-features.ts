import { fetchGroup, updateGroupSettings } from '@/core/groups/groups';
import type { GroupRecord } from '@/core/records';
import type { HoviIconName } from '@/ui/icons/hovi-icon';

type HouseFeature = {
  key: string;
  title: string;
  blurb: string;
  icon: HoviIconName;
  /** For houses that have not switched it. */
  defaultOn: boolean;
  /** Before its launch a feature is off everywhere. */
  launched: boolean;
};

/** What a house can switch on and off. */
const HOUSE_FEATURES: readonly HouseFeature[] = [
  {
    key: 'rosters',
    title: 'Rosters',
    blurb: 'Cooking, cleaning, bins — who is on today.',
    icon: 'roster',
    defaultOn: true,
    launched: false,
  },
  {
    key: 'meal',
    title: "Tonight's meal",
    blurb: 'The cook says what is going on the table.',
    icon: 'house-rules',
    defaultOn: true,
    launched: false,
  },
  {
    key: 'alerts',
    title: 'House alerts',
    blurb: 'Broadcast something the whole house needs to know.',
    icon: 'house-alert',
    defaultOn: true,
    launched: true,
  },
  {
    key: 'shopping',
    title: 'Shopping list',
    blurb: 'A shared list of what the house is out of.',
    icon: 'shopping',
    defaultOn: true,
    launched: true,
  },
  {
    key: 'offers',
    title: 'Offers',
    blurb: 'Deals worth having from shops the house already uses.',
    icon: 'offers-discounts',
    defaultOn: true,
    launched: true,
  },
];

export const LAUNCHED_FEATURES = HOUSE_FEATURES.filter(({ launched }) => launched);

export function isFeatureOn(house: Pick<GroupRecord, 'features'> | null | undefined, key: string): boolean {
  const feature = HOUSE_FEATURES.find((entry) => entry.key === key);
  if (feature && !feature.launched) return false;
  const chosen: unknown = house?.features?.[key];
  return typeof chosen === 'boolean' ? chosen : (feature?.defaultOn ?? false);
}

/** Switches a feature of the house. All switches are written together, so this begins with what they are by now. */
export async function setFeature(houseId: string, key: string, on: boolean): Promise<void> {
  const house = await fetchGroup(houseId);
  await updateGroupSettings(houseId, { features: { ...house?.features, [key]: on } });
}
