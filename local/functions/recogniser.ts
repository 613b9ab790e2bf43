import path from 'node:path';
import type { Block, Line, RecognizeOptions, Word, Worker } from 'tesseract.js';
import { type Slant, slantOf } from './slant';

/** A line as it was read, with its place as fractions of the picture. */
export type ReadLine = {
  text: string;
  frame: { left: number; top: number; width: number; height: number };
};

export type SeenLine = ReadLine & {
  /** Of 100. */
  confidence: number;
};

export type Reading = {
  lines: SeenLine[];
  /** By how much the photo was turned for it, in radians. */
  turn: number;
};

type Size = { width: number; height: number };

/** Where the text stands in a photo that was turned, in pixels. */
export type TextArea = Size & { left: number; top: number; photo: Size };

/** As one block of text, or as texts here and there. */
export type Layout = 'SINGLE_BLOCK' | 'SPARSE_TEXT';

/** Below this confidence, words are the pattern of whatever lies under the paper, or stand on their heads. */
export const SURE = 50;

const LANGUAGE = path.join(
  path.dirname(require.resolve('@tesseract.js-data/eng/package.json')),
  '4.0.0_best_int',
);

const workers: Partial<Record<Layout, Promise<Worker>>> = {};

async function workerFor(layout: Layout): Promise<Worker> {
  // Loaded with the first photo: the server starts quicker without it.
  const { PSM } = await import('tesseract.js');
  workers[layout] ??= startWorker(layout);
  const worker = await workers[layout];
  // Each time: a picture that can't be read leaves another layout behind.
  await worker.setParameters({ tessedit_pageseg_mode: PSM[layout] });
  return worker;
}

async function startWorker(layout: Layout): Promise<Worker> {
  const { createWorker } = await import('tesseract.js');
  const worker = await createWorker('eng', 1, {
    langPath: LANGUAGE,
    cacheMethod: 'none',
    // Without a handler an unreadable picture would end the whole process.
    errorHandler: () => {},
  });
  await worker.setParameters({
    // Print is what is darker than the paper around it: one brightness for the whole photo takes shadows for ink.
    thresholding_method: '2',
    thresholding_kfactor: '0.1',
    // By the size of print it tells the ruled lines of a table from letters; photos say nothing of it.
    ...(layout === 'SPARSE_TEXT' && { user_defined_dpi: '200' }),
    // What else each letter may be.
    lstm_choice_mode: '2',
    debug_file: '/dev/null',
  });
  return worker;
}

/** Reads a photo in one way, or what is in one area of it; null when it is no picture that can be read. */
export async function readAs(
  layout: Layout,
  photo: Buffer,
  turn: Partial<RecognizeOptions> = {},
  area?: TextArea,
): Promise<Reading | null> {
  const worker = await workerFor(layout);
  const options = { ...turn, ...(area && { rectangle: area }) };
  const result = await worker.recognize(photo, options, { blocks: true, hocr: true }).catch(() => null);
  const size = area?.photo ?? sizeIn(result?.data.hocr);
  if (!result || !size) return null;
  const words = (result.data.hocr ?? '').split("class='ocrx_word'");
  const hocrAt = new Map(words.map((word) => [/bbox ([\d ]+)/.exec(word)?.[1], word]));
  for (const word of linesOf(result.data.blocks).flatMap((line) => line.words)) {
    const { x0, y0, x1, y1 } = word.bbox;
    word.text = withLikelier(word.text, hocrAt.get(`${x0} ${y0} ${x1} ${y1}`) ?? '');
  }
  const lines = linesOf(result.data.blocks).flatMap((line) => withoutMarks(line, size));
  return { lines, turn: result.data.rotateRadians ?? 0 };
}

/** Of 100: zeros with a stroke or a dot inside are taken for 6, 8 or 9, but then zero is about as likely. */
const LIKELY = 50;

const isLikely = (letter: string, choices = ''): boolean =>
  Number(new RegExp(`([\\d.]+)'>${letter}<`).exec(choices)?.[1] ?? 0) > LIKELY;

/** The text of a word with such zeros, and with the G of "500G" that was taken for a 6, by what else each letter may be. */
export function withLikelier(text: string, hocr: string): string {
  const letters = hocr.split("id='lstm_choices").slice(1);
  const digits = letters.filter((choices) => /^[^>]*>[^>]*>\d</.test(choices));
  let at = 0;
  const mended = text.replace(/\d/g, (read) => {
    const choices = digits[at++];
    // Some letters of the text have no choices: then those of another one stand here.
    return /[689]/.test(read) && isLikely(read, choices) && isLikely('0', choices) ? '0' : read;
  });
  return isLikely('G', letters.at(-1)) ? mended.replace(/(?<=^\d{2,4})6$/, 'G') : mended;
}

