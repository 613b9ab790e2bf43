/**
 * Puts loose text boxes back together into the rows of a receipt. Recognisers read a row as a name on the left and a
 * price on the right, and on a photo taken at an angle the price stands higher or lower than its name (the drift).
 */
import type { OcrLine } from '../records';
import { classifyRow, isTenderLabel } from './classify-row';
import { pairOrphanAmounts } from './pair-amounts';
import { hasWord, isLoneAmount } from './row-text';

type Frame = NonNullable<OcrLine['frame']>;
type Box = { text: string; frame: Frame /** The vertical centre. */; cy: number };

type Measured = {
  boxes: Box[];
  /** The usual distance between rows. */
  pitch: number;
  amounts: Box[];
  /** What an amount may belong to. */
  labels: Box[];
  /** Amounts that may join a label which already has one. */
  stackable: ReadonlySet<Box>;
  /** Stray digits among the amounts. */
  debris: ReadonlySet<Box>;
};

const MARKED_PRICE = /^[-−]?[0-9OIlY]{0,3}\s*(?:AU?\$|AS)\s*[0-9OIl.,@]+$/;
const DIGIT_DEBRIS = /^\.?\d{1,2}$/;
const CURRENCY_LEAD = /^(?:AU?\$|AS|\$)/i;
const BARE_DECIMAL = /^\d{2,4}[.,]\d{2}$/;

/** Fewer boxes show no margin. */
const MARGIN_MIN_BOXES = 8;

/** Drops what stands left of the paper: text of whatever lies under it. */
export function dropMarginJunk(lines: readonly OcrLine[]): OcrLine[] {
  const wide = lines.filter(({ frame }) => frame && frame.width > 0);
  if (wide.length < MARGIN_MIN_BOXES) return [...lines];
  const startOf = (boxes: readonly OcrLine[]) => {
    const starts = boxes.map(({ frame }) => frame?.left ?? 0).sort(ascending);
    return starts[Math.floor(starts.length * 0.3)] ?? 0;
  };
  // The more columns of numbers follow the names, the fewer of all boxes begin where the names do.
  const margin = Math.min(startOf(wide), startOf(wide.filter(({ text }) => hasWord(text))));
  return lines.filter(({ frame }) => !frame || !(frame.width > 0) || frame.left + frame.width >= margin);
}

/** Null when too few boxes say where they stand. */
export function measure(lines: readonly OcrLine[]): Measured | null {
  const boxes = lines
    .flatMap(({ text, frame }): Box[] =>
      frame && frame.height > 0 ? [{ text: text.trim(), frame, cy: frame.top + frame.height / 2 }] : [],
    )
    .sort(byCentre);
  if (boxes.length === 0 || boxes.length < 0.8 * lines.length) return null;

  const height = median(boxes.map(({ frame }) => frame.height));
  const left = Math.min(...boxes.map(({ frame }) => frame.left));
  const right = Math.max(...boxes.map(({ frame }) => frame.left + frame.width));
  const column = boxes.filter(({ frame }) => frame.left > left + 0.55 * (right - left));
  const debris = new Set(column.filter(({ text }) => DIGIT_DEBRIS.test(text)));
  const stackable = new Set(column.filter((box) => !debris.has(box) && MARKED_PRICE.test(box.text)));
  const amounts = column.filter((box) => !debris.has(box) && (stackable.has(box) || isLoneAmount(box.text)));
  const labels = boxes.filter(
    (box) =>
      !amounts.includes(box) &&
      !debris.has(box) &&
      (classifyRow(box.text).kind !== 'skip' || isTenderLabel(box.text)),
  );
  const pitchOf = (texts: readonly Box[]) => {
    const gaps = texts.slice(1).map(({ cy }, index) => cy - (texts[index]?.cy ?? cy));
    const rowGaps = gaps.filter((gap) => gap > 0.6 * height);
    return rowGaps.length > 0 ? median(rowGaps) : height;
  };
  // On a short receipt most rows are no products, and those that are stand far apart.
  const pitch = Math.min(pitchOf(labels), pitchOf(boxes.filter((box) => !column.includes(box))));
  return { boxes, pitch, amounts, labels, stackable, debris };
}

const isLeftOf = (amount: Box) => (box: Box) => box.frame.left < amount.frame.left;

