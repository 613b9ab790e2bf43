import type { GroupRecord } from '@/core/records';
import { settings } from '@/core/settings';
import { plural } from '@/money/text';

/** Where links into the app lead: scheme and host. */
export const JOIN_ORIGIN = settings.webOrigin.replace(/\/+$/, '');

/** How many hours the join code of a house or trip works. */
export const INVITE_TTL_HOURS = 24;

/** The code in capitals, when the text is one: join codes and claim codes have one shape. */
export function normaliseInviteCode(text: string | null | undefined): string | null {
  const code = (text ?? '').trim().toUpperCase();
  return /^([0-9A-Z]{6}|[0-9A-Z]{8})$/.test(code) ? code : null;
}

const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
const HOST = escaped(JOIN_ORIGIN.replace(/^\w+:\/\//, ''));

/** A link to the web or into the app, its code ended by what can follow a code in a link or in a sentence. */
const JOIN_LINK = new RegExp(
  `(?:(?:^|[\\s(<"']|//)(?:www\\.)?${HOST}|(?:^|[^a-z0-9+.-])hovi:/)/join/([a-z0-9]{8}|[a-z0-9]{6})(?=[/?#\\s]|$)`,
  'i',
);

/** The code that a text is, or that a join link in it carries. */
export const inviteCodeFromText = (text: string | null | undefined): string | null =>
  normaliseInviteCode(text) ?? normaliseInviteCode(JOIN_LINK.exec((text ?? '').trim())?.[1]);

/**
 * What a code field shows of the text typed or pasted into it. `notOurs`: the text is a link, but no invitation of
 * this app.
 */
export function codeFieldValue(text: string): { code: string; notOurs: boolean } {
  const code = inviteCodeFromText(text);
  if (code) return { code, notOurs: false };
  if (/[:/]/.test(text)) return { code: '', notOurs: true };
  return {
    code: text
      .replace(/[^a-z0-9]/gi, '')
      .toUpperCase()
      .slice(0, 8),
    notOurs: false,
  };
}

export const joinUrl = (code: string) =>
  `${JOIN_ORIGIN}/join/${encodeURIComponent(code.trim().toUpperCase())}`;

type CodeHolder = Pick<GroupRecord, 'invite_code_expires_at'> | null | undefined;

const HOUR_MS = 3_600_000;
/** When codes were found to work, by their expiry. */
const foundWorking = new Map<string | null | undefined, number>();

/** The backend has just said that the code with this expiry works, whatever the clock of this phone makes of it. */
export const noteWorkingCode = (expiresAt: string) => void foundWorking.set(expiresAt, Date.now());

/** Milliseconds; not a number for a group without a code. */
function timeLeft(group: CodeHolder): number {
  const left = Date.parse(group?.invite_code_expires_at ?? '') - Date.now();
  const found = foundWorking.get(group?.invite_code_expires_at);
  return left > 0 || found === undefined ? left : found + HOUR_MS - Date.now();
}

export const inviteExpired = (group: CodeHolder) => !(timeLeft(group) > 0);

/** "59 minutes", "23 hours": how long the group's code still works. */
export function inviteExpiresIn(group: CodeHolder): string | null {
  if (inviteExpired(group)) return null;
  const minutes = Math.floor(timeLeft(group) / 60_000);
  return minutes < 60 ? plural(Math.max(1, minutes), 'minute') : plural(Math.floor(minutes / 60), 'hour');
}
