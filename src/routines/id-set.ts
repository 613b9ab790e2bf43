/**
 * Adds and removes ids by building a new set, so the given one never changes.
 */
export type IdSet = ReadonlySet<string>;

export const NO_IDS: IdSet = new Set();

export const withIds = (set: IdSet, ids: readonly string[]): IdSet => new Set([...set, ...ids]);

export const withoutIds = (set: IdSet, ids: readonly string[]): IdSet =>
  new Set([...set].filter((id) => !ids.includes(id)));
