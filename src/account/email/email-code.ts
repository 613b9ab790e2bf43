import type { AuthError } from '@supabase/supabase-js';

/** Digits of a code that proves an address. */
export const CODE_LENGTH = 6;

export const normaliseEmail = (text: string) => text.trim().toLowerCase();
export const looksLikeEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(normaliseEmail(text));
export const codeDigits = (text: string) => text.replace(/\D/g, '').slice(0, CODE_LENGTH);

type Failure = Partial<Pick<AuthError, 'message' | 'code' | 'status'>> | null;

const tooMany = ({ status, code, message = '' }: NonNullable<Failure>) =>
  status === 429 ||
  code === 'over_email_send_rate_limit' ||
  code === 'over_request_rate_limit' ||
  /rate limit|for security purposes/i.test(message);

/** Why no code could be sent. */
function sendCodeErrorMessage(error: unknown): string {
  const failure = (error ?? {}) as NonNullable<Failure>;
  if (tooMany(failure)) return 'We’ve sent a lot of codes just now — give it a minute and try again.';
  if (failure.code === 'email_address_invalid' || /invalid/i.test(failure.message ?? '')) {
    return 'That email address doesn’t look right. Check it and try again.';
  }
  return 'We couldn’t send a code just now. Check your connection and try again.';
}

/** Why a code was not taken. */
export function verifyCodeErrorMessage(error: unknown): string {
  const failure = (error ?? {}) as NonNullable<Failure>;
  if (tooMany(failure)) return 'Too many tries for now — give it a minute, then try again.';
  if (failure.code === 'otp_expired' || /expired|invalid/i.test(failure.message ?? '')) {
    return 'That code is wrong or has expired. Try again, or resend a new one.';
  }
  return UNCHECKED_CODE;
}

export const UNCHECKED_CODE = 'We couldn’t check that code. Check your connection and try again.';

/** The same for a new address: it may belong to somebody else. */
export function changeEmailErrorMessage(error: unknown): string {
  const { message = '' } = (error ?? {}) as NonNullable<Failure>;
  return /already|registered|exists/i.test(message)
    ? 'That address is already on another Hovi account.'
    : sendCodeErrorMessage(error);
}
