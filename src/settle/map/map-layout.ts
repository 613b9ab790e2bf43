/**
 * Who pays whom as a picture: payers on the left, receivers on the right, an arrow for each payment. Everything is
 * measured in a space 360 wide, from the top left, with y downwards.
 */
import { colors } from '@/ui';
import { deepen } from '@/ui/photos/photo-colors';
import { mapWash } from './map-colors';
import { type MapTransfer, mapOrder } from './map-order';

export type MapNode = {
  id: string;
  side: 'payer' | 'receiver';
  /** The middle of the face. */
  x: number;
  y: number;
  labelX: number;
  labelY: number;
  anchor: 'end' | 'start';
};

type MapArrow = MapTransfer & {
  color: string;
  /** The line as a path. */
  d: string;
  /** The three corners of the head, its tip first. */
  head: [Point, Point, Point];
};

/** The amount on an arrow, from its top left corner. */
type MapPill = {
  x: number;
  y: number;
  w: number;
  h: number;
  text: string;
  fill: string;
  ink: string;
};

export type MoneyMapLayout = {
  width: number;
  height: number;
  nodes: MapNode[];
  /** In the order of the transfers, as are the pills. */
  arrows: MapArrow[];
  pills: MapPill[];
};

type Point = [x: number, y: number];

export const MAP_WIDTH = 360;
export const MAP_FACE_R = 21;
const MAP_PAYER_X = 80;
const MAP_RECEIVER_X = 280;

const TOP = 40;
const ROW = 75;
const BOTTOM = 35;
const LABEL_X = { payer: 52, receiver: 308 };
const LABEL_DROP = 4;
const ARROW_START = 24;
const ARROW_TIP = 23;
const HEAD = { length: 9, half: 3.8 };
const PILL_HEIGHT = 20;
const PILL_GAP = 2;
const PILL_CLEARANCE = 23;

/** Where along its arrow a pill may stand, the best place first. */
const PILL_PLACES = [0.5, 0.42, 0.58, 0.34, 0.66, 0.27, 0.73, 0.2, 0.8, 0.14, 0.86];

/** How far apart two arrows leave or reach a face, in degrees, and how far all of them together. */
const LEAVING = { step: 22, most: 70 };
const ARRIVING = { step: 30, most: 110 };

type MapOptions = {
  /** An amount as text. */
  money: (cents: number) => string;
  /** A receiver's colour. */
  color: (userId: string) => string;
  /** What the map is drawn on. */
  ground?: string;
};

export function mapLayout(
  transfers: readonly MapTransfer[],
  { money, color, ground = colors.card }: MapOptions,
): MoneyMapLayout {
  const { payers, receivers } = mapOrder(transfers);
  const span = (Math.max(payers.length, receivers.length, 1) - 1) * ROW;
  const payerY = rowsOf(payers, span);
  const receiverY = rowsOf(receivers, span);
  const faces: Point[] = [
    ...[...payerY.values()].map((y): Point => [MAP_PAYER_X, y]),
    ...[...receiverY.values()].map((y): Point => [MAP_RECEIVER_X, y]),
  ];
  const leaving = fan(transfers, 'from', ({ to }) => receiverY.get(to)!, LEAVING);
  const arriving = fan(transfers, 'to', ({ from }) => payerY.get(from)!, ARRIVING);

  const arrows: MapArrow[] = [];
  const pills: MapPill[] = [];
  transfers.forEach((transfer, index) => {
    const { curve, head } = arrowOf(
      [MAP_PAYER_X, payerY.get(transfer.from)!],
      [MAP_RECEIVER_X, receiverY.get(transfer.to)!],
      leaving[index]!,
      // The topmost payer's arrow comes in from the upper left.
      Math.PI - arriving[index]!,
    );
    const line = deepen(color(transfer.to), ground, 3);
    arrows.push({ ...transfer, color: line, d: pathOf(curve), head });
    const fill = mapWash(line, ground);
    pills.push({
      ...placePill(money(transfer.cents), curve, pills, faces),
      fill,
      ink: deepen(line, fill, 4.5),
    });
  });

  return {
    width: MAP_WIDTH,
    height: TOP + span + BOTTOM,
    nodes: [...nodesOf('payer', payerY), ...nodesOf('receiver', receiverY)],
    arrows,
    pills,
  };
}

const nodesOf = (side: MapNode['side'], rows: ReadonlyMap<string, number>): MapNode[] =>
  [...rows].map(([id, y]) => ({
    id,
    side,
    x: side === 'payer' ? MAP_PAYER_X : MAP_RECEIVER_X,
    y,
    labelX: LABEL_X[side],
    labelY: y + LABEL_DROP,
    anchor: side === 'payer' ? 'end' : 'start',
  }));

