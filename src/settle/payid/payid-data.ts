import { lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { codeOf } from '@/core/problems';
import { cleanPayId } from './payid-rules';

/** By user. */
export type PayIds = ReadonlyMap<string, string>;

/** Codes of a backend that keeps no PayIDs: its function or table is missing. */
const MISSING = ['PGRST202', 'PGRST205', '42P01', '42883'];

/** The answer, or `none` from a backend without PayIDs. */
async function orNone<Answer>(read: PromiseLike<Answer>, none: Answer): Promise<Answer> {
  try {
    return await read;
  } catch (error) {
    if (MISSING.includes(codeOf(error))) return none;
    throw error;
  }
}

export async function fetchMyPayId(userId: string): Promise<string | null> {
  const own = supabase.from('payids').select('payid').eq('user_id', userId).maybeSingle().throwOnError();
  const row = await orNone(
    own.then(({ data }) => data),
    null,
  );
  return row?.payid ?? null;
}

/** A blank text removes it. Answers what is stored then. */
export async function saveMyPayId(userId: string, text: string): Promise<string | null> {
  const payid = cleanPayId(text);
  if (!payid) {
    await twice(() => supabase.from('payids').delete().eq('user_id', userId).throwOnError());
    return null;
  }
  await twice(() =>
    supabase.from('payids').upsert({ user_id: userId, payid }, { onConflict: 'user_id' }).throwOnError(),
  );
  return payid;
}

/** Those of other people, as far as the user may see them. */
export async function fetchPayIds(userIds: readonly string[]): Promise<PayIds> {
  const ids = [...new Set(userIds)];
  if (!ids.length) return new Map();
  const rows = await orNone(lookUp('payids_for', { p_ids: ids }), null);
  return new Map((rows ?? []).map(({ user_id, payid }) => [user_id, payid]));
}
