import { isRecordId } from '@/core/backend/record-id';

const RULES: [pattern: RegExp, replacement: string][] = [
  [/[^\s@<>()"',;:]+@[^\s@<>()"',;:]+\.[a-z]{2,}/gi, '[email]'],
  [/\beyJ[\w-]{6,}\.[\w-]{6,}(?:\.[\w-]+)?/g, '[token]'],
  [/\bbearer\s+\S+/gi, 'Bearer [token]'],
  [/\b[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}\b/gi, '[id]'],
  [/\b(?:r|pk|sk|rk|tok|key)_[a-z0-9]{12,}\b/gi, '[id]'],
  [/\b(?=[a-f]*\d)[0-9a-f]{16,}\b/gi, '[id]'],
  [/[$€£¥₹]\s?\d[\d,]*(?:\.\d+)?/g, '[amount]'],
  [/\b\d{6,}\b/g, '[n]'],
];

/** An error may quote a whole photo, over which the patterns would run for seconds. */
const LONGEST = 4000;

/** The text without e-mail addresses, tokens, ids, amounts and long numbers. */
export function scrub(text: string): string {
  return RULES.reduce(
    (result, [pattern, replacement]) => result.replace(pattern, replacement),
    text.slice(0, LONGEST),
  );
}

/** The path of an address, without its query and with ids replaced, so that it names no record. */
export function requestPath(address: string): string {
  let path = address;
  const scheme = path.indexOf('://');
  if (scheme >= 0) {
    const start = path.indexOf('/', scheme + 3);
    path = start >= 0 ? path.slice(start) : '/';
  }
  path = path.split(/[?#]/, 1)[0] || '/';
  const joined = path
    .split('/')
    .map((segment) => (looksLikeId(segment) ? ':id' : segment))
    .join('/');
  return joined.startsWith('/') ? joined : `/${joined}`;
}

function looksLikeId(segment: string): boolean {
  return (
    /\d{4}/.test(segment) ||
    /^\d+$/.test(segment) ||
    (/[0-9a-f-]{16}/i.test(segment) && /\d/.test(segment)) ||
    /@|%40/.test(segment) ||
    segment.length > 40 ||
    isRecordId(segment)
  );
}
