import { type Href, router } from 'expo-router';
import { hasOpenedScreens } from './once-per-press';

/** Back to the screen before, or to the given place when there is none. For a press; after a wait see `useLeave`. */
export function goBackOr(fallback: Href): void {
  if (!router.canGoBack()) router.replace(fallback);
  else if (hasOpenedScreens() || fallback === '/') router.back();
  else router.dismissTo(fallback);
}