function sizeIn(hocr: string | null | undefined): Size | null {
  const size = /ocr_page[^>]*bbox 0 0 (\d+) (\d+)/.exec(hocr ?? '');
  return size && { width: Number(size[1]), height: Number(size[2]) };
}

export type Sight = {
  /** The height of the row in the middle, by height; in pixels, from below its letters to above them. */
  row: number;
  area: TextArea;
  /** By how much the photo was turned for them, in radians. */
  turn: number;
  slant: Slant;
};

/** How far text may go on around the words that are seen at a glance, in rows; letterheads stand well above them. */
const BESIDE = 1;
const ABOVE = 5;

/** Where there is text, and not the pattern of whatever lies under the paper; null when there is none. */
export async function findText(photo: Buffer): Promise<Sight | null> {
  const worker = await workerFor('SINGLE_BLOCK');
  const result = await worker
    .recognize(photo, { rotateAuto: true }, { blocks: true, hocr: true })
    .catch(() => null);
  const size = sizeIn(result?.data.hocr);
  const lines = linesOf(result?.data.blocks).filter(({ words }) => words.some(isClear));
  const heights = lines.map((line) => line.rowAttributes.rowHeight).sort((a, b) => a - b);
  const row = heights[Math.floor(heights.length / 2)];
  if (!size || !row) return null;
  const { x0, y0, x1, y1 } = around(lines.flatMap(({ words }) => words.filter(isClear)));
  const [left, top] = [Math.max(0, x0 - BESIDE * row), Math.max(0, y0 - ABOVE * row)];
  // Not quite to the edge: in another size the photo may end a pixel earlier.
  const width = Math.min(size.width - 2, x1 + BESIDE * row) - left;
  const height = Math.min(size.height - 2, y1 + ABOVE * row) - top;
  const ends = lines.flatMap(({ words }) => endsOf(words.filter(isClear), size, 0.4 * (x1 - x0)));
  return {
    row,
    area: { left, top, width, height, photo: size },
    turn: result?.data.rotateRadians ?? 0,
    slant: slantOf(ends),
  };
}

/** The feet of a row's first and last word, from the middle of the picture; none where they are too close to tell. */
function endsOf(words: readonly Word[], { width, height }: Size, least: number) {
  const feet = words.map(({ bbox }) => ({ x: (bbox.x0 + bbox.x1 - width) / 2, y: bbox.y1 - height / 2 }));
  const [from, to] = [feet[0], feet.at(-1)];
  return from && to && to.x - from.x > least ? [[from, to] as const] : [];
}

const isClear = ({ text, confidence }: Word): boolean => confidence > 65 && /\w{3}|\d[.,]\d/.test(text);

const around = (words: readonly Word[]) => ({
  x0: Math.min(...words.map(({ bbox }) => bbox.x0)),
  y0: Math.min(...words.map(({ bbox }) => bbox.y0)),
  x1: Math.max(...words.map(({ bbox }) => bbox.x1)),
  y1: Math.max(...words.map(({ bbox }) => bbox.y1)),
});

const linesOf = (blocks: Block[] | null | undefined): Line[] =>
  (blocks ?? []).flatMap((block) => block.paragraphs).flatMap((paragraph) => paragraph.lines);

/** What the edge of the paper or of a table looks like at the end of a line: "|", "~~" or a lone letter. */
const isMark = ({ text, confidence }: Word): boolean =>
  /^\|+$/.test(text) ||
  (confidence < 75 && /^[^\p{L}\d$£€¥]+$/u.test(text)) ||
  (confidence < SURE && /^\p{L}$/u.test(text));

/** The line between such marks, if there is one. */
function withoutMarks({ words, confidence }: Line, { width, height }: Size): SeenLine[] {
  const isText = (word: Word) => !isMark(word);
  const texts = words.slice(words.findIndex(isText), words.findLastIndex(isText) + 1);
  if (texts.length === 0) return [];
  const { x0, y0, x1, y1 } = around(texts);
  // Where a photo was turned, the blank along its edge looks like print.
  if (y0 < height / 100) return [];
  const frame = { left: x0 / width, top: y0 / height, width: (x1 - x0) / width, height: (y1 - y0) / height };
  // The edge of a table also looks like a bracket that is never closed.
  const text = texts
    .map(({ text }) => text)
    .join(' ')
    .replace(/^\[(?!.*\])/, '');
  return [{ text, confidence, frame }];
}
