const PARAMETER = /^\[{1,2}(\.\.\.)?[a-z_]\w*\]{1,2}$/i;
const WORD = /^\+?[a-z][a-z0-9-]*$/;

/** The name of a screen: its route, without the ids in it. */
export function routePattern(segments: readonly string[]): string {
  const shown = segments.filter((segment) => !/^\(.*\)$/.test(segment));
  return `/${shown.map((segment) => (PARAMETER.test(segment) || WORD.test(segment) ? segment : '[param]')).join('/')}`;
}

/** The country of a locale like "en-AU". */
export function regionFromLocale(locale: string | null | undefined): string | null {
  const [, ...parts] = (locale ?? '').replaceAll('_', '-').split('-');
  return parts.find((part) => /^[a-z]{2}$/i.test(part))?.toUpperCase() ?? null;
}

const JUST_MADE_MS = 60_000;

/** Whether this sign-in is the one that made the account. */
export function isNewAccount(user: { created_at?: string; last_sign_in_at?: string }): boolean {
  const between = Date.parse(user.last_sign_in_at ?? '') - Date.parse(user.created_at ?? '');
  return Math.abs(between) < JUST_MADE_MS;
}
