import type { ReactNode } from 'react';

/** Around a screen: the phone itself keeps users from what lies behind or beside the screen in front. */
export function InFront({ children }: { holds?: boolean; children: ReactNode }) {
  return children;
}
