import type { Answer, Arguments, FunctionName } from './answers';
import { supabase } from './client';
import { fourTimes } from './twice';

/** Nothing to pass where a function takes nothing, or nothing that it needs. */
type Passed<Name extends FunctionName> =
  Record<never, never> extends Arguments<Name> ? [args?: Arguments<Name>] : [args: Arguments<Name>];

/** Calls a function of the backend and gives its answer; a refusal or a lost connection is thrown. */
export async function ask<Name extends FunctionName>(
  name: Name,
  ...[args]: Passed<Name>
): Promise<Answer<Name>> {
  const { data } = await supabase.rpc(name, args as Arguments<Name>).throwOnError();
  return data as Answer<Name>;
}

/** The same for a function that changes nothing: a lost answer is asked for again. */
export const lookUp = <Name extends FunctionName>(name: Name, ...args: Passed<Name>): Promise<Answer<Name>> =>
  fourTimes(() => ask(name, ...args));
