/** "1 expense", "2 expenses" */
export function plural(count: number, word: string, words = `${word}s`): string {
  return `${count} ${count === 1 ? word : words}`;
}

/** "Ana", "Ana and Ben", "Ana, Ben and Cai" with the word "and" */
export function listed(items: readonly string[], word: string): string {
  return items.length < 2 ? items.join('') : `${items.slice(0, -1).join(', ')} ${word} ${items.at(-1)}`;
}

/** "Taxi and Dinner", "Taxi, Dinner and 3 more" */
export function listedInShort(items: readonly string[]): string {
  return listed(items.length > 2 ? [...items.slice(0, 2), `${items.length - 2} more`] : items, 'and');
}

/** With a full stop, unless it ends with a mark of its own, as "Jack T." does. */
export const sentence = (text: string) => (/[.!?…]$/.test(text) ? text : `${text}.`);

/** "07" */
export const twoDigits = (value: number) => String(value).padStart(2, '0');

/** The trimmed text with a capital first letter. */
export function capitalised(text: string): string {
  return text.trim().replace(/^./u, (first) => first.toLocaleUpperCase());
}

/** The beginning of a text, at most so many 16-bit units; no half emoji is left at the end, which no backend takes. */
export const cutText = (text: string, most: number) => text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

let collator: Intl.Collator | null = null;

/** The order of names: "Seat 3" before "Seat 10". Built once, as that costs far more than using it. */
export function nameOrder(a: string, b: string): number {
  collator ??= new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });
  return collator.compare(a, b);
}

/** The order of ids and moments, much quicker than that of names. */
export const textOrder = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);
