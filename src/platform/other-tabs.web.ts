import type * as phone from './other-tabs';

// A lock goes with its tab, however that ends. Pages that come over plain http have none.
const locks = navigator.locks as LockManager | undefined;

export const knownToTabs: typeof phone.knownToTabs = async (name, step) =>
  locks ? locks.request(name, step) : step();

export const stepsInTabs: typeof phone.stepsInTabs = async () =>
  (await locks?.query())?.held?.flatMap(({ name }) => name ?? []) ?? [];
