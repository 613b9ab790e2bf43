import { useEffect, useState } from 'react';
import { onRefusal } from '@/core/backend/refusals';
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
/** Nobody can go on without an answer, so the question is put again by itself. */
const ASK_AGAIN_MS = 4000;
const TOO_MANY_MS = 60_000;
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
    let isFree = false;
    const settle = (answer: Partial<UsernameCheck>) => {
      isFree = answer.verdict === 'ok';
      if (wanted) setSettled({ value, verdict: null, error: null, ...answer });
    };
    const check = () => {
      isFree = false; // the answer may be a refusal itself
      if (!usernameShapeOk(value)) return settle({ verdict: 'invalid' });
      checkUsername(value).then(
        (verdict) => settle({ verdict }),
        (error) => {
          const tooMany = error?.code === 'WR001';
          settle({ error: tooMany ? 'Too many tries — give it a minute.' : 'Could not check that name.' });
          if (wanted) timer = setTimeout(check, tooMany ? TOO_MANY_MS : ASK_AGAIN_MS);
        },
      );
    };
    let timer = setTimeout(check, PAUSE_MS);
    // Perhaps of this very name, which somebody else has taken since.
    const stopListening = onRefusal(() => isFree && check());
    return () => {
      wanted = false;
      stopListening();
      clearTimeout(timer);
    };
  }, [value, own]);

  if (!value) return { value, ...UNASKED };
  if (own) return { value, ...UNASKED, verdict: 'current' };
  return settled.value === value ? { ...settled, checking: false } : { value, ...UNASKED, checking: true };
}
