import { useEffect, useState } from 'react';
import { useSteady } from '@/ui/base/use-steady';

/**
 * What `ask` answers for a key, once it has; a failed call leaves it unanswered. For a detail that a screen can do
 * without: it is asked for once, and neither kept nor brought up to date.
 */
export function useAnswer<Value>(
  key: string | null | undefined,
  ask: (key: string) => Promise<Value>,
): Value | undefined {
  const [answer, setAnswer] = useState<{ key: string; value: Value } | null>(null);
  const askNow = useSteady(ask);
  useEffect(() => {
    if (!key) return;
    let current = true;
    askNow(key).then(
      (value) => current && setAnswer({ key, value }),
      () => {},
    );
    return () => {
      current = false;
    };
  }, [key, askNow]);
  return answer && answer.key === key ? answer.value : undefined;
}
