import { createHash } from 'node:crypto';
import { readToken, signToken } from '../tokens';

/** A person as the stand-in for the Google account chooser knows them. */
type GooglePerson = { name: string; email: string; picture?: string };

/** What an id token says about its person. */
export type GoogleClaims = {
  iss: string;
  sub: string;
  email: string;
  email_verified: true;
  name: string;
  picture?: string;
  nonce?: string;
  exp: number;
};

const VALID_SECONDS = 3600;
const ISSUER = 'https://accounts.google.com';

/** A key of its own: no session or signed address passes for an id token, nor the other way round. */
const keyFor = (jwtSecret: string) => `${jwtSecret}/id-token`;

/** The id that Google would keep for this address, whatever the person calls themselves. */
const subjectOf = (email: string) =>
  BigInt(`0x${createHash('sha256').update(email).digest('hex').slice(0, 16)}`)
    .toString()
    .padStart(21, '1');

/** `nonce` is the hash that the app sent to the chooser, if it sent one. */
export function issueIdToken(
  { name, email, picture }: GooglePerson,
  jwtSecret: string,
  nonce?: string,
): string {
  const address = email.trim().toLowerCase();
  const claims: GoogleClaims = {
    iss: ISSUER,
    sub: subjectOf(address),
    email: address,
    email_verified: true,
    name: name.trim(),
    ...(picture && { picture }),
    ...(nonce && { nonce }),
    exp: Math.floor(Date.now() / 1000) + VALID_SECONDS,
  };
  return signToken(claims, keyFor(jwtSecret));
}

/** The claims of an id token that this backend's chooser issued and that still holds, else null. */
export function readIdToken(token: string, jwtSecret: string): GoogleClaims | null {
  const claims = readToken(token, keyFor(jwtSecret)) as GoogleClaims | null;
  return claims && claims.exp * 1000 > Date.now() ? claims : null;
}
