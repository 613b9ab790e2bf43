import { useEffect } from 'react';
import { currentUserId } from '@/core/backend/current-user';
import { createSharedValue } from '@/core/data/shared-value';
import { resolveHouseless } from '@/core/gate/gate-rules';
import { updateProfile } from '@/core/people/profiles';
import { useSession } from '@/core/session/session-provider';
import { recall, remember } from '@/platform/plain-store';

/** Where older versions kept the flag; the account has it now. */
const DEVICE_KEY = 'hovi:houseless:v1';

/** The choice made during this run, and whose it is. */
const choice = createSharedValue<{ userId: string; houseless: boolean } | null>(null);
/** Null until it has been read. */
const deviceFlag = createSharedValue<boolean | null>(null);
let asked = false;

async function readDeviceFlag(): Promise<void> {
  if (asked) return;
  asked = true;
  const stored = await recall(DEVICE_KEY);
  // A choice made during the read has set it already.
  if (deviceFlag.get() === null) deviceFlag.set(stored === 'yes');
}

/** Whether the signed-in user has chosen to use the app without a house; null while not known. */
export function useHouseless(): boolean | null {
  const { session, profile } = useSession();
  const chosen = choice.useValue();
  const device = deviceFlag.useValue();
  useEffect(() => void readDeviceFlag(), []);
  const userId = session?.user.id;
  return resolveHouseless({
    override: chosen && chosen.userId === userId ? chosen.houseless : null,
    profileFlag: profile && profile.id === userId ? profile.house_optional : null,
    deviceFlag: device,
  });
}

/** For the given user, else the one signed in. Holds at once, also when it cannot be saved. */
export const markHouseless = (userId?: string) => setHouseless(true, userId);
export const clearHouseless = (userId?: string) => setHouseless(false, userId);

async function setHouseless(houseless: boolean, givenId?: string): Promise<void> {
  const userId = givenId ?? (await currentUserId());
  if (!userId) return;
  choice.set({ userId, houseless });
  deviceFlag.set(false);
  await remember(DEVICE_KEY, null);
  await updateProfile(userId, { house_optional: houseless }).catch(() => {});
}

/** Moves a flag that an older version left on this phone to the account. */
export async function adoptDeviceFlag(userId: string, houseOptional: boolean | null): Promise<void> {
  if (deviceFlag.get() && houseOptional !== true) await markHouseless(userId);
}
