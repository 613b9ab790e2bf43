/**
 * Bills may have a panel right of their table, which tells whom to call, and once more what is due. Read on its own, it puts
 * nothing behind the prices of the table.
 */
import type { OcrLine } from '../records';
import { clustered, median } from './ocr-rows';
import { trailingAmount } from './row-text';

/** Fewer are scraps at the edge of the paper, and shorter ones the letters of taxes. */
const MIN_TEXTS = 3;
const MIN_LETTERS = 5;

/** The table's lines, and the texts of the panel. */
export function splitPanel(lines: readonly OcrLine[]): { table: readonly OcrLine[]; panel: string[] } {
  const startOf = ({ frame }: OcrLine) => frame?.left ?? 0;
  const endOf = ({ frame }: OcrLine) => (frame ? frame.left + frame.width : 0);
  const [end = 1] = clustered(lines.filter(({ text }) => trailingAmount(text)).map(endOf), 0.02);
  const beside = lines.filter((line) => startOf(line) > end);
  const texts = beside.filter(({ text }) => text.length >= MIN_LETTERS && !trailingAmount(text));
  if (texts.length < Math.max(MIN_TEXTS, beside.length / 2)) return { table: lines, panel: [] };

  const start = Math.min(...texts.map(startOf));
  const letter = median(texts.map((line) => (endOf(line) - startOf(line)) / line.text.length));
  const table: OcrLine[] = [];
  const panel: string[] = [];
  for (const line of lines) {
    const { text, frame } = line;
    const [row, rest] = startOf(line) > end ? ['', text] : parted(text, (endOf(line) - start) / letter);
    if (row) table.push(frame && rest ? { text: row, frame: { ...frame, width: end - frame.left } } : line);
    if (rest) panel.push(rest);
  }
  return { table, panel };
}

/** A recogniser may have read across both: "Total $208.08 5518 204 776", "Bill summary 9 October 2026". */
function parted(text: string, lettersBeside: number): string[] {
  if (lettersBeside < 2) return [text];
  const blanks = [...text.matchAll(/\s/g)].map(({ index }) => index);
  const off = (at: number) => Math.abs(text.length - at - lettersBeside);
  const cut = blanks.reduce((best, at) => (off(at) < off(best) ? at : best), text.length);
  const afterPrice = /^(.*\d[.,]\d{2})\s+(.+)$/.exec(text)?.slice(1);
  return afterPrice ?? [text.slice(0, cut), text.slice(cut).trim()];
}
