import type { TrailEntry } from '@/core/diagnostics/trail-entry';
import { base64Bytes } from '@/core/photos/base64';
import { settings } from '@/core/settings';
import { type Appearance, parseAppearance } from './appearance';

/** The maker's own service for feedback and problem reports. Without an address or a key all of it is off. */
export const RILVA_API = settings.feedbackUrl ?? '';
export const RILVA_SITE_KEY = settings.feedbackUrl ? (settings.feedbackKey ?? '') : '';

const MESSAGE_MIN = 3;
export const MESSAGE_MAX = 4000;
const FEEDBACK_PAGE = 'Settings > Feedback';
const MAX_IMAGES = 3;
/** Decoded size of one screenshot. */
const IMAGE_MAX_BYTES = 1_572_864;
export const REQUEST_TIMEOUT_MS = 15_000;

const CONNECTION_PROBLEM = 'Couldn’t reach us. Check your connection and try again.';
const OTHER_PROBLEM = 'Something went wrong. Try again in a moment.';

/** Its message is the sentence shown to the user. */
export class RilvaError extends Error {
  override name = 'RilvaError';
}

type RilvaConfig = {
  /** Reports may carry screenshots. */
  screenshots: boolean;
  maxImages: number;
  /** Ask a signed-in user whether to be told of updates by e-mail. */
  askEmail: boolean;
  /** The service wants problem walls. */
  walls: boolean;
  appearance: Appearance;
};

export type FeedbackType = 'bug' | 'feature' | 'idea';

type FeedbackReport = {
  type: FeedbackType;
  message: string;
  /** Of a signed-out user. */
  email?: string | null;
  /** The signed-in user. */
  user?: { id: string; email?: string | null; name?: string | null } | null;
  notify?: boolean;
  /** JPEG images in base64. */
  images?: string[];
  userAgent: string;
  reporterId: string;
  trail?: TrailEntry[];
};

export type FeedbackReceipt = { id: string; number: number; status: string; updates_by_email: boolean };

/** An earlier report, as the service lists it. */
export type EarlierReport = {
  id: string;
  number?: number;
  type: string;
  status: string;
  message: string;
  created_at?: number;
  images?: number;
  merged?: boolean;
  updates_by_email?: boolean;
  reply?: string | null;
};

type RequestOptions = { siteKey?: string; fetchImpl?: typeof fetch; timeoutMs?: number };

export const rilvaEnabled = (siteKey = RILVA_SITE_KEY) => siteKey.trim() !== '';

export const DEFAULT_CONFIG: RilvaConfig = parseConfig(null);

export function parseConfig(reply: unknown): RilvaConfig {
  const fields = (typeof reply === 'object' && reply !== null ? reply : {}) as Record<string, unknown>;
  const screenshots = fields.screenshots === true;
  const most = Number.isFinite(fields.max_images) ? Math.floor(fields.max_images as number) : MAX_IMAGES;
  const askEmail = fields.ask_email;
  return {
    screenshots,
    maxImages: screenshots ? Math.min(Math.max(most, 0), MAX_IMAGES) : 0,
    askEmail: !(askEmail === false || (typeof askEmail === 'string' && askEmail.toLowerCase() === 'off')),
    walls: fields.walls === true,
    appearance: parseAppearance(fields.appearance),
  };
}

export async function fetchRilvaConfig(options: RequestOptions = {}): Promise<RilvaConfig> {
  const { siteKey = RILVA_SITE_KEY } = options;
  return parseConfig(await request(`/v1/config?site_key=${encodeURIComponent(siteKey)}`, {}, options));
}

let sharedConfig: Promise<RilvaConfig> | null = null;

/** The configuration, asked once in a run; the defaults when the service is off or does not answer. */
export function getRilvaConfig(): Promise<RilvaConfig> {
  sharedConfig ??= rilvaEnabled()
    ? fetchRilvaConfig().catch(() => DEFAULT_CONFIG)
    : Promise.resolve(DEFAULT_CONFIG);
  return sharedConfig;
}

