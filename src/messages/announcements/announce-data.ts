import { supabase } from '@/core/backend/client';
import { WordedError } from '@/core/problems';

export type AnnounceKind = 'announcement' | 'news';
export type Announcing = { kind: AnnounceKind; title: string; body: string; path?: string };
type Counted = { people?: number; devices?: number; accepted?: number; pushed?: number };

async function announce(body: object): Promise<Counted> {
  const { data, error } = await supabase.functions.invoke<Counted>('announce', { body });
  if (!error) return data ?? {};
  // The sentence of the refusal stands in the answer itself.
  const answer = await (error.context as Response | undefined)?.json?.().catch(() => null);
  const sentence = answer?.message ?? answer?.error;
  throw sentence ? new WordedError(sentence, error) : error;
}

/** Whom an announcement of this kind would reach; nothing is sent. */
export async function countReach(kind: AnnounceKind): Promise<{ people: number; devices: number }> {
  const { people = 0, devices = 0 } = await announce({ kind, title: 'x', body: 'x', dry_run: true });
  return { people, devices };
}

/** The same request id stands for the same announcement, however often it is sent. */
export async function sendAnnouncement(announcing: Announcing, requestId: string) {
  const { people = 0, accepted, pushed = 0 } = await announce({ ...announcing, request_id: requestId });
  return { people, phones: accepted ?? pushed };
}
