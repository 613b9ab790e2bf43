import { useEffect, useRef, useState } from 'react';

type Typed = { text: string /** What stood there before. */; over: string };

/**
 * A field over a stored text that others change too. It follows that text until somebody types here; only what was
 * typed is saved, once the field or the page is left. `save` answers false when the field must keep it.
 */
export function useTypedOver(stored: string, save: (text: string) => Promise<boolean>) {
  const [typed, setTyped] = useState<Typed | null>(null);
  const saving = useRef<Typed | null>(null);

  async function leave(): Promise<void> {
    if (!typed || typed === saving.current) return;
    saving.current = typed;
    const text = typed.text.trim();
    if (text === typed.over.trim() || (await save(text))) {
      setTyped((now) => (now === typed ? null : now && { ...now, over: text }));
    } else saving.current = null;
  }

  // A sheet that is swiped away may never say that a field was left.
  const latest = useRef(leave);
  useEffect(() => {
    latest.current = leave;
  });
  useEffect(() => () => void latest.current(), []);

  return {
    value: typed?.text ?? stored,
    onChangeText: (text: string) => setTyped((now) => ({ text, over: now?.over ?? stored })),
    onBlur: () => void leave(),
  };
}
