/** The rows of friends whose ledgers another screen has just written to, so that their pages can show what is new. */
let touched: ReadonlySet<string> = new Set();

export function markLedgerTouched(friendIds: Iterable<string>): void {
  touched = new Set(friendIds);
}

/** Whether this friend's ledger was written to; asking takes the mark away. */
export function takeLedgerTouched(friendId: string | null): boolean {
  if (friendId === null || !touched.has(friendId)) return false;
  touched = new Set([...touched].filter((id) => id !== friendId));
  return true;
}
