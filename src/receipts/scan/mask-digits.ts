import type { OcrLine } from '../records';

/** A shop's business number is public, and the best way to recognise the shop. */
const BUSINESS_NUMBER = /\bA\.?B\.?N\.?\s*:?\s*((?:\d[\s.]?){11})/i;
const DIGIT_RUN = /\d(?:[\d ]*\d)?/g;
const MIN_DIGITS = 8;

/** Zeros in place of all but the last four digits of card, account and phone numbers. */
export function maskDigits(text: string): string {
  const businessNumber = BUSINESS_NUMBER.exec(text)?.[1]?.trim();
  return text.replace(DIGIT_RUN, (run) => {
    const digits = run.replace(/ /g, '').length;
    if (digits < MIN_DIGITS || run === businessNumber) return run;
    let left = digits;
    return run.replace(/\d/g, (digit) => {
      left -= 1;
      return left >= 4 ? '0' : digit;
    });
  });
}

export const maskLines = (lines: readonly OcrLine[]): OcrLine[] =>
  lines.map((line) => ({ ...line, text: maskDigits(line.text) }));
