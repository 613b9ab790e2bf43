const listeners = new Set<() => void>();

/** Called after every write that other screens must know of: focused ones load again. */
export function dataChanged(): void {
  for (const listener of [...listeners]) listener();
}

export function onDataChanged(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
