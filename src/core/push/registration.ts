import { supabase } from '@/core/backend/client';
import { currentUserId } from '@/core/backend/current-user';
import { whenSessionEnds } from '@/core/session/session-end';
import { keychain } from '@/platform/keychain';
import {
  askPushPermission,
  canReceivePushes,
  createPushChannel,
  dismissDeliveredPushes,
  getPushToken,
  pushesSupported,
  pushProjectId,
  readPushPermission,
  setBadge,
  showPushesWhileOpen,
} from '@/platform/push';
import { palette } from '@/ui/base/palette';

const BINDING_KEY = 'hovi.push.binding';

export type PushRegistration =
  { token: string } | { token: null; reason: 'simulator' | 'denied' | 'unsupported' | 'error' };

/**
 * Whose pushes this phone gets. It is written down before the backend learns of it and forgotten only once the backend
 * has let go of it, so that a sign-out without a network can be finished later.
 */
type Binding = { token: string; userId: string };

showPushesWhileOpen();

export const ensureAndroidChannel = () => createPushChannel('House updates', palette.marigold);

/** The phone's IANA time zone. */
function deviceTimeZone(): string | null {
  try {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
    return timeZone && timeZone.length <= 64 ? timeZone : null;
  } catch {
    return null;
  }
}

/** Binds this phone's pushes to the signed-in account. With `prompt` off the user is never asked. */
export async function registerForPush(
  userId: string,
  { prompt = true }: { prompt?: boolean } = {},
): Promise<PushRegistration> {
  const refused = (reason: 'simulator' | 'denied' | 'unsupported' | 'error') =>
    ({ token: null, reason }) as const;
  if (!pushesSupported) return refused('unsupported');
  if (!canReceivePushes()) return refused('simulator');
  try {
    await ensureAndroidChannel();
    let { granted, canAskAgain } = await readPushPermission();
    if (!granted && canAskAgain && prompt) ({ granted } = await askPushPermission());
    if (!granted) return refused('denied');

    const projectId = pushProjectId();
    const token = projectId && (await getPushToken(projectId).catch(() => null));
    if (!token) return refused('unsupported');

    const former = await readBinding();
    if (former && former.userId !== userId && !(await release())) return refused('error');
    await keychain?.set(BINDING_KEY, JSON.stringify({ token, userId } satisfies Binding));
    const phone = { p_token: token, p_platform: 'android' };
    const first = await supabase.rpc('register_push_token', { ...phone, p_timezone: deviceTimeZone() });
    const { error } = first.error ? await supabase.rpc('register_push_token', phone) : first;
    return error ? refused('error') : { token };
  } catch {
    return refused('error');
  }
}

/** Unbinds this phone from its account; true when nothing is left to unbind. */
export async function unregisterPush(): Promise<boolean> {
  const unbound = await release().catch(() => false);
  try {
    await setBadge(0);
    await dismissDeliveredPushes();
  } catch {
    // The next notification sets them right.
  }
  return unbound;
}

async function readBinding(): Promise<Binding | null> {
  const stored = await keychain?.get(BINDING_KEY);
  return stored ? (JSON.parse(stored) as Binding) : null;
}

/** Needs no session: it can run after one has ended, and while somebody else is signed in. */
async function release(): Promise<boolean> {
  const binding = await readBinding();
  if (!binding) return true;
  const { token: p_token, userId: p_user } = binding;
  const { error } = await supabase.rpc('release_push_token', { p_token, p_user });
  if (error) return false;
  if ((await readBinding())?.userId === p_user) await keychain?.remove(BINDING_KEY);
  return true;
}

/** Finishes an unbinding that could not get through when its session ended. */
export async function retryPendingUnregister(): Promise<void> {
  try {
    const binding = await readBinding();
    if (binding && binding.userId !== (await currentUserId())) await release();
  } catch {
    // Kept for the next start.
  }
}

// The backend lets go of a phone with its session; the phone forgets what it was bound to and shows.
whenSessionEnds(() => void unregisterPush());
