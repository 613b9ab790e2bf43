/** The same lookup, asked once for a key that stays the same; a failure answers the fallback. */
export function sharedLookup<Key, Answer>(
  lookup: (key: Key) => Promise<Answer>,
  isSame: (a: Key, b: Key) => boolean,
  fallback: Answer,
): (key: Key) => Promise<Answer> {
  let last: { key: Key; answer: Promise<Answer> } | null = null;
  return (key) => {
    if (!last || !isSame(last.key, key)) {
      const answer = new Promise<Answer>((resolve) => resolve(lookup(key))).catch(() => fallback);
      last = { key, answer };
    }
    return last.answer;
  };
}
