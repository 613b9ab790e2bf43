import { useCallback, useMemo, useState } from 'react';

type Own<Message> = { message: Message; pending: boolean };

/**
 * A conversation as it was last loaded, with the messages written here in between: each shows from the press on
 * send, and its stored copy takes its place once a load brings it.
 */
export function useOwnMessages<Message extends { id: string }>() {
  const [loaded, setLoaded] = useState<Message[]>([]);
  const [own, setOwn] = useState<Own<Message>[]>([]);

  const messages = useMemo(() => {
    const stored = new Set(loaded.map(({ id }) => id));
    return [...loaded, ...own.map(({ message }) => message).filter(({ id }) => !stored.has(id))];
  }, [loaded, own]);
  const pending = useMemo(
    () => new Set(own.filter((entry) => entry.pending).map(({ message }) => message.id)),
    [own],
  );

  const add = useCallback(
    (message: Message) =>
      setOwn((present) => [
        ...present.filter((entry) => entry.message.id !== message.id),
        { message, pending: true },
      ]),
    [],
  );
  /** It is stored, perhaps under another id. */
  const confirm = useCallback(
    (id: string, storedId = id) =>
      setOwn((present) =>
        present.map((entry) =>
          entry.message.id === id ? { message: { ...entry.message, id: storedId }, pending: false } : entry,
        ),
      ),
    [],
  );
  const drop = useCallback(
    (id: string) => setOwn((present) => present.filter(({ message }) => message.id !== id)),
    [],
  );
  return { messages, pending, show: setLoaded, add, confirm, drop };
}

/** A text that couldn't be sent goes back in front of what was typed since. */
export const textBack = (failed: string, typed: string) => (typed.trim() ? `${failed}\n${typed}` : failed);
