import type { Breadcrumb, Event } from '@sentry/react-native';
import { requestPath } from './scrub';

/** Where the crash kit notes the address of a request or page, or a part of one. */
const ADDRESSES = ['url', 'http.url', 'from', 'to'];
const QUERIES = ['http.query', 'http.fragment'];

const withPathsOnly = (data: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(data)
      .filter(([key]) => !QUERIES.includes(key))
      .map(([key, value]) => [
        key,
        ADDRESSES.includes(key) && typeof value === 'string' ? requestPath(value) : value,
      ]),
  );

/** What a crash report tells of a step that led to it. An address may hold what somebody searched for, or a code. */
export function tidyStep(step: Breadcrumb): Breadcrumb | null {
  // A browser quotes the words on what was pressed: names, amounts, a street.
  if (step.category?.startsWith('ui.')) return null;
  return step.data ? { ...step, data: withPathsOnly(step.data) } : step;
}

/** The same for a whole report: the page it is from, and the requests that a trace has timed. */
export function tidyReport<Report extends Event>(report: Report): Report {
  const { request, spans } = report;
  return {
    ...report,
    ...(request && {
      request: {
        url: request.url && requestPath(request.url),
        headers: { 'User-Agent': request.headers?.['User-Agent'] ?? '' },
      },
    }),
    ...(spans && {
      spans: spans.map((span) => ({
        ...span,
        description: span.description?.replace(/\S+:\/\/\S+/, requestPath),
        data: withPathsOnly(span.data),
      })),
    }),
  };
}
