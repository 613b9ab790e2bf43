const PAGE = 1000;

type Page<Row> = PromiseLike<{ data: Row[] | null }>;

/**
 * Reads the rows from an offset on, or up to an end, in pages until a short one: the backend cuts long answers off
 * without a word. The query needs an order without ties.
 */
export async function allRows<Row>(
  read: (from: number, to: number) => Page<Row>,
  offset = 0,
  end = Number.POSITIVE_INFINITY,
): Promise<Row[]> {
  const rows: Row[] = [];
  for (let from = offset; from < end; from += PAGE) {
    const size = Math.min(PAGE, end - from);
    const { data } = await read(from, from + size - 1);
    const page = data ?? [];
    rows.push(...page);
    if (page.length < size) break;
  }
  return rows;
}
