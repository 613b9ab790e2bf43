import { supabase } from './client';

/** Whose calls the backend sees at this moment; null while nobody is signed in. */
export async function currentUserId(): Promise<string | null> {
  const { session } = (await supabase.auth.getSession()).data;
  return session?.user.id ?? null;
}