/** The sentence that says why this message cannot be sent, or null. */
export function messageProblem(text: string): string | null {
  const { length } = text.trim();
  if (length < MESSAGE_MIN) return 'Write a few words first.';
  if (length > MESSAGE_MAX) return `That’s too long — keep it under ${MESSAGE_MAX} characters.`;
  return null;
}

export async function sendFeedback(
  report: FeedbackReport,
  options: RequestOptions = {},
): Promise<FeedbackReceipt> {
  const images = report.images ?? [];
  const problem =
    messageProblem(report.message) ??
    (images.length > MAX_IMAGES ? `Add up to ${MAX_IMAGES} screenshots.` : null) ??
    (images.some((image) => base64Bytes(image) > IMAGE_MAX_BYTES)
      ? 'One of the screenshots is too big. Try a different one.'
      : null);
  if (problem) throw new RilvaError(problem);
  const reply = (await request(
    '/v1/feedback',
    {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(feedbackBody(report, options.siteKey ?? RILVA_SITE_KEY)),
    },
    options,
  )) as Partial<FeedbackReceipt> | null;
  return {
    id: reply?.id ?? '',
    number: reply?.number ?? 0,
    status: reply?.status ?? 'new',
    updates_by_email: reply?.updates_by_email === true,
  };
}

function feedbackBody(report: FeedbackReport, siteKey: string): Record<string, unknown> {
  const trimmed = (text?: string | null) => text?.trim() || undefined;
  const { user, trail } = report;
  const images = (report.images ?? []).filter(Boolean).slice(0, MAX_IMAGES);
  return {
    site_key: siteKey,
    type: report.type,
    message: report.message.trim(),
    email: user?.id ? undefined : trimmed(report.email),
    user: user?.id ? { id: user.id, email: trimmed(user.email), name: trimmed(user.name) } : undefined,
    notify: user?.id ? report.notify : undefined,
    images: images.length ? images.map((data) => ({ data })) : undefined,
    page_url: FEEDBACK_PAGE,
    user_agent: report.userAgent,
    reporter_id: report.reporterId,
    trail: trail?.length ? trail : undefined,
  };
}

/** The reports this phone sent before, newest first. */
export async function fetchMyRequests(
  reporterId: string,
  options: RequestOptions = {},
): Promise<EarlierReport[]> {
  const { siteKey = RILVA_SITE_KEY } = options;
  const query = `site_key=${encodeURIComponent(siteKey)}&reporter_id=${encodeURIComponent(reporterId)}&v=0.8.0`;
  const reply = (await request(`/v1/feedback/mine?${query}`, {}, options)) as { items?: unknown } | null;
  if (!Array.isArray(reply?.items)) return [];
  return (reply.items as EarlierReport[]).sort((a, b) => (b.created_at ?? 0) - (a.created_at ?? 0));
}

/** One request; the time limit covers the sending and the reading of the answer. */
async function request(path: string, init: RequestInit, options: RequestOptions): Promise<unknown> {
  const { fetchImpl = fetch, timeoutMs = REQUEST_TIMEOUT_MS } = options;
  const abort = new AbortController();
  const timedOut = new Promise<never>((_, reject) => {
    abort.signal.addEventListener('abort', () => reject(new RilvaError(CONNECTION_PROBLEM)));
  });
  const timer = setTimeout(() => abort.abort(), timeoutMs);
  try {
    const response = await Promise.race([
      fetchImpl(`${RILVA_API}${path}`, {
        ...init,
        headers: { Accept: 'application/json', ...init.headers },
        signal: abort.signal,
      }).catch(() => {
        throw new RilvaError(CONNECTION_PROBLEM);
      }),
      timedOut,
    ]);
    const body = await Promise.race([response.json().catch(() => null), timedOut]);
    if (response.status === 429) {
      throw new RilvaError('You’ve sent a lot this hour. Try again a bit later.');
    }
    if (response.ok) return body;
    const told = (body as { error?: unknown } | null)?.error;
    throw new RilvaError(typeof told === 'string' && told.trim() ? told : OTHER_PROBLEM);
  } finally {
    clearTimeout(timer);
  }
}
