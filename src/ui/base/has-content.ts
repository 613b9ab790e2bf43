import type { ReactNode } from 'react';

/** Whether a node draws something, as a 0 does. */
export const hasContent = (node: ReactNode): boolean =>
  node !== undefined && node !== null && node !== false && node !== '';
