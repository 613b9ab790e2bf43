import { useEffect } from 'react';
import { createSharedValue } from '@/core/data/shared-value';
import { recall, remember } from '@/platform/plain-store';

const KEY = 'hovi:preauth-tour:v1';

/** Null until it has been read. */
const seen = createSharedValue<boolean | null>(null);

/** Whether this phone has shown the welcome story; null while not known. */
export function usePreAuthTourSeen(): boolean | null {
  useEffect(() => {
    if (seen.get() === null) void read();
  }, []);
  return seen.useValue();
}

async function read(): Promise<void> {
  // What cannot be read counts as not seen: the gate waits for an answer.
  const stored = await recall(KEY);
  if (seen.get() === null) seen.set(stored === 'seen');
}

export async function markPreAuthTourSeen(): Promise<void> {
  seen.set(true);
  await remember(KEY, 'seen');
}
