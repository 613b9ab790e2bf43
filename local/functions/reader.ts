import type { RecognizeOptions } from 'tesseract.js';
import { type Print, printsOf } from './clear-print';
import { findText, type ReadLine, readAs, type SeenLine, SURE, type TextArea } from './recogniser';

/** Photos may be taken sideways or upside down, too. */
const QUARTERS = [0, 1, 3, 2];

/**
 * The lines of text in a photo; null when it is no picture that can be read. It is read twice: as one block, where other
 * ways break an item and its price apart or lose the prices of a photo taken at a slant; and as texts here and there, for
 * what is printed too large for the block: letterheads, totals, and the amounts of screens.
 */
export async function readPhoto(photo: Buffer): Promise<ReadLine[] | null> {
  const lines = await linesIn(photo);
  return lines?.map(({ text, frame }) => ({ text, frame })) ?? null;
}

async function linesIn(photo: Buffer): Promise<SeenLine[] | null> {
  let upright: SeenLine[] | undefined;
  const prints = printsOf(photo);
  for (const quarters of QUARTERS) {
    const look = prints ? await inReadingSize(prints(quarters)) : unprinted(photo, quarters);
    if (!look) continue;
    const { picture, turn, area } = look;
    const block = await readAs('SINGLE_BLOCK', picture, turn, area);
    if (!block) break;
    if (upright && !showsAmounts(block.lines)) continue;
    const texts = await readAs('SPARSE_TEXT', picture, { rotateRadians: block.turn }, area);
    const lines = together(block.lines, texts?.lines ?? []);
    if (showsAmounts(lines)) return lines;
    upright ??= lines;
  }
  return upright ?? (prints && []);
}

/** The height of a row, in pixels, that is read best: its capital letters are about 30 high. */
const ROW = 40;

/** So that tiny letters never make a huge picture. */
const MOST_ENLARGED = 3;

type Look = { picture: Buffer; turn: Partial<RecognizeOptions>; area?: TextArea };

const unprinted = (picture: Buffer, quarters: number): Look => ({
  picture,
  turn: quarters ? { rotateRadians: (quarters * Math.PI) / 2 } : { rotateAuto: true },
});

/** The print in the size that is read best, by how much to turn it, and where to read; null when no text is seen. */
async function inReadingSize(print: Print): Promise<Look | null> {
  const glance = Math.min(1, 1600 / print.height);
  const text = await findText(print.inScale(glance));
  if (!text) return null;
  const scale = Math.min(MOST_ENLARGED, (glance * ROW) / text.row);
  const scaled = (side: number): number => Math.round((side * scale) / glance);
  const { left, top, width, height, photo } = text.area;
  const area = {
    left: scaled(left),
    top: scaled(top),
    width: scaled(width),
    height: scaled(height),
    photo: { width: scaled(photo.width), height: scaled(photo.height) },
  };
  const slant = { ...text.slant, more: text.slant.more * glance };
  return { picture: print.inScale(scale, slant, text.turn), turn: { rotateRadians: text.turn }, area };
}

/** How many times as high as the others a line is that a block easily loses. */
const LARGE = 1.7;

const isSure = ({ confidence }: SeenLine): boolean => confidence >= SURE;

/** The pattern of whatever lies beside the paper also looks like short texts here and there, in any size. */
const isText = ({ confidence }: SeenLine): boolean => confidence >= 60;

/** What a receipt does when it is the right way up. */
const showsAmounts = (lines: readonly SeenLine[]): boolean => amountsIn(lines.filter(isSure)) >= 2;

/** The lines of the block, and the texts here and there that have what is printed large at least as well. */
export function together(block: readonly SeenLine[], hereAndThere: readonly SeenLine[]): SeenLine[] {
  const texts = hereAndThere.filter(isText);
  // The block loses what stands in a table with ruled cells.
  if (amountsIn(texts) > 1.25 * amountsIn(block)) return texts;
  const heights = block.map(({ frame }) => frame.height).sort((a, b) => a - b);
  const usual = heights[Math.floor(heights.length / 2)] ?? 0;
  const kept = block.filter((line) => isSure(line) || amountsIn([line]) > 0);
  let lines = [...kept, ...texts.filter((line) => !kept.some(besides(line)))];
  for (const large of texts.filter(({ frame }) => frame.height > LARGE * usual)) {
    const isBeside = besides(large);
    const better = texts.filter(isBeside);
    if (lettersIn(better) > 0.95 * lettersIn(lines.filter(isBeside)))
      lines = [...lines.filter((line) => !isBeside(line)), ...better];
  }
  return lines.sort((a, b) => a.frame.top - b.frame.top);
}

const besides =
  ({ frame }: ReadLine) =>
  (line: ReadLine): boolean =>
    Math.abs(middleOf(line.frame) - middleOf(frame)) < Math.max(line.frame.height, frame.height) / 2;

const middleOf = ({ top, height }: ReadLine['frame']): number => top + height / 2;

/** How many letters and digits were read, each counted by how sure it is. */
const lettersIn = (lines: readonly SeenLine[]): number =>
  lines.reduce((sum, { text, confidence }) => sum + text.replace(/\W/g, '').length * confidence, 0);

const amountsIn = (lines: readonly ReadLine[]): number =>
  lines.flatMap(({ text }) => text.match(/\$\s?\d[\d.,]*|\d[.,]\d{2}\b/g) ?? []).length;
