import type { UsernameCheck } from '@/core/people/use-username-check';
import { cutText } from '@/money/text';

const FULL_NAME_MAX = 60;
/** The name of somebody who gives none and whose email gives none. */
const FALLBACK_NAME = 'Hovi member';
const USERNAME_HINT = '3 to 20 characters: lowercase letters, numbers and _';

/** Addresses behind which Apple hides the real one. */
const RELAY = /@privaterelay\.appleid\.com$/i;

/** A name while it is typed: single spaces, one of them perhaps at its end. */
export const cleanName = (text: string) =>
  cutText(text.replace(/\s+/g, ' ').replace(/^ /, ''), FULL_NAME_MAX);

const nameReady = (name: string) => name.trim() !== '';

export function fallbackName(email: string | null | undefined): string {
  const address = email?.trim() ?? '';
  if (RELAY.test(address)) return FALLBACK_NAME;
  return cleanName(address.split('@')[0]!).trim() || FALLBACK_NAME;
}

/** Whether the profile step wants a name: Apple tells one, and its users need not give any. */
type NameAsk = 'required' | 'given' | 'optional';

export function nameAsk({
  provider,
  knownName,
  typed,
}: {
  provider: string | null | undefined;
  knownName: string;
  /** The user has changed the field. */
  typed: boolean;
}): NameAsk {
  if (provider !== 'apple') return 'required';
  return knownName.trim() && !typed ? 'given' : 'optional';
}

/** The name to save. */
export function profileName({
  ask,
  knownName,
  typed,
  email,
}: {
  ask: NameAsk;
  knownName: string;
  typed: string;
  email: string | null | undefined;
}): string {
  if (ask === 'given') return knownName.trim();
  return typed.trim() || (ask === 'optional' ? fallbackName(email) : '');
}

type UsernameStatus = { text: string; tone: 'muted' | 'positive' | 'negative'; free: boolean };

/** The line under the username. */
export function usernameStatus({ value, verdict, checking, error }: UsernameCheck): UsernameStatus {
  const hint: UsernameStatus = { text: USERNAME_HINT, tone: 'muted', free: false };
  if (!value || verdict === 'invalid') return hint;
  if (verdict === 'current') return { text: `@${value} is yours`, tone: 'positive', free: true };
  if (checking) return { text: `Checking @${value}…`, tone: 'muted', free: false };
  if (error) return { text: error, tone: 'negative', free: false };
  if (verdict === 'ok') return { text: `@${value} is free`, tone: 'positive', free: true };
  return verdict ? { text: `@${value} is taken`, tone: 'negative', free: false } : hint;
}

/** Whether the profile step may go on. */
export function profileReady({
  name,
  nameOptional,
  usernameOk,
  year,
  asksAddress,
  addressPicked,
}: {
  name: string;
  nameOptional: boolean;
  usernameOk: boolean;
  /** Of arriving in Australia; 0 for those who are not asked. */
  year: number | null;
  asksAddress: boolean;
  addressPicked: boolean;
}): boolean {
  if (!(nameOptional || nameReady(name)) || !usernameOk || year === null) return false;
  return !asksAddress || addressPicked;
}
