import { type Href, router } from 'expo-router';

/** Back to the screen before, or to the given place when there is none. */
export function goBackOr(fallback: Href): void {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}
