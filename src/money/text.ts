/** "1 expense", "2 expenses" */
export function plural(count: number, word: string, words = `${word}s`): string {
  return `${count} ${count === 1 ? word : words}`;
}

/** The trimmed text with a capital first letter. */
export function capitalised(text: string): string {
  return text.trim().replace(/^./u, (first) => first.toLocaleUpperCase());
}

/** The beginning of a text, at most so many 16-bit units; no half emoji is left at the end, which no backend takes. */
export const cutText = (text: string, most: number) => text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');

/** The order of ids and moments. `localeCompare`, which is slow on phones, is for names. */
export const textOrder = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);
