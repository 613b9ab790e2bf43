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
    // By the size of print it tells the ruled lines of a table from letters; photos say nothing of it.
    ...(layout === 'SPARSE_TEXT' && { user_defined_dpi: '200' }),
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
    if (!block) break;
    if (upright && !showsAmounts(block.lines)) continue;
    const texts = await readAs('SPARSE_TEXT', photo, { rotateRadians: block.turn });
    const lines = together(block.lines, texts?.lines ?? []);
    if (showsAmounts(lines)) return lines;
    upright ??= lines;
  }
  return upright ?? null;
}

/** How many times as high as the others a line is that a block easily loses. */
const LARGE = 1.7;

/** Below this confidence, words are the pattern of whatever lies under the paper, or stand on their heads. */
const SURE = 50;
const isSure = ({ confidence }: SeenLine): boolean => confidence >= SURE;

/** What a receipt does when it is the right way up. */
const showsAmounts = (lines: readonly SeenLine[]): boolean => amountsIn(lines.filter(isSure)) >= 2;

/** The lines of the block, and the texts here and there that have what is printed large at least as well. */
function together(block: readonly SeenLine[], texts: SeenLine[]): SeenLine[] {
  // The block loses what stands in a table with ruled cells.
  if (amountsIn(texts) > 1.25 * amountsIn(block)) return texts;
  const heights = block.map(({ frame }) => frame.height).sort((a, b) => a - b);
  const usual = heights[Math.floor(heights.length / 2)] ?? 0;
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
  lines.flatMap(({ text }) => text.match(/\$\s?\d[\d.,]*|\d[.,]\d{2}\b/g) ?? []).length;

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
