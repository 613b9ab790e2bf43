import { useIsFocused } from 'expo-router';
import { type ReactNode, useContext } from 'react';
import { InFrontContext } from '@/ui/base/in-front';

/** Around a screen: the phone itself keeps users from what lies behind or beside the screen in front. */
export function InFront({ children }: { holds?: boolean; name?: string; children: ReactNode }) {
  const focused = useIsFocused();
  const around = useContext(InFrontContext);
  return <InFrontContext value={focused && around}>{children}</InFrontContext>;
}
