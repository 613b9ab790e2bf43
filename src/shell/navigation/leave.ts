import { type Href, router, useNavigation } from 'expo-router';
import { useCallback } from 'react';
import { goBackOr } from '@/platform/go-back';

/** What lay over a screen is on its way out for so long. */
const COVER_LEAVES_MS = 300;
const SHEET_LEAVES_MS = 350;

export { goBackOr };

/** Closes the sheet in front, and then goes on: two screens that move at once get in each other's way. */
export function afterClosing(goOn: () => void, ms = SHEET_LEAVES_MS): void {
  goBackOr('/');
  setTimeout(goOn, ms);
}

/**
 * The way out for a screen that has been working: it leads away only while that screen is still in front. An answer
 * that comes later would close another. Answers whether it left.
 */
export function useLeave(fallback: Href): () => boolean {
  const navigation = useNavigation();
  return useCallback(() => {
    if (navigation.isFocused()) {
      goBackOr(fallback);
      return true;
    }
    // An alert, say, lies over it: it goes once that has. A screen that has been left never comes to the front again.
    const stop = navigation.addListener('focus', () => {
      stop();
      setTimeout(() => navigation.isFocused() && goBackOr(fallback), COVER_LEAVES_MS);
    });
    return false;
  }, [navigation, fallback]);
}

/** Tells at any later moment whether the screen around is still the one in front. Ask before going on from it. */
export function useInFront(): () => boolean {
  const navigation = useNavigation();
  return useCallback(() => navigation.isFocused(), [navigation]);
}

/** Opens a place with nothing behind it: no way back leads to what an earlier state or user had open. */
export function openAlone(path: string): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(path as Href);
}
