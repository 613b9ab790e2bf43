/**
 * Bills may have a panel right of their table, which tells whom to call, and once more what is due. Read on its own, it puts
 * nothing behind the prices of the table.
 */
import type { OcrLine } from '../records';
import { median } from './median';
import { trailingAmount } from './row-text';

/** Fewer texts are scraps at the edge of the paper, and shorter ones the letters of taxes. */
const MIN_TEXTS = 3;
const MIN_LETTERS = 5;

/** A recogniser may read across both: "Total $208.08 5518 204 776", "Bill summary 9 October 2026". */
const READ_ACROSS = /^(.*\d[.,]\d{2})\s+(.+)$/;

/** On a crooked photo, texts below each other begin so far apart. */
const SLANT = 0.015;

const startOf = ({ frame }: OcrLine) => frame?.left ?? 0;
const endOf = ({ frame }: OcrLine) => (frame ? frame.left + frame.width : 0);

/** The table's lines, and the texts of the panel. */
export function splitPanel(lines: readonly OcrLine[]): { table: readonly OcrLine[]; panel: string[] } {
  const middle = (Math.min(...lines.map(startOf)) + Math.max(...lines.map(endOf))) / 2;
  const priced = lines.filter(({ text }) => trailingAmount(text));
  const others = lines.filter((line) => !priced.includes(line) && line.text.length >= MIN_LETTERS);
  const across = others.filter((line) => READ_ACROSS.test(line.text));
  const priceEnds = [...priced.map(endOf), ...across.map(() => middle)].sort((a, b) => a - b);
  // There may be as many prices in the panel as in the table.
  const end = priceEnds[Math.ceil(priceEnds.length / 2) - 1] ?? 0;
  // Prices that end further left stand below their names, and not in a table.
  const beside = end < middle ? [] : others.filter((line) => startOf(line) > end);
  if (beside.length === 0 || beside.length + across.length < MIN_TEXTS) return { table: lines, panel: [] };

  const start = Math.min(...beside.map(startOf)) - SLANT;
  const letter = median(beside.map((line) => (endOf(line) - startOf(line)) / line.text.length));
  const table: OcrLine[] = [];
  const panel: string[] = [];
  for (const line of lines) {
    const { text, frame } = line;
    const [row, rest] = startOf(line) > start ? ['', text] : parted(text, (endOf(line) - start) / letter);
    if (row) table.push(frame && rest ? { text: row, frame: { ...frame, width: start - frame.left } } : line);
    if (rest) panel.push(rest);
  }
  return { table, panel };
}

/** A text that ends in the panel, and the part of it that belongs there. */
function parted(text: string, lettersBeside: number): string[] {
  if (lettersBeside < 2) return [text];
  const blanks = [...text.matchAll(/\s/g)].map(({ index }) => index);
  const off = (at: number) => Math.abs(text.length - at - lettersBeside);
  const cut = blanks.reduce((best, at) => (off(at) < off(best) ? at : best), text.length);
  return READ_ACROSS.exec(text)?.slice(1) ?? [text.slice(0, cut), text.slice(cut).trim()];
}
