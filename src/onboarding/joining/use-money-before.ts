import { useEffect, useState } from 'react';
import { useSession } from '@/core/session/session-provider';
import { fetchMoneyBefore } from '@/house';

/**
 * Not everybody begins at nothing: a sentence about the user's money in a group they have just joined, the empty text
 * when they are square. Undefined until it is known, null when it cannot be read.
 */
export function useMoneyBefore(groupId: string | null): string | null | undefined {
  const userId = useSession().session?.user.id;
  const [before, setBefore] = useState<string | null>();
  useEffect(() => {
    if (!groupId || !userId) return;
    fetchMoneyBefore(groupId, userId).then(setBefore, () => setBefore(null));
  }, [groupId, userId]);
  return before;
}
