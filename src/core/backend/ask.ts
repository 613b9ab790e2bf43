import { supabase } from './client';

/** Calls a function of the backend and gives its answer; a refusal or a lost connection is thrown. */
export async function ask<Answer = void>(name: string, args?: Record<string, unknown>): Promise<Answer> {
  const { data } = await supabase.rpc(name, args).throwOnError();
  return data as Answer;
}
