export const CONNECTION_LINE = 'Check your connection and try again.';
export const NOTHING_CHANGED = 'Nothing was changed.';

/** Sentences that say no more than that something failed. */
const GENERIC_OPENING = /^(could not|couldn.t|something went wrong|that didn.t work|try again)/i;
const NETWORK_NAMES = ['AbortError', 'TimeoutError', 'FunctionsFetchError', 'AuthRetryableFetchError'];
const NETWORK_PHRASES =
  /network request failed|network request timed out|the request timed out|failed to fetch|load failed|fetch failed|network ?error|the network connection was lost|internet connection appears to be offline|ENOTFOUND|ECONNREFUSED|ECONNRESET|EAI_AGAIN/i;
/** A page in place of an answer: of a gateway, or of the wireless network that wants a sign-in first. */
const PAGE = /^\s*<(!doctype|html)/i;

const DATABASE_CODE = /^([0-9A-Z]{5}|PGRST\d{3})$/;
/** With these the database, or the service before it, could not take the request. */
const UNREACHED_CODE = /^(08[0-9A-Z]{3}|53300|57P0[123]|PGRST0\d\d)$/;
/** The backend's own codes, whose messages are sentences for people. */
const OWN_CODE = /^(W[A-Z]|HN|PS|PT)\d{3}$/;
/** The backend words some of the database's codes too; the database itself writes no sentences. */
const SENTENCE = /^[A-Z].*\.$/;
/** A value that a table's limits refuse, without a sentence of its own. */
const LIMIT_CODE = /^(23514|22001|22003)$/;
const TOO_MUCH = 'That is longer or larger than Hovi can keep.';
/** Without a sentence it comes from a table's rules: the app offers only what was the user's to do when it last looked. */
const NO_RIGHT_CODE = '42501';
const NO_RIGHT = 'You no longer have access to that.';
/** Files are refused without a code, and a day has room for only so many. */
const NO_FILE_MESSAGE = /violates row-level security/;
const NO_FILE = 'You’re no longer in that group, or have added 200 photos today.';
/** Wrong values, missing rights, rows that are gone: the same request fails every time. */
const LASTING_CODE = /^(2[23][0-9A-Z]{3}|42501|PGRST116)$/;

type ErrorFields = {
  name?: unknown;
  message?: unknown;
  code?: unknown;
  details?: unknown;
  hint?: unknown;
  status?: unknown;
  context?: { status?: unknown } | null;
};

/** A failure in words for people. The cause is what the backend or the phone said. */
export class WordedError extends Error {
  readonly code?: string;

  constructor(sentence: string, cause?: unknown) {
    super(sentence, { cause });
    const { code } = fieldsOf(cause);
    if (typeof code === 'string') this.code = code;
  }
}

/** What failed at first, behind the words that were found for it. */
const sourceOf = (error: unknown): unknown =>
  error instanceof WordedError && error.cause ? sourceOf(error.cause) : error;

const fieldsOf = (error: unknown): ErrorFields =>
  typeof error === 'object' && error !== null ? (error as ErrorFields) : {};

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  const { message } = fieldsOf(error);
  return typeof message === 'string' ? message.trim() : '';
}

/** The code with which the backend refused something; empty for any other failure. */
export function codeOf(error: unknown): string {
  const { code } = fieldsOf(sourceOf(error));
  return typeof code === 'string' ? code : '';
}

/** Whether the backend was not reached or its answer got lost, as against a refusal of the backend. */
export function isNetworkError(error: unknown): boolean {
  const source = sourceOf(error);
  const { name } = fieldsOf(source);
  if (typeof name === 'string' && NETWORK_NAMES.includes(name)) return true;
  const code = codeOf(source);
  if (DATABASE_CODE.test(code)) return UNREACHED_CODE.test(code);
  const message = messageOf(source);
  return NETWORK_PHRASES.test(message) || PAGE.test(message);
}

/** Whether the backend has answered that it stored nothing; after any other failure nobody knows. */
export const provesNothingChanged = (error: unknown): boolean =>
  DATABASE_CODE.test(codeOf(error)) && !isNetworkError(error);

/** Whether the same request would be refused again. */
export const isRefusal = (error: unknown): boolean =>
  !isNetworkError(error) && (refusalOf(error) !== null || LASTING_CODE.test(codeOf(error)));

