import { useEffect, useState } from 'react';
import { fonts } from '@/ui/tokens';
import type * as phone from './use-inter';

/** Text that appears before its typeface has come changes its looks once; nobody waits longer for that. */
const PATIENCE_MS = 150;

/** The page asks for the files before the program runs, so they are mostly there by now. */
const arrived = Promise.all(Object.values(fonts).map((family) => document.fonts.load(`16px ${family}`)));

export const useInter: typeof phone.useInter = () => {
  const [done, setDone] = useState(false);
  useEffect(() => {
    const end = () => setDone(true);
    const timer = setTimeout(end, PATIENCE_MS);
    arrived.then(end, end);
    return () => clearTimeout(timer);
  }, []);
  return done;
};
