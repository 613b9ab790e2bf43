import { supabase } from '@/core/backend/client';
import { settings } from '@/core/settings';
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
import { palette } from '@/ui/palette';

const PENDING_KEY = 'hovi.push.pending-unregister';

export type PushRegistration =
  { token: string } | { token: null; reason: 'simulator' | 'denied' | 'unsupported' | 'error' };

/** An unbinding that a sign-out may cut short; the next start finishes it with this session's own token. */
type PendingUnregister = {
  token: string;
  userId: string;
  accessToken: string;
  /** Seconds since the epoch; 0 when the session had none. */
  expiresAt: number;
};

showPushesWhileOpen();

export const ensureAndroidChannel = () => createPushChannel('default', 'House updates', palette.marigold);

/** The phone's IANA time zone. */
export function deviceTimeZone(): string | null {
  try {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
    return timeZone && timeZone.length <= 64 ? timeZone : null;
  } catch {
    return null;
  }
}

/** Binds this phone's pushes to the signed-in account. With `prompt` off the user is never asked. */
export async function registerForPush(
  _userId: string,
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

    const binding = { p_token: token, p_platform: 'android' };
    const first = await supabase.rpc('register_push_token', { ...binding, p_timezone: deviceTimeZone() });
    const { error } = first.error ? await supabase.rpc('register_push_token', binding) : first;
    return error ? refused('error') : { token };
  } catch {
    return refused('error');
  }
}

/** Unbinds this phone from the account; true when nothing is left to unbind. */
export async function unregisterPush(): Promise<boolean> {
  const projectId = pushProjectId();
  let unbound = true;
  if (canReceivePushes() && projectId) {
    unbound = await unbind(projectId).catch(() => false);
  }
  try {
    await setBadge(0);
    await dismissDeliveredPushes();
  } catch {
    // The next notification sets them right.
  }
  return unbound;
}

async function unbind(projectId: string): Promise<boolean> {
  const token = await getPushToken(projectId);
  const { session } = (await supabase.auth.getSession()).data;
  if (session) {
    const record: PendingUnregister = {
      token,
      userId: session.user.id,
      accessToken: session.access_token,
      expiresAt: session.expires_at ?? 0,
    };
    await keychain?.set(PENDING_KEY, JSON.stringify(record)).catch(() => {});
  }
  const { error } = await supabase.from('push_tokens').delete().eq('token', token);
  if (error) return false;
  await keychain?.remove(PENDING_KEY).catch(() => {});
  return true;
}

/** Finishes an unbinding that the last sign-out cut short. */
export async function retryPendingUnregister(): Promise<void> {
  try {
    const stored = await keychain?.get(PENDING_KEY);
    if (!keychain || !stored) return;
    const { token, accessToken, expiresAt } = JSON.parse(stored) as Partial<PendingUnregister>;
    const { session } = (await supabase.auth.getSession()).data;
    const isLive = Boolean(expiresAt) && expiresAt! * 1000 > Date.now();
    if (session || !isLive || !token || !accessToken) {
      await keychain.remove(PENDING_KEY);
      return;
    }
    const address = `${settings.backendUrl}/rest/v1/push_tokens?token=eq.${encodeURIComponent(token)}`;
    const { ok, status } = await fetch(address, {
      method: 'DELETE',
      headers: { apikey: settings.backendKey, Authorization: `Bearer ${accessToken}` },
    });
    if (ok || status === 401) await keychain.remove(PENDING_KEY);
  } catch {
    // Kept for the next start.
  }
}
