import { useState } from 'react';

type Seen = {
  list: readonly { id: string }[] | null;
  ids: ReadonlySet<string>;
  fresh: ReadonlySet<string>;
};

const NONE: ReadonlySet<string> = new Set();

/** Which items of a list were not in it the last time that it was loaded; the first list brings none. */
export function useFreshIds(list: readonly { id: string }[] | null) {
  const [seen, setSeen] = useState<Seen>({ list: null, ids: NONE, fresh: NONE });
  if (list && list !== seen.list) {
    const ids = new Set(list.map(({ id }) => id));
    setSeen({ list, ids, fresh: seen.list ? new Set([...ids].filter((id) => !seen.ids.has(id))) : NONE });
  }
  return { fresh: seen.fresh, forget: () => setSeen((now) => ({ ...now, fresh: NONE })) };
}
