/** Something that happens now and then, and whoever listens for it. */
export function createSignal() {
  const listeners = new Set<() => void>();
  return {
    raise(): void {
      for (const listener of [...listeners]) listener();
    },
    listen(listener: () => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
