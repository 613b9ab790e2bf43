import * as SplashScreen from 'expo-splash-screen';

let hidden = false;

/** Keeps the phone's start picture up until the app has something to show. */
export function holdSplash(): void {
  SplashScreen.preventAutoHideAsync().catch(() => {});
}

/** Asked for by whoever is ready first; only the first time counts. */
export function hideSplash(): void {
  if (hidden) return;
  hidden = true;
  SplashScreen.hideAsync().catch(() => {});
}
