import { amountText } from './money';

/** A text that other people may have written. Spreadsheets run a text that begins like a formula, so it is marked. */
export function cellText(text: string): string {
  return /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
}

/** Cents as a plain number with two decimals, for spreadsheets to count with. */
export function cellAmount(cents: number): string {
  return amountText(cents);
}

/** As text, with commas between the cells. */
export function spreadsheet(rows: readonly (readonly string[])[]): string {
  return rows.map((cells) => cells.map(quoted).join(',')).join('\n');
}

/** On one line: a break could begin a row of its own, with a formula in it. */
function quoted(cell: string): string {
  const line = cell.replace(/[\t\n\r]+/g, ' ');
  return /[",]/.test(line) ? `"${line.replaceAll('"', '""')}"` : line;
}
