import { type Href, router } from 'expo-router';

/** Back to the screen before, or to the given place when there is none. */
export function goBackOr(fallback: Href): void {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}

/** Opens a place with nothing behind it: no way back leads to what an earlier state or user had open. */
export function openAlone(path: string): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(path as Href);
}