/** The price of one stands in a column of its own, before what all of them cost. */
const isBeside = ({ cy, frame }: Box, other: Box): boolean =>
  Math.abs(cy - other.cy) <= 0.3 * Math.min(frame.height, other.frame.height) &&
  (frame.left + frame.width <= other.frame.left || other.frame.left + other.frame.width <= frame.left);

const candidatesFor = ({ labels, pitch }: Measured, amount: Box): Box[] =>
  labels.filter(isLeftOf(amount)).filter(({ cy }) => Math.abs(cy - amount.cy) <= 1.2 * pitch);

/** How much lower than their names the prices may stand: up to three guesses, the best supported first. */
export function driftHypotheses(measured: Measured): number[] {
  const offsets = measured.amounts
    .flatMap((amount) => candidatesFor(measured, amount).map(({ cy }) => amount.cy - cy))
    .sort(ascending);
  const clusters: number[][] = [];
  for (const offset of offsets) {
    const cluster = clusters.at(-1);
    const isNear = offset - (cluster?.at(-1) ?? Number.NEGATIVE_INFINITY) <= 0.4 * measured.pitch;
    if (cluster && isNear) cluster.push(offset);
    else clusters.push([offset]);
  }
  if (clusters.length === 0) return [0];
  return clusters
    .sort((a, b) => b.length - a.length)
    .slice(0, 3)
    .map(median);
}

/** Amounts whose box is wide enough for a dollar sign that was not read. */
function restoreDroppedSigns(amounts: readonly Box[]): Map<Box, string> {
  const widths = amounts
    .filter(({ text }) => CURRENCY_LEAD.test(text))
    .map(({ text, frame }) => frame.width / text.length);
  if (widths.length < 2) return new Map();
  const character = median(widths.sort(ascending));
  const unsigned = amounts.filter(
    ({ text, frame }) => BARE_DECIMAL.test(text) && frame.width / character >= text.length + 0.6,
  );
  return new Map(unsigned.map((box) => [box, `$${box.text}`]));
}

/** The rows as they read when prices stand so much lower than their names. */
export function buildRows(measured: Measured, drift: number): string[] {
  const { boxes, pitch, amounts, labels, stackable, debris } = measured;
  const owned = new Map<Box, Box[]>();
  const orphans: Box[] = [];
  const others = boxes.filter((box) => !labels.includes(box) && !amounts.includes(box) && !debris.has(box));
  for (const amount of amounts) {
    const distance = ({ cy }: Box) => Math.abs(amount.cy - cy - drift);
    const nearest = (texts: readonly Box[]) =>
      texts.reduce<Box | null>((best, box) => (best && distance(best) <= distance(box) ? best : box), null);
    const isFree = (box: Box) =>
      stackable.has(amount) || (owned.get(box) ?? []).every((other) => isBeside(other, amount));
    const joins = (box: Box | null) => (box && distance(box) <= 0.4 * pitch && isFree(box) ? box : null);
    // What stands beside "GST" is the price of nothing near it.
    const label =
      joins(nearest(candidatesFor(measured, amount))) ?? joins(nearest(others.filter(isLeftOf(amount))));
    if (label) owned.set(label, [...(owned.get(label) ?? []), amount]);
    else orphans.push(amount);
  }

  const groups: Box[][] = [];
  for (const box of boxes) {
    if (amounts.includes(box) || debris.has(box)) continue;
    const group = groups.at(-1);
    const first = group?.[0];
    if (group && first && box.cy - first.cy < Math.min(0.6 * first.frame.height, 0.45 * pitch))
      group.push(box);
    else groups.push([box]);
  }

  const signed = restoreDroppedSigns(amounts);
  const rows = [
    ...groups.map((group) => ({
      cy: group[0]?.cy ?? 0,
      boxes: group.flatMap((box) => [box, ...(owned.get(box) ?? [])]),
    })),
    ...orphans.map((box) => ({ cy: box.cy, boxes: [box] })),
  ].sort(byCentre);
  return pairOrphanAmounts(
    rows.map((row) =>
      row.boxes
        .sort((a, b) => a.frame.left - b.frame.left)
        .map((box) => signed.get(box) ?? box.text)
        .join(' ')
        .trim(),
    ),
  );
}

const byCentre = (a: { cy: number }, b: { cy: number }) => a.cy - b.cy;
const ascending = (a: number, b: number) => a - b;
/** Of sorted or unsorted values; the upper one of two in the middle. */
const median = (values: readonly number[]): number =>
  [...values].sort(ascending)[Math.floor(values.length / 2)] ?? 0;
