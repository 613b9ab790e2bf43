/**
 * Bills may have a panel right of their table, which tells whom to call, and once more what is due. Read on its own, it puts
 * nothing behind the prices of the table.
 */
import type { OcrLine } from '../records';
import { clustered } from './ocr-rows';
import { hasWord, trailingAmount } from './row-text';

/** Fewer are scraps at the edge of the paper. */
const MIN_TEXTS = 3;

/** A recogniser may have read across both: "Total $208.08 5518 204 776". */
const READ_ACROSS = /^(.*\d[.,]\d{2})\s+(.+)$/;

/** The table's lines, and the texts of the panel. */
export function splitPanel(lines: readonly OcrLine[]): { table: readonly OcrLine[]; panel: string[] } {
  const endOf = ({ frame }: OcrLine) => (frame ? frame.left + frame.width : 0);
  const [end = 1] = clustered(lines.filter(({ text }) => trailingAmount(text)).map(endOf), 0.02);
  const isBeside = ({ frame }: OcrLine) => !!frame && frame.left > end;
  if (lines.filter((line) => isBeside(line) && hasWord(line.text)).length < MIN_TEXTS)
    return { table: lines, panel: [] };
  const table: OcrLine[] = [];
  const panel: string[] = [];
  for (const line of lines) {
    const { text, frame } = line;
    const [, row, rest] = (endOf(line) > end && READ_ACROSS.exec(text)) || [];
    if (isBeside(line)) panel.push(text);
    else if (frame && row && rest) {
      table.push({ text: row, frame: { ...frame, width: end - frame.left } });
      panel.push(rest);
    } else table.push(line);
  }
  return { table, panel };
}
