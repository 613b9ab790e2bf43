import { supabase } from '@/core/backend/client';
import { reportHandled } from '@/core/crash-reports';
import { functionStatus, WordedError } from '@/core/problems';
import { settings } from '@/core/settings';

/** Deletes the signed-in account. Fails with a sentence for the user. */
export async function deleteAccount(): Promise<void> {
  const { error } = await supabase.functions.invoke('delete-account', { body: {} });
  if (error && !(functionStatus(error) === 401 && (await isGone()))) {
    throw new WordedError(await deleteAccountFailure(error), error);
  }
}

/** An earlier try has deleted it, and only the answer got lost. */
const isGone = async () => (await supabase.auth.getUser()).error?.code === 'user_not_found';

/** Reports why an account could not be deleted, and words it for the user. */
async function deleteAccountFailure(error: unknown): Promise<string> {
  const status = functionStatus(error);
  const detail = `${status ?? 'no response'}: ${await detailOf(error)}`;
  console.warn(`delete-account failed (${detail.replace(': ', '): ')}`);
  reportHandled(new Error(`delete-account ${detail}`), { where: 'delete-account' });
  if (status === null) return 'Couldn’t reach Hovi. Check your connection and try again.';
  if (status === 401) {
    return 'Your sign-in has expired, so your account is still here. Sign out, sign back in, and try again.';
  }
  return `Your account wasn’t deleted — something went wrong on our side. Try again in a minute, and if it keeps happening, email ${settings.supportEmail}.`;
}

/** What the backend says, else what the client kit does. */
async function detailOf(error: unknown): Promise<string> {
  const { message = String(error), context } = error as { message?: string; context?: Response };
  const answer = await Promise.resolve(context?.json?.()).catch(() => null);
  return typeof answer?.error === 'string' ? answer.error : message;
}
