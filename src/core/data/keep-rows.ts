/**
 * Makes a function for one list's loads: a row that has not changed since the load before is given as the same object,
 * so that only what is new has to be drawn.
 */
export function createRowKeeper<Row extends { id: string }>() {
  let known = new Map<string, Row>();
  return (rows: readonly Row[]): readonly Row[] => {
    const kept = rows.map((row) => {
      const before = known.get(row.id);
      return before && JSON.stringify(before) === JSON.stringify(row) ? before : row;
    });
    known = new Map(kept.map((row) => [row.id, row]));
    return kept;
  };
}
