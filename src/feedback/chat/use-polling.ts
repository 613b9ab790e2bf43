import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { AppState } from 'react-native';

const EVERY_MS = 30_000;

/** Loads at once and then again and again, as long as somebody looks at the screen. */
export function usePolling(load: () => Promise<void>): void {
  useFocusEffect(
    useCallback(() => {
      void load();
      const timer = setInterval(() => void load(), EVERY_MS);
      const foreground = AppState.addEventListener('change', (state) => {
        if (state === 'active') void load();
      });
      return () => {
        clearInterval(timer);
        foreground.remove();
      };
    }, [load]),
  );
}
