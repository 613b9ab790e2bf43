import { PUBLISHABLE_KEY, type Secrets } from './backend';
import type { Caller } from './http';
import { readToken } from './tokens';

/** Why nobody can be made of a request's key and token. */
export type Unknown = 'no key' | 'wrong key' | 'expired token' | 'wrong token';

const ROLES = ['anon', 'authenticated', 'service_role'];

/** Who asks. The key names a role; a session's token, sent as bearer, names a person and wins over it. */
export function identify(
  key: string | null | undefined,
  bearer: string | null | undefined,
  secrets: Secrets,
): Caller | Unknown {
  const byKey = key ? ownerOfKey(key, secrets) : undefined;
  if (key && !byKey) return 'wrong key';
  if (bearer) return ownerOfKey(bearer, secrets) ?? ownerOfToken(bearer, secrets);
  return byKey ?? 'no key';
}

function ownerOfKey(key: string, secrets: Secrets): Caller | undefined {
  if (key === PUBLISHABLE_KEY) return { role: 'anon', claims: { role: 'anon' } };
  if (key === secrets.secretKey) return { role: 'service_role', claims: { role: 'service_role' } };
  return undefined;
}

function ownerOfToken(token: string, secrets: Secrets): Caller | Unknown {
  const claims = readToken(token, secrets.jwt);
  // Id tokens and signed addresses carry the same signature, but no role: they open no session.
  if (!claims || !ROLES.includes(claims.role as string)) return 'wrong token';
  if (typeof claims.exp !== 'number' || claims.exp * 1000 <= Date.now()) return 'expired token';
  return { role: claims.role as Caller['role'], claims };
}
