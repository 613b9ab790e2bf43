import { supabase } from './client';
import { fourTimes } from './twice';

/** Calls a function of the backend and gives its answer; a refusal or a lost connection is thrown. */
export async function ask<Answer = void>(name: string, args?: Record<string, unknown>): Promise<Answer> {
  const { data } = await supabase.rpc(name as never, args as never).throwOnError();
  return data as Answer;
}

/** The same for a function that changes nothing: a lost answer is asked for again. */
export const lookUp = <Answer>(name: string, args?: Record<string, unknown>): Promise<Answer> =>
  fourTimes(() => ask<Answer>(name, args));
