/**
 * Puts loose text boxes back together into the rows of a receipt. Recognisers read a row as a name on the left and a
 * price on the right, and on a photo taken at an angle the price stands higher or lower than its name.
 */
import type { Frame, OcrLine } from '../records';
import { classifyRow, isTenderLabel } from './classify-row';
import { median } from './median';
import { pairOrphanAmounts } from './pair-amounts';
import { countIn } from './row-measures';
import { hasWord, isLoneAmount } from './row-text';

type Box = {
  text: string;
  frame: Frame;
  /** The centre. */
  cx: number;
  cy: number;
  /** A label may have an amount. */
  role: 'amount' | 'label' | 'stray digits' | 'other';
};

type Measured = {
  boxes: readonly Box[];
  /** The usual distance between rows. */
  pitch: number;
};

const MARKED_PRICE = /^[-−]?[0-9OIlY]{0,3}\s*(?:AU?\$|AS)\s*[0-9OIl.,@]+$/;
const STRAY_DIGITS = /^\.?\d{1,2}$/;
const CURRENCY_LEAD = /^(?:AU?\$|AS|\$)/i;
const BARE_DECIMAL = /^\d{2,4}[.,]\d{2}$/;
/** Behind a price, it may be a date below its heading, or what the row costs, misread. "10%" only tells the tax. */
const NUMBER = /\d(?!\d*%)/;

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
  const framed = lines.flatMap(({ text, frame }) =>
    frame && frame.height > 0 ? [{ text: text.trim(), frame }] : [],
  );
  if (framed.length === 0 || framed.length < 0.8 * lines.length) return null;

  const left = Math.min(...framed.map(({ frame }) => frame.left));
  const right = Math.max(...framed.map(({ frame }) => frame.left + frame.width));
  const isInColumn = ({ frame }: { frame: Frame }) => frame.left > left + 0.55 * (right - left);
  const roleOf = (box: { text: string; frame: Frame }): Box['role'] => {
    const { text } = box;
    if (isInColumn(box) && STRAY_DIGITS.test(text)) return 'stray digits';
    if (isInColumn(box) && (MARKED_PRICE.test(text) || isLoneAmount(text))) return 'amount';
    return classifyRow(text).kind !== 'skip' || isTenderLabel(text) ? 'label' : 'other';
  };
  const boxes = framed
    .map((box): Box => {
      const { left, top, width, height } = box.frame;
      return { ...box, cx: left + width / 2, cy: top + height / 2, role: roleOf(box) };
    })
    .sort(byCentre)
    .map(
      (box, _, all): Box =>
        box.role === 'stray digits' && isCount(box, all) ? { ...box, role: 'label' } : box,
    );

  const height = median(boxes.map(({ frame }) => frame.height));
  const pitchOf = (texts: readonly Box[]) => {
    const gaps = texts.slice(1).map(({ cy }, index) => cy - (texts[index]?.cy ?? cy));
    const rowGaps = gaps.filter((gap) => gap > 0.6 * height);
    return rowGaps.length > 0 ? median(rowGaps) : height;
  };
  // On a short receipt most rows are no products, and those that are stand far apart; on a bill, all above its table do.
  const labels = boxes.filter(({ role }) => role === 'label');
  const amounts = boxes.filter(({ role }) => role === 'amount');
  const pitch = Math.min(...[labels, boxes.filter((box) => !isInColumn(box)), amounts].map(pitchOf));
  return { boxes, pitch };
}

const isLeftOf = (amount: Box) => (box: Box) => box.frame.left < amount.frame.left;

/** The price of one stands in a column of its own, before what all of them cost. */
const isBeside = ({ cy, frame }: Box, other: Box): boolean =>
  Math.abs(cy - other.cy) <= 0.5 * Math.min(frame.height, other.frame.height) &&
  (frame.left + frame.width <= other.frame.left || other.frame.left + other.frame.width <= frame.left);

/** "2" before "2.50" and "5.00", which stand below the name. */
function isCount(box: Box, boxes: readonly Box[]): boolean {
  const behind = boxes
    .filter((other) => other.role === 'amount' && isLeftOf(other)(box) && isBeside(box, other))
    .sort((a, b) => a.frame.left - b.frame.left);
  return countIn([box, ...behind].map(({ text }) => text).join(' ')) !== null;
}

/** On a crooked photo the boxes of two long rows are as high as both, but no row has two texts in one place. */
const isOver = ({ frame: a }: Box, { frame: b }: Box): boolean =>
  Math.min(a.left + a.width, b.left + b.width) - Math.max(a.left, b.left) > 0.5 * Math.min(a.width, b.width);