/** The backend's own sentence for a refusal. */
function refusalOf(error: unknown): string | null {
  const code = codeOf(error);
  const message = messageOf(sourceOf(error));
  const isOwn = OWN_CODE.test(code) || (DATABASE_CODE.test(code) && SENTENCE.test(message));
  if (!isOwn && LIMIT_CODE.test(code)) return TOO_MUCH;
  if (!isOwn && code === NO_RIGHT_CODE) return NO_RIGHT;
  if (!isOwn && NO_FILE_MESSAGE.test(message)) return NO_FILE;
  return isOwn && !code.startsWith('PGRST') ? message || null : null;
}

/** What can be told of a failure besides the caller's own sentence. */
const sentenceOf = (error: unknown): string | null =>
  error instanceof WordedError ? error.message : refusalOf(error);

/**
 * One sentence about a failure, for a toast, a banner, a field or a question: the backend's for a refusal, else the
 * caller's own. Technical text is never shown.
 */
export function failureWords(error: unknown, otherwise: string): string {
  // These alone don't say what has failed; the caller's sentence does.
  const saysLittle = [CONNECTION_LINE, 'Something went wrong.'];
  if (error instanceof WordedError && !saysLittle.includes(error.message)) return error.message;
  if (!isNetworkError(error)) return refusalOf(error) ?? otherwise;
  const failed = otherwise.replace(
    /^Something went wrong\.|\s*(Check your connection|Try again)[^.]*\.$/g,
    '',
  );
  return failed ? `${failed} ${CONNECTION_LINE}` : CONNECTION_LINE;
}

export type BannerProblem = { message: string; retry?: () => void };

/** What a banner says about a failure, with a way to try again where that may help. */
export const bannerProblem = (
  error: unknown,
  words: string | ((error: unknown) => string),
  retry: () => void,
): BannerProblem => ({
  message: typeof words === 'string' ? failureWords(error, words) : words(error),
  ...(!isRefusal(error) && { retry }),
});

export type ProblemText = { message?: string; details: string | null };

/** What a problem alert says under its title; the technical text stands apart, as details. */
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
  /** The step does all or nothing. A sentence of the caller's says in its own way that nothing was done. */
  nothingChanged?: boolean | string;
  error?: unknown;
}): ProblemText {
  const lost = isNetworkError(error);
  const reason = lost ? null : (plainOrNull(plain, error) ?? plainOrNull(sentenceOf(error), error));
  const outcome = nothingChanged && outcomeOf(error, nothingChanged, reason);
  const parts = [reason, message?.trim(), outcome, lost && CONNECTION_LINE];
  const text = parts.filter(Boolean).join(' ');
  const details = rawDetail(error);
  return { ...(text ? { message: text } : {}), details: details === text ? null : details };
}

/** Only an answer of the backend proves that nothing was changed. */
function outcomeOf(error: unknown, unchanged: true | string, reason: string | null): string | null {
  const own = unchanged !== true;
  // "It's still waiting." may be untrue of what was refused since it is gone.
  if (provesNothingChanged(error)) return own ? (reason ? null : unchanged) : NOTHING_CHANGED;
  // The phone itself has refused.
  if (sourceOf(error) instanceof WordedError) return null;
  const unsure = own ? 'It may have gone through.' : 'It may have been saved.';
  return isNetworkError(error) ? unsure : `${unsure} Try again to make sure.`;
}

/** The plain sentence, unless it is technical or says nothing of its own. */
function plainOrNull(plain: string | null | undefined, error: unknown): string | null {
  const text = plain?.trim() ?? '';
  if (!text || GENERIC_OPENING.test(text)) return null;
  return text === messageOf(error) && text !== sentenceOf(error) ? null : text;
}

export function rawDetail(error: unknown): string | null {
  const source = sourceOf(error);
  const { details, hint, code, status, context } = fieldsOf(source);
  const lines = [
    messageOf(source),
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
  const { status, context } = fieldsOf(sourceOf(error));
  if (typeof context?.status === 'number') return context.status;
  return typeof status === 'number' ? status : null;
}

export const isTooManyRequests = (error: unknown) => functionStatus(error) === 429;
