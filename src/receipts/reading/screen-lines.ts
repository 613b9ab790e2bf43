/** The lines that a screenshot shows, apart from those of the phone itself. */
import type { OcrLine } from '../records';
import { hasDate } from './purchase-text';

/** Some readers put its texts together: "LTE 41%". */
const STATUS_BAR = /^(?:(?:\d{1,2}:\d{2}|\d{1,3}\s?%|5G\+?|5GE|4G|LTE|3G|wi-?fi|sos)(?:\s+|$))+$/i;

export const cleanLines = (lines: readonly OcrLine[]): OcrLine[] =>
  lines.flatMap((line) => (line?.text?.trim() ? [{ ...line, text: line.text.trim() }] : []));

export const isStatusBar = ({ text, frame }: OcrLine, index: number): boolean =>
  frame
    ? frame.top < 0.06 && (STATUS_BAR.test(text) || startsWithClock(text))
    : index < 3 && STATUS_BAR.test(text);

/** Readers give the whole bar as one line, with whatever they make of its signs: "9:4 5G 82%". */
const startsWithClock = (text: string): boolean =>
  /^\d{1,2}:(?:\d{2}(?!\d)|.*\d\s?%$)/.test(text) && !hasDate(text);

/** What a photo shows below the phone's own bar. The top of a paper receipt, with its date and time, stays. */
export function withoutStatusBar(lines: readonly OcrLine[]): readonly OcrLine[] {
  const below = lines.filter((line, index) => !isStatusBar(line, index));
  const isPaper = lines.some(({ text, frame }) => frame && frame.top < 0.06 && hasDate(text));
  return isPaper ? lines : below;
}