const candidatesFor = ({ boxes, pitch }: Measured, amount: Box): Box[] =>
  boxes.filter(
    (box) => box.role === 'label' && isLeftOf(amount)(box) && Math.abs(box.cy - amount.cy) <= 1.2 * pitch,
  );

/** Rows as they may belong together, and how much speaks against it. */
export type Placement = {
  rows: readonly string[];
  doubts: number;
  /** By how much rows go down from left to right. */
  slope: number;
};

/** Up to four angles: those at which most prices stand beside a name, and none. */
export function placements(measured: Measured): Placement[] {
  const { boxes, pitch } = measured;
  const pairs = boxes
    .filter(({ role }) => role === 'amount')
    .flatMap((amount) =>
      candidatesFor(measured, amount)
        .filter(({ frame }) => frame.left + frame.width <= amount.frame.left)
        .map((label) => ({ across: amount.cx - label.cx, down: amount.cy - label.cy })),
    );
  // The farther they stand apart, the surer they tell the angle.
  const across = 0.8 * Math.max(...pairs.map((pair) => pair.across), 0) || 1;
  const drifts = clustered(
    pairs
      .filter((pair) => pair.across > 0.35 * across)
      .map((pair) => (pair.down / pair.across) * (across / pitch)),
    0.4,
  );
  const isLevel = drifts.some((drift) => Math.abs(drift) < 0.3);
  return [...drifts, ...(isLevel ? [] : [0])].map((drift) => {
    const slope = (drift * pitch) / across;
    const level = boxes.map((box) => ({ ...box, cy: box.cy - slope * box.cx })).sort(byCentre);
    const { rows, orphans } = buildRows({ boxes: level, pitch });
    // Few photos are taken very crooked, and every price has its name.
    return { rows, doubts: drift ** 2 + orphans, slope };
  });
}

/** The middles of the three largest groups of values that stand near each other. */
function clustered(values: readonly number[], distance: number): number[] {
  const clusters: number[][] = [];
  for (const value of [...values].sort(ascending)) {
    const cluster = clusters.at(-1);
    if (cluster && value - (cluster.at(-1) ?? value) <= distance) cluster.push(value);
    else clusters.push([value]);
  }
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
  const character = median(widths);
  const unsigned = amounts.filter(
    ({ text, frame }) => BARE_DECIMAL.test(text) && frame.width / character >= text.length + 0.6,
  );
  return new Map(unsigned.map((box) => [box, `$${box.text}`]));
}

/** The rows of a photo that was taken straight. */
function buildRows(measured: Measured): { rows: string[]; orphans: number } {
  const { boxes, pitch } = measured;
  const amounts = boxes.filter(({ role }) => role === 'amount');
  const others = boxes.filter(({ role }) => role === 'other');
  const owned = new Map<Box, Box[]>();
  const orphans: Box[] = [];
  for (const amount of amounts) {
    const distance = ({ cy }: Box) => Math.abs(amount.cy - cy);
    const nearest = (texts: readonly Box[]) =>
      texts.reduce<Box | null>((best, box) => (best && distance(best) <= distance(box) ? best : box), null);
    const isFree = (box: Box) =>
      MARKED_PRICE.test(amount.text) || (owned.get(box) ?? []).every((other) => isBeside(other, amount));
    const joins = (box: Box | null) => (box && distance(box) <= 0.4 * pitch && isFree(box) ? box : null);
    // What stands beside "GST" is the price of nothing near it.
    const label =
      joins(nearest(candidatesFor(measured, amount))) ?? joins(nearest(others.filter(isLeftOf(amount))));
    if (label) owned.set(label, [...(owned.get(label) ?? []), amount]);
    else orphans.push(amount);
  }

  const groups: Box[][] = [];
  for (const box of boxes) {
    if (box.role === 'amount' || box.role === 'stray digits') continue;
    const group = groups.at(-1);
    const first = group?.[0];
    const isNear = !!first && box.cy - first.cy < Math.min(0.6 * first.frame.height, 0.45 * pitch);
    if (group && isNear && !group.some((other) => isOver(other, box))) group.push(box);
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
  const texts = rows.flatMap((row) => {
    const parts = row.boxes
      .sort((a, b) => a.frame.left - b.frame.left)
      .map((box) => signed.get(box) ?? box.text);
    // Words there, like "GST Free", are a row of their own.
    const behindPrice = parts.findLastIndex(isLoneAmount) + 1;
    const end = parts.slice(behindPrice).some((text) => NUMBER.test(text)) ? parts.length : behindPrice;
    return [parts.slice(0, end), parts.slice(end)].map((part) => part.join(' ').trim()).filter(Boolean);
  });
  return { rows: pairOrphanAmounts(texts), orphans: orphans.length };
}

const byCentre = (a: { cy: number }, b: { cy: number }) => a.cy - b.cy;
const ascending = (a: number, b: number) => a - b;
