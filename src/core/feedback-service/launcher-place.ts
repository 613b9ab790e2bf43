import { RILVA_SITE_KEY, rilvaEnabled } from './client';

export const SEND_FEEDBACK_PATH = '/send-feedback';
/** Screens whose last words stand in the launcher's corner and can't be scrolled clear of it. */
const FULL_ROUTES =
  /^\/(alert|chat|expense|expense-view|friend|hq\/support|intro|join|trip-joined|user)\/|^\/(add-expense|app-tour|how-hovi-works|new-account|onboarding|settle|split-intro|trip-comms|trip-intro|trip-settings|trip-settle)$/;
/** Screens with a floating action button in the launcher's corner. */
const FAB_ROUTES = ['/alerts', '/talk'];
const FAB_ROUTE_PREFIXES = ['/trip/'];
/** Screens with a wide button at the bottom. */
const BUTTON_ROUTES = ['/travel'];
export const FLOAT_SPOT_KEY = 'hovi.feedbackFloat.spot';

/** Where the user has dropped the launcher. */
export type FloatSpot = { side: 'left' | 'right'; fromBottom: number };

export function feedbackFloat({
  path,
  keyboardOpen,
  siteKey = RILVA_SITE_KEY,
}: {
  path: string;
  keyboardOpen: boolean;
  siteKey?: string;
}): { show: boolean; lift: 'none' | 'fab' | 'button' } {
  const bare = (path.split(/[?#]/, 1)[0] ?? '').replace(/\/+$/, '');
  const route = bare.startsWith('/') ? bare : `/${bare}`;
  if (!rilvaEnabled(siteKey) || route === SEND_FEEDBACK_PATH || FULL_ROUTES.test(route) || keyboardOpen)
    return { show: false, lift: 'none' };
  const overFab =
    FAB_ROUTES.includes(route) ||
    FAB_ROUTE_PREFIXES.some((prefix) => route.startsWith(prefix) && route.length > prefix.length);
  if (overFab) return { show: true, lift: 'fab' };
  return { show: true, lift: BUTTON_ROUTES.includes(route) ? 'button' : 'none' };
}

/** Where a dropped launcher settles: the nearer side, within the bounds above the bottom. */
export function snapFloat(drop: {
  x: number;
  y: number;
  pillW: number;
  pillH: number;
  screenW: number;
  screenH: number;
  minBottom: number;
  maxBottom: number;
}): FloatSpot {
  const { minBottom } = drop;
  const fromBottom = drop.screenH - (drop.y + drop.pillH);
  return {
    side: drop.x + drop.pillW / 2 < drop.screenW / 2 ? 'left' : 'right',
    fromBottom: Number.isFinite(fromBottom)
      ? Math.min(Math.max(fromBottom, minBottom), Math.max(minBottom, drop.maxBottom))
      : minBottom,
  };
}

export function parseFloatSpot(text: string | null | undefined): FloatSpot | null {
  try {
    const { side, fromBottom } = JSON.parse(text || 'null') as FloatSpot;
    const valid = (side === 'left' || side === 'right') && Number.isFinite(fromBottom) && fromBottom >= 0;
    return valid ? { side, fromBottom } : null;
  } catch {
    return null;
  }
}
