export const CONNECTION_LINE = 'Check your connection and try again.';
export const NOTHING_CHANGED = 'Nothing was changed.';

/** Sentences that say no more than that something failed. */
const GENERIC_OPENING = /^(could not|couldn.t|something went wrong|try again)/i;
const NETWORK_NAMES = ['AbortError', 'TimeoutError', 'FunctionsFetchError'];
const NETWORK_PHRASES =
  /network request failed|network request timed out|the request timed out|failed to fetch|fetch failed|network ?error|the network connection was lost|internet connection appears to be offline|ENOTFOUND|ECONNREFUSED|ECONNRESET|EAI_AGAIN/i;

type ErrorFields = {
  name?: unknown;
  message?: unknown;
  code?: unknown;
  details?: unknown;
  hint?: unknown;
  status?: unknown;
  context?: { status?: unknown } | null;
};

const fieldsOf = (error: unknown): ErrorFields =>
  typeof error === 'object' && error !== null ? (error as ErrorFields) : {};

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  const { message } = fieldsOf(error);
  return typeof message === 'string' ? message : '';
}

export type ProblemText = { message?: string; details: string | null };

/** What a problem alert says; the technical text stands apart, as details. */
export function problemWords({
  message,
  plain,
  nothingChanged = false,
  error,
}: {
  /** A sentence of the caller. */
  message?: string | null;
  /** The feature's own sentence for this error. */
  plain?: string | null;
  nothingChanged?: boolean;
  error?: unknown;
}): ProblemText {
  const parts = [
    plainOrNull(plain, error),
    message?.trim(),
    nothingChanged && NOTHING_CHANGED,
    isNetworkError(error) && CONNECTION_LINE,
  ].filter(Boolean);
  const text = parts.join(' ');
  const details = rawDetail(error);
  return { ...(text ? { message: text } : {}), details: details === text ? null : details };
}

/** The plain sentence, unless it only repeats the error or says nothing of its own. */
export function plainOrNull(plain: string | null | undefined, error: unknown): string | null {
  const text = plain?.trim() ?? '';
  if (!text || text === messageOf(error).trim() || GENERIC_OPENING.test(text)) return null;
  return text;
}

/** Whether the backend was not reached, as against a refusal of the backend. */
export function isNetworkError(error: unknown): boolean {
  const { name, code } = fieldsOf(error);
  if (typeof name === 'string' && NETWORK_NAMES.includes(name)) return true;
  if (typeof code === 'string' && /^[0-9A-Z]{5}$/.test(code)) return false;
  return NETWORK_PHRASES.test(messageOf(error));
}

export function rawDetail(error: unknown): string | null {
  const { details, hint, code, status, context } = fieldsOf(error);
  const lines = [
    messageOf(error).trim(),
    ...[details, hint].filter((line) => typeof line === 'string' && line.trim()),
  ].filter(Boolean);
  const http = context?.status ?? status;
  const tail = [
    typeof code === 'number' || (typeof code === 'string' && code) ? String(code) : null,
    typeof http === 'number' ? `HTTP ${http}` : null,
  ].filter(Boolean);
  if (tail.length) lines.push(`(${tail.join(' · ')})`);
  return lines.join('\n') || null;
}

/** The HTTP status of a failed edge-function call; null when no answer arrived. */
export function functionStatus(error: unknown): number | null {
  const { status, context } = fieldsOf(error);
  if (typeof context?.status === 'number') return context.status;
  return typeof status === 'number' ? status : null;
}

export const isTooManyRequests = (error: unknown) => functionStatus(error) === 429;
