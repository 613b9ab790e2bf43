import { supabase } from './client';
import { twice } from './twice';

/**
 * Calls an edge function that may be called again: it tells and mails nothing twice. So a lost answer is asked for once
 * more. A failure is thrown.
 */
export const callFunction = <Answer = unknown>(name: string, body: object): Promise<Answer> =>
  twice(async () => {
    const { data, error } = await supabase.functions.invoke<Answer>(name, { body });
    if (error) throw error;
    return data as Answer;
  });
