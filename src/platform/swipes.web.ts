/*
 * Lets pages turn by swiping once the latest press came from something other than a mouse.
 */
import { useEffect, useState } from 'react';
import type * as phone from './swipes';

/** A mouse that is dragged selects text. */
export const useSwipes: typeof phone.useSwipes = () => {
  const [byFinger, setByFinger] = useState(false);
  useEffect(() => {
    const press = (event: PointerEvent) => setByFinger(event.pointerType !== 'mouse');
    // Capturing hears the press even if an element inside stops it from bubbling.
    window.addEventListener('pointerdown', press, true);
    return () => window.removeEventListener('pointerdown', press, true);
  }, []);
  return byFinger;
};
