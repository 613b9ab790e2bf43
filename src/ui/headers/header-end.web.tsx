/*
 * Marks a place in a screen's header and lets a part of the same screen find that element in the
 * DOM.
 */
import { useLayoutEffect, useState } from 'react';
import type * as phone from './header-end';

export const HeaderEnd = () => <div data-header-end="" style={{ display: 'contents' }} />;

export const useHeaderEnd: typeof phone.useHeaderEnd = (part) => {
  const [place, setPlace] = useState<Element | null>(null);
  // The ref is filled only after the commit, so the first render returns null and the lookup then
  // renders again.
  useLayoutEffect(() => {
    const screen = (part.current as Element | null)?.closest('[data-screen]');
    setPlace(screen?.querySelector('[data-header-end]') ?? null);
  }, [part]);
  return place;
};
