import { useEffect, useState } from 'react';
import { checkUsername } from './profiles';
import { normaliseUsername, type UsernameVerdict, usernameShapeOk } from './usernames';

export type UsernameCheck = {
  /** The normalised username that the rest is about. */
  value: string;
  /** "current": the user's own. */
  verdict: UsernameVerdict | 'current' | null;
  checking: boolean;
  error: string | null;
};

const PAUSE_MS = 350;
const UNASKED = { verdict: null, checking: false, error: null } as const;

/** Whether the username in a field can be the user's, asked whenever the typing pauses. */
export function useUsernameCheck(typed: string, current: string | null | undefined): UsernameCheck {
  const value = normaliseUsername(typed);
  const own = value !== '' && value === current;
  const [settled, setSettled] = useState<Omit<UsernameCheck, 'checking'>>({
    value: '',
    verdict: null,
    error: null,
  });

  useEffect(() => {
    if (!value || own) return;
    let wanted = true;
    const settle = (answer: Partial<UsernameCheck>) => {
      if (wanted) setSettled({ value, verdict: null, error: null, ...answer });
    };
    const timer = setTimeout(() => {
      if (!usernameShapeOk(value)) return settle({ verdict: 'invalid' });
      checkUsername(value).then(
        (verdict) => settle({ verdict }),
        (error) =>
          settle({
            error:
              error?.code === 'WR001' ? 'Too many tries — give it a minute.' : 'Could not check that name.',
          }),
      );
    }, PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [value, own]);

  if (!value) return { value, ...UNASKED };
  if (own) return { value, ...UNASKED, verdict: 'current' };
  return settled.value === value ? { ...settled, checking: false } : { value, ...UNASKED, checking: true };
}
