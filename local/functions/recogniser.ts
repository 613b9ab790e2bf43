import path from 'node:path';
import type { Block, Line, RecognizeOptions, Word, Worker } from 'tesseract.js';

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

/** As one block of text, or as texts here and there. */
export type Layout = 'SINGLE_BLOCK' | 'SPARSE_TEXT';

/** Below this confidence, words are the pattern of whatever lies under the paper, or stand on their heads. */
export const SURE = 50;

const LANGUAGE = path.join(
  path.dirname(require.resolve('@tesseract.js-data/eng/package.json')),
  '4.0.0_best_int',
);

const workers: Partial<Record<Layout, Promise<Worker>>> = {};

function workerFor(layout: Layout): Promise<Worker> {
  workers[layout] ??= startWorker(layout);
  return workers[layout];
}

async function startWorker(layout: Layout): Promise<Worker> {
  // Loaded with the first photo: the server starts quicker without it.
  const { createWorker, PSM } = await import('tesseract.js');
  const worker = await createWorker('eng', 1, {
    langPath: LANGUAGE,
    cacheMethod: 'none',
    // Without a handler an unreadable picture would end the whole process.
    errorHandler: () => {},
  });
  await worker.setParameters({
    tessedit_pageseg_mode: PSM[layout],
    // Print is what is darker than the paper around it: one brightness for the whole photo takes shadows for ink.
    thresholding_method: '2',
    thresholding_kfactor: '0.1',
    // By the size of print it tells the ruled lines of a table from letters; photos say nothing of it.
    ...(layout === 'SPARSE_TEXT' && { user_defined_dpi: '200' }),
    debug_file: '/dev/null',
  });
  return worker;
}

/** Reads a photo in one way; null when it is no picture that can be read. */
export async function readAs(
  layout: Layout,
  photo: Buffer,
  turn: Partial<RecognizeOptions> = {},
): Promise<Reading | null> {
  const worker = await workerFor(layout);
  const result = await worker.recognize(photo, turn, { blocks: true, hocr: true }).catch(() => null);
  const size = /ocr_page[^>]*bbox 0 0 (\d+) (\d+)/.exec(result?.data.hocr ?? '');
  if (!result || !size) return null;
  const [width, height] = [Number(size[1]), Number(size[2])];
  const lines = linesOf(result.data.blocks).flatMap((line) => withoutMarks(line, width, height));
  return { lines, turn: result.data.rotateRadians ?? 0 };
}

export type Rows = {
  /** Of the one in the middle, by height; in pixels, from below its letters to above them. */
  height: number;
  /** By how much the photo was turned for them, in radians. */
  turn: number;
};

/** Where rows of text seem to be, which takes far less time than reading them; null when there are none. */
export async function findRows(photo: Buffer, turn: Partial<RecognizeOptions>): Promise<Rows | null> {
  const worker = await workerFor('SINGLE_BLOCK');
  const result = await worker.recognize(photo, turn, { text: false, layoutBlocks: true }).catch(() => null);
  const { layoutBlocks } = (result?.data ?? {}) as { layoutBlocks?: Block[] };
  const heights = linesOf(layoutBlocks)
    .map((line) => line.rowAttributes.rowHeight)
    .sort((a, b) => a - b);
  const height = heights[Math.floor(heights.length / 2)];
  return height ? { height, turn: result?.data.rotateRadians ?? 0 } : null;
}

const linesOf = (blocks: Block[] | null | undefined): Line[] =>
  (blocks ?? []).flatMap((block) => block.paragraphs).flatMap((paragraph) => paragraph.lines);

/** What the edge of the paper or of a table looks like at the end of a line: "|", "~~" or a lone letter. */
const isMark = ({ text, confidence }: Word): boolean =>
  /^\|+$/.test(text) ||
  (confidence < 75 && /^[^\p{L}\d$£€¥]+$/u.test(text)) ||
  (confidence < SURE && /^\p{L}$/u.test(text));

/** The line between such marks, if there is one. */
function withoutMarks({ words, confidence }: Line, width: number, height: number): SeenLine[] {
  const isText = (word: Word) => !isMark(word);
  const texts = words.slice(words.findIndex(isText), words.findLastIndex(isText) + 1);
  if (texts.length === 0) return [];
  const boxes = texts.map(({ bbox }) => bbox);
  const left = Math.min(...boxes.map(({ x0 }) => x0));
  const top = Math.min(...boxes.map(({ y0 }) => y0));
  const right = Math.max(...boxes.map(({ x1 }) => x1));
  const bottom = Math.max(...boxes.map(({ y1 }) => y1));
  // Where a photo was turned, the blank along its edge looks like print.
  if (top < height / 100) return [];
  const frame = {
    left: left / width,
    top: top / height,
    width: (right - left) / width,
    height: (bottom - top) / height,
  };
  // The edge of a table also looks like a bracket that is never closed.
  const text = texts
    .map(({ text }) => text)
    .join(' ')
    .replace(/^\[(?!.*\])/, '');
  return [{ text, confidence, frame }];
}
