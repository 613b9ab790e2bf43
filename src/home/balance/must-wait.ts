export type Boot = {
  /** The main data is there. */
  hasData: boolean;
  hasHouse: boolean;
  /** The balance looked at last: undefined until read, null for none. */
  storedKey: string | null | undefined;
  /** Balances with friends or on trips are still to come. */
  sidePending: boolean;
};

/** Whether the balance card goes on waiting; a house does so only until `held`, and not for what nobody looks at. */
export function mustWait({
  hasData,
  hasHouse,
  storedKey,
  sidePending,
  held,
}: Boot & { held: boolean }): boolean {
  if (!hasData || storedKey === undefined) return true;
  if (!sidePending) return false;
  return !hasHouse || (!held && storedKey !== 'house');
}