/** Spreads a column over the height of the longer one; one person alone stands halfway. */
function rowsOf(ids: readonly string[], span: number): Map<string, number> {
  const yOf = (index: number) => TOP + (ids.length === 1 ? span / 2 : (index * span) / (ids.length - 1));
  return new Map(ids.map((id, index) => [id, yOf(index)]));
}

/** The angle of each transfer's arrow at one of its ends, in radians, those of a face spread around 0. */
function fan(
  transfers: readonly MapTransfer[],
  end: 'from' | 'to',
  otherY: (transfer: MapTransfer) => number,
  { step, most }: typeof LEAVING,
): number[] {
  const angles = transfers.map(() => 0);
  for (const id of new Set(transfers.map((transfer) => transfer[end]))) {
    const own = transfers
      .map((transfer, index) => ({ transfer, index }))
      .filter(({ transfer }) => transfer[end] === id)
      .sort((a, b) => otherY(a.transfer) - otherY(b.transfer));
    const between = own.length > 1 ? Math.min(step, most / (own.length - 1)) : 0;
    own.forEach(({ index }, place) => {
      angles[index] = ((place - (own.length - 1) / 2) * between * Math.PI) / 180;
    });
  }
  return angles;
}

type Curve = [start: Point, leave: Point, arrive: Point, end: Point];

function arrowOf(payer: Point, receiver: Point, out: number, into: number) {
  const start: Point = [payer[0] + ARROW_START * Math.cos(out), payer[1] + ARROW_START * Math.sin(out)];
  const [ux, uy]: Point = [Math.cos(into), Math.sin(into)];
  const along = (distance: number): Point => [receiver[0] + distance * ux, receiver[1] + distance * uy];
  const tip = along(ARROW_TIP);
  const base = along(ARROW_TIP + HEAD.length);
  const dx = base[0] - start[0];
  const curve: Curve = [
    start,
    [start[0] + 0.45 * dx, start[1]],
    [base[0] + 0.4 * dx * ux, base[1] + 0.4 * dx * uy],
    base,
  ];
  const corner = (side: number): Point => [
    tenth(base[0] - side * HEAD.half * uy),
    tenth(base[1] + side * HEAD.half * ux),
  ];
  const head: MapArrow['head'] = [[tenth(tip[0]), tenth(tip[1])], corner(1), corner(-1)];
  return { curve, head };
}

function pathOf([start, leave, arrive, end]: Curve): string {
  const at = ([x, y]: Point) => `${tenth(x)} ${tenth(y)}`;
  return `M${at(start)} C${at(leave)} ${at(arrive)} ${at(end)}`;
}

const pillWidth = (text: string) => Math.round(12 + 6.4 * text.length);

type Box = Pick<MapPill, 'x' | 'y' | 'w' | 'h'>;

/** As near to the middle of the arrow as other pills and the faces let it. */
function placePill(text: string, curve: Curve, others: readonly Box[], faces: readonly Point[]) {
  const w = pillWidth(text);
  const boxes = PILL_PLACES.map((place) => {
    const [x, y] = pointOn(curve, place);
    return { x: tenth(x - w / 2), y: tenth(y - PILL_HEIGHT / 2), w, h: PILL_HEIGHT };
  });
  const free = (box: Box) =>
    others.every((other) => gap(box, other) >= PILL_GAP) &&
    faces.every((face) => distance(box, face) >= PILL_CLEARANCE);
  return { ...(boxes.find(free) ?? boxes[0]!), text };
}

function pointOn(curve: Curve, t: number): Point {
  const weights = [(1 - t) ** 3, 3 * (1 - t) ** 2 * t, 3 * (1 - t) * t ** 2, t ** 3];
  const along = (axis: 0 | 1) => curve.reduce((sum, point, index) => sum + weights[index]! * point[axis], 0);
  return [along(0), along(1)];
}

/** The wider of the gaps between two boxes, sideways or up and down; below 0 when they overlap. */
const gap = (a: Box, b: Box) =>
  Math.max(
    Math.max(a.x, b.x) - Math.min(a.x + a.w, b.x + b.w),
    Math.max(a.y, b.y) - Math.min(a.y + a.h, b.y + b.h),
  );

const distance = ({ x, y, w, h }: Box, [px, py]: Point) =>
  Math.hypot(px - Math.min(Math.max(px, x), x + w), py - Math.min(Math.max(py, y), y + h));

const tenth = (value: number) => Math.round(value * 10) / 10;
