import { useEffect, useSyncExternalStore } from 'react';
import { createSignal } from '@/platform/signal';

const changed = createSignal();
let openMenus = 0;
const isOpen = () => openMenus > 0;

/** Says for as long as `open` that a menu takes the room around its button. */
export function useOpenMenu(open: boolean): void {
  useEffect(() => {
    if (!open) return;
    openMenus += 1;
    changed.raise();
    return () => {
      openMenus -= 1;
      changed.raise();
    };
  }, [open]);
}

/** For what floats above every screen: nothing may lie on a menu's choices. */
export const useAnyMenuOpen = (): boolean => useSyncExternalStore(changed.listen, isOpen, isOpen);
