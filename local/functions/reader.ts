import path from 'node:path';
import type { RecognizeOptions, Word, Worker } from 'tesseract.js';

/** A line as it was read, with its place as fractions of the picture. */
export type ReadLine = {
  text: string;
  frame: { left: number; top: number; width: number; height: number };
};

const LANGUAGE = path.join(
  path.dirname(require.resolve('@tesseract.js-data/eng/package.json')),
  '4.0.0_best_int',
);

/**
 * As one block, where other ways break an item and its price apart or lose the prices of a photo taken at a slant; and as
 * texts here and there, for what is printed too large for the block: letterheads, totals, and the amounts of screens.
 */
type Layout = 'SINGLE_BLOCK' | 'SPARSE_TEXT';

type SeenLine = ReadLine & {
  /** Of 100. */
  confidence: number;
};

type Reading = {
  lines: SeenLine[];
  /** By how much the photo was turned for it, in radians. */
  turn: number;
};

const readers: Partial<Record<Layout, Promise<Worker>>> = {};

async function startReader(layout: Layout): Promise<Worker> {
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
    debug_file: '/dev/null',
  });
  return worker;
}

/** As the lines run; photos may be taken sideways or upside down, too. */
const TURNS: readonly Partial<RecognizeOptions>[] = [
  { rotateAuto: true },
  ...[0.5, 1.5, 1].map((turn) => ({ rotateRadians: turn * Math.PI })),
];

/** The lines of text in a photo; null when it is no picture that can be read. */
export async function readPhoto(photo: Buffer): Promise<ReadLine[] | null> {
  const lines = await linesIn(photo);
  return lines?.map(({ text, frame }) => ({ text, frame })) ?? null;
}

async function linesIn(photo: Buffer): Promise<SeenLine[] | null> {
  let upright: SeenLine[] | undefined;
  for (const turn of TURNS) {
    const block = await readAs('SINGLE_BLOCK', photo, turn);
    if (block && amountsIn(block.lines) >= 2) {
      const texts = await readAs('SPARSE_TEXT', photo, { rotateRadians: block.turn });
      return together(block.lines, texts?.lines ?? []);
    }
    upright ??= block?.lines;
    if (!upright) return null;
  }
  const texts = await readAs('SPARSE_TEXT', photo);
  return texts && amountsIn(texts.lines) > amountsIn(upright ?? []) ? texts.lines : (upright ?? null);
}

/** How many times as high as the others a line is that a block easily loses. */
const LARGE = 1.7;

/** Below this confidence, words that only the block has are the pattern of whatever lies under the paper. */
const SURE = 50;

/** The lines of the block, and the texts here and there that have what is printed large at least as well. */
function together(block: readonly SeenLine[], texts: readonly SeenLine[]): SeenLine[] {
  const heights = block.map(({ frame }) => frame.height).sort((a, b) => a - b);
  const usual = heights[Math.floor(heights.length / 2)] ?? 0;
  const isSure = ({ confidence }: SeenLine) => confidence >= SURE;
  let lines = [
    ...block.filter(
      (line) => isSure(line) || amountsIn([line]) > 0 || texts.filter(isSure).some(besides(line)),
    ),
    ...texts.filter((line) => isSure(line) && !block.some(besides(line))),
  ];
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
  lines.filter(({ text }) => /\d[.,]\d{2}\b|\$\s?\d/.test(text)).length;

/** What the edge of the paper or of a table looks like at the end of a line: "|", "~~" or a lone letter. */
const isMark = ({ text, confidence }: Word): boolean =>
  /^\|+$/.test(text) ||
  (confidence < 75 && /^[^\p{L}\d$£€¥]+$/u.test(text)) ||
  (confidence < SURE && /^\p{L}$/u.test(text));

async function readAs(
  layout: Layout,
  photo: Buffer,
  turn: Partial<RecognizeOptions> = {},
): Promise<Reading | null> {
  readers[layout] ??= startReader(layout);
  const worker = await readers[layout];
  const result = await worker.recognize(photo, turn, { blocks: true, hocr: true }).catch(() => null);
  const size = /ocr_page[^>]*bbox 0 0 (\d+) (\d+)/.exec(result?.data.hocr ?? '');
  if (!result || !size) return null;
  const [width, height] = [Number(size[1]), Number(size[2])];
  const lines = (result.data.blocks ?? [])
    .flatMap((block) => block.paragraphs)
    .flatMap((paragraph) => paragraph.lines)
    .flatMap(({ words, confidence }) => {
      const text = words.slice(
        words.findIndex((word) => !isMark(word)),
        words.findLastIndex((word) => !isMark(word)) + 1,
      );
      if (text.length === 0) return [];
      const [left, top, right, bottom] = [
        Math.min(...text.map(({ bbox }) => bbox.x0)),
        Math.min(...text.map(({ bbox }) => bbox.y0)),
        Math.max(...text.map(({ bbox }) => bbox.x1)),
        Math.max(...text.map(({ bbox }) => bbox.y1)),
      ];
      return [
        {
          text: text.map((word) => word.text).join(' '),
          confidence,
          frame: {
            left: left / width,
            top: top / height,
            width: (right - left) / width,
            height: (bottom - top) / height,
          },
        },
      ];
    });
  return { lines, turn: result.data.rotateRadians ?? 0 };
}
