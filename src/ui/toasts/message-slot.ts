import { createSignal } from '@/platform/signal';
/** Holds at most one passing message. Each has a number of its own, so that nobody takes away a newer one. */
export function createMessageSlot<Message extends { id: number }>() {
  const changed = createSignal<[Message | null]>();
  let nextId = 1;
  let current: Message | null = null;

  function change(message: Message | null): void {
    current = message;
    changed.raise(message);
  }

  return {
    current: () => current,
    /** Replaces what stands there; answers the new message's number. */
    put(message: Omit<Message, 'id'>): number {
      const id = nextId++;
      change({ ...message, id } as Message);
      return id;
    },
    /** Whether that message was still there. */
    remove(id: number): boolean {
      if (current?.id !== id) return false;
      change(null);
      return true;
    },
    /** The listener hears of the present message at once. */
    subscribe(listener: (message: Message | null) => void): () => void {
      const stop = changed.listen(listener);
      listener(current);
      return stop;
    },
  };
}
