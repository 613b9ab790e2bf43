import { amountText } from './money';

/** A text that other people may have written. Spreadsheets run a text that begins like a formula, so it is marked. */
export function csvText(text: string): string {
  return /^[=+\-@\t\r]/.test(text) ? `'${text}` : text;
}

/** Cents as a plain number with two decimals, for spreadsheets to count with. */
export function csvAmount(cents: number): string {
  return amountText(cents);
}

export function csvTable(rows: readonly (readonly string[])[]): string {
  return rows.map((cells) => cells.map(quoted).join(',')).join('\n');
}

function quoted(cell: string): string {
  return /[",\n\r]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell;
}
