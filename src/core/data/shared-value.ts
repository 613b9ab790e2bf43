import { useSyncExternalStore } from 'react';
import { createSignal } from '@/platform/signal';

/** One value for the whole app: whoever shows it hears of every change at once. */
export function createSharedValue<T>(initial: T) {
  let value = initial;
  const changed = createSignal();
  const get = () => value;
  return {
    get,
    set(next: T): void {
      if (Object.is(next, value)) return;
      value = next;
      changed.raise();
    },
    subscribe: changed.listen,
    useValue: () => useSyncExternalStore(changed.listen, get, get),
  };
}
