/** What has not changed stays the same object, so that nothing is drawn or loaded again for it. */
export const sameIfEqual = <Value>(known: Value, next: Value): Value =>
  JSON.stringify(known) === JSON.stringify(next) ? known : next;

/**
 * Makes a function for one list's loads: a row that has not changed since the load before is given as the same object,
 * so that only what is new has to be drawn.
 */
export function createRowKeeper<Row extends { id: string }>() {
  let known = new Map<string, Row>();
  return (rows: readonly Row[]): readonly Row[] => {
    const kept = rows.map((row) => sameIfEqual(known.get(row.id) ?? row, row));
    known = new Map(kept.map((row) => [row.id, row]));
    return kept;
  };
}
