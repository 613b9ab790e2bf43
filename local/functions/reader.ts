import path from 'node:path';
import type { RecognizeOptions, Worker } from 'tesseract.js';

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
 * As one block, where other ways break an item and its price apart or lose the prices of a photo taken at a slant; as a
 * column, for totals whose print is too large for the block; and as a page of its own making, for screens whose amount is.
 */
type Layout = 'SINGLE_BLOCK' | 'SINGLE_COLUMN' | 'AUTO';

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
  await worker.setParameters({ tessedit_pageseg_mode: PSM[layout], debug_file: '/dev/null' });
  return worker;
}

/** How photos taken sideways or upside down have to be turned. */
const TURNS = [0.5, 1.5, 1].map((turn) => turn * Math.PI);

/** The lines of text in a photo; null when it is no picture that can be read. */
export async function readPhoto(photo: Buffer): Promise<ReadLine[] | null> {
  const lines = await readAs('SINGLE_BLOCK', photo, { rotateAuto: true });
  if (!lines) return lines;
  if (amountsIn(lines) >= 2) return lines.some(isTotal) ? lines : withTotals(lines, photo);
  for (const rotateRadians of TURNS) {
    const turned = await readAs('SINGLE_BLOCK', photo, { rotateRadians });
    if (turned && amountsIn(turned) >= 2) return turned;
  }
  const page = await readAs('AUTO', photo);
  return page && amountsIn(page) > amountsIn(lines) ? page : lines;
}

/** "TOTAL GST 4.16" and "GST INCLUDED IN TOTAL 4.16" tell the tax, and "TOTAL EXCL. GST 41.60" leaves it out. */
const OTHER_TOTAL =
  /\bsub\W?total\b|\btotal\b.*\b(?:before|ex\w*)\W*(?:gst|tax)\b|\btotal (?:includes )?(?:gst|tax|savings)\b|\b(?:gst|tax) (?:included in (?:the )?)?total\b/i;

/** Column heads have no amount, and "TOTAL ITEMS 5" has only a count. */
const isTotal = ({ text }: ReadLine): boolean =>
  /\btotal\b|\b(?:amount|balance|now) due\b|\bto pay\b/i.test(text) &&
  /\d\D{0,2}\d\d/.test(text) &&
  !OTHER_TOTAL.test(text);

/** The lines with the totals that only show when the photo is read as a column. */
async function withTotals(lines: ReadLine[], photo: Buffer): Promise<ReadLine[]> {
  const column = await readAs('SINGLE_COLUMN', photo, { rotateAuto: true });
  const totals = (column ?? []).filter((line) => isTotal(line) && amountsIn([line]) > 0);
  const isBeside = ({ frame }: ReadLine) =>
    totals.some((total) => Math.abs(middleOf(total.frame) - middleOf(frame)) < total.frame.height / 2);
  return [...lines.filter((line) => !isBeside(line)), ...totals].sort((a, b) => a.frame.top - b.frame.top);
}

const middleOf = ({ top, height }: ReadLine['frame']): number => top + height / 2;

const amountsIn = (lines: readonly ReadLine[]): number =>
  lines.filter(({ text }) => /\d[.,]\d{2}\b|\$\s?\d/.test(text)).length;

async function readAs(
  layout: Layout,
  photo: Buffer,
  turn: Partial<RecognizeOptions> = {},
): Promise<ReadLine[] | null> {
  readers[layout] ??= startReader(layout);
  const worker = await readers[layout];
  const result = await worker.recognize(photo, turn, { blocks: true, hocr: true }).catch(() => null);
  const size = /ocr_page[^>]*bbox 0 0 (\d+) (\d+)/.exec(result?.data.hocr ?? '');
  if (!result || !size) return null;
  const [width, height] = [Number(size[1]), Number(size[2])];
  return (result.data.blocks ?? [])
    .flatMap((block) => block.paragraphs)
    .flatMap((paragraph) => paragraph.lines)
    .filter((line) => line.text.trim())
    .map(({ text, bbox }) => ({
      text: text.trim(),
      frame: {
        left: bbox.x0 / width,
        top: bbox.y0 / height,
        width: (bbox.x1 - bbox.x0) / width,
        height: (bbox.y1 - bbox.y0) / height,
      },
    }));
}
