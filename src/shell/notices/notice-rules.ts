import type { Row } from '@/database';

/** A short word from the maker to everybody. */
export type ServiceNotice = Omit<Row<'service_notices'>, 'tone' | 'active'> & { tone: 'warning' | 'info' };

const DISMISSED_MAX = 50;

const clean = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null;

/** A row of the backend or of the phone's store as a notice; null when it lacks what a notice needs. */
export function normalizeNotice(row: unknown): ServiceNotice | null {
  const { id, title, message, tone, link_url, link_label, starts_at, ends_at, dismissible, created_at } =
    (row ?? {}) as Partial<Record<keyof ServiceNotice, unknown>>;
  const needed = { id: clean(id), message: clean(message), starts_at: clean(starts_at) };
  if (!needed.id || !needed.message || !needed.starts_at) return null;
  const link = clean(link_url);
  return {
    id: needed.id,
    title: clean(title),
    message: needed.message,
    tone: tone === 'warning' ? 'warning' : 'info',
    link_url: link && /^https?:\/\//i.test(link) ? link : null,
    link_label: clean(link_label),
    starts_at: needed.starts_at,
    ends_at: clean(ends_at),
    dismissible: dismissible !== false,
    created_at: clean(created_at) ?? needed.starts_at,
  };
}

/** From its start until just before its end. */
export function isNoticeLive({ starts_at, ends_at }: ServiceNotice, now: number): boolean {
  return Date.parse(starts_at) <= now && (ends_at === null || Date.parse(ends_at) > now);
}

/** The newest live notice that the user has not dismissed. */
export function currentNotice(
  notices: readonly ServiceNotice[],
  now: number,
  dismissedIds: readonly string[],
): ServiceNotice | null {
  const [newest] = notices
    .filter((notice) => isNoticeLive(notice, now))
    .filter(({ id, dismissible }) => !dismissible || !dismissedIds.includes(id))
    .sort(
      (a, b) =>
        Date.parse(b.starts_at) - Date.parse(a.starts_at) ||
        (Date.parse(b.created_at) || 0) - (Date.parse(a.created_at) || 0),
    );
  return newest ?? null;
}

export const withDismissed = (ids: readonly string[], id: string): string[] =>
  [...ids.filter((each) => each !== id), id].slice(-DISMISSED_MAX);

/** The next moment at which another notice may be the current one. */
export function nextNoticeChange(notices: readonly ServiceNotice[], now: number): number | null {
  const times = notices
    .flatMap(({ starts_at, ends_at }) => [Date.parse(starts_at), Date.parse(ends_at ?? '')])
    .filter((time) => time > now);
  return times.length ? Math.min(...times) : null;
}
