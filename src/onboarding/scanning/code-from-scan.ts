import { JOIN_ORIGIN, normaliseInviteCode } from '@/core/invitations/join-codes';

const host = JOIN_ORIGIN.replace(/^\w+:\/\//, '').replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
/** Houses' own codes are hexadecimal; other links are none of a house. */
const HOVI_JOIN_QR = new RegExp(`${host}/join/([0-9a-f]{6})(?:[/?#]|$)`, 'i');

/** The house code that a scanned QR code holds. */
export const codeFromScan = (text: string): string | null =>
  normaliseInviteCode(text) ?? normaliseInviteCode(HOVI_JOIN_QR.exec(text)?.[1]);
