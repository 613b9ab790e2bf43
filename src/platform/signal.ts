/** Something that happens now and then, and whoever listens for it. */
export function createSignal<News extends unknown[] = []>() {
  const listeners = new Set<(...news: News) => void>();
  return {
    raise(...news: News): void {
      for (const listener of [...listeners]) listener(...news);
    },
    /** Answers how to stop listening. */
    listen(listener: (...news: News) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
