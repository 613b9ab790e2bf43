import { type Href, router } from 'expo-router';

/** By then a sheet that went back has gone. */
const GONE_MS = 260;

/** Leaves a sheet for another screen; two screens moving at once would get in each other's way. */
export function leaveSheetFor(path: Href, how: 'push' | 'navigate' = 'push'): void {
  router.back();
  setTimeout(() => router[how](path), GONE_MS);
}
