/** "1 expense", "2 expenses" */
export function plural(count: number, word: string, words = `${word}s`): string {
  return `${count} ${count === 1 ? word : words}`;
}

/** The trimmed text with a capital first letter. */
export function capitalised(text: string): string {
  return text.trim().replace(/^./u, (first) => first.toLocaleUpperCase());
}
