import {
  fadeOut,
  foldFrame,
  type GroundPose,
  groundPose,
  longNameOpacity,
  type PieceDelta,
  type PiecePose,
  piecePose,
} from './fold-frame';
import {
  type FoldConstants,
  type FoldMeasures,
  type Frame,
  foldedName,
  foldedPicture,
  isLongName,
  titleRoom,
} from './fold-geometry';

type LedgerMeasures = FoldMeasures & {
  face: Frame;
  /** Null when the page shows no balance. */
  balance: Frame | null;
};

export type LedgerConstants = FoldConstants & { faceScale: number };

export type LedgerFoldGeometry = {
  /** Heights of the band, open and folded. */
  expanded: number;
  collapsed: number;
  face: PieceDelta;
  name: PieceDelta;
  /** The edge's travel at which it reaches the balance's middle. */
  balanceGone: number;
  /** The travel at which it reaches the balance's bottom. */
  balanceEdge: number;
  balanceHeight: number;
  /** The width that the name may take in the bar, before it shrinks. */
  nameRoom: number;
  /** In the bar the name needs its copy on one line. */
  long: boolean;
};

/** The friend page's header: a face and a name that fold into the bar, and a balance that the band covers. */
export function ledgerGeometry(m: LedgerMeasures, c: LedgerConstants): LedgerFoldGeometry {
  const room = titleRoom(m, m.face.width * c.faceScale, c.gap);
  const nameRoom = room / c.nameScale;
  const long = isLongName(m, nameRoom, c.line);
  const shown = long ? copyInBar(m, nameRoom, c.line) : { x: 0, width: m.name.width, height: m.name.height };

  const width = Math.min(shown.width * c.nameScale, room);
  const name = foldedName(m, c.nameScale, shown.height, width);
  const expanded = m.band.height;
  const collapsed = m.top + m.row;
  return {
    expanded,
    collapsed,
    face: foldedPicture(m.face, c.faceScale, m, c.gap),
    // The copy stands in the title's middle, not the piece that holds it.
    name: { ...name, dx: name.dx - shown.x * c.nameScale },
    ...balanceSpan(m.balance, expanded, Math.max(0, expanded - collapsed)),
    nameRoom,
    long,
  };
}

function copyInBar({ copy, name }: LedgerMeasures, nameRoom: number, line: number) {
  if (copy) return copy;
  const width = Math.min(nameRoom, name.width);
  return { x: (name.width - width) / 2, width, height: line };
}

function balanceSpan(balance: Frame | null, expanded: number, travel: number) {
  if (!balance) return { balanceGone: 1, balanceEdge: 0, balanceHeight: 0 };
  const middle = balance.y + balance.height / 2;
  return {
    balanceGone: Math.min(travel, Math.max(1, expanded - middle)),
    balanceEdge: Math.max(0, expanded - (balance.y + balance.height)),
    balanceHeight: balance.height,
  };
}

export type LedgerFoldPose = {
  face: PiecePose;
  name: PiecePose;
  nameOpacity: number;
  copyOpacity: number;
  /** `cut` is how much of the balance lies under the rising edge. */
  balance: { opacity: number; cut: number };
  ground: GroundPose;
  bandHeight: number;
};

/** `handover` is the edge's travel over which a long name hands over to its copy. */
export function ledgerPose(
  g: LedgerFoldGeometry,
  progress: number,
  reduced: boolean,
  handover: number,
): LedgerFoldPose {
  'worklet';
  const frame = foldFrame(progress, reduced);
  const distance = Math.max(0, g.expanded - g.collapsed);
  const edge = distance * frame.band;
  const { name, copy } = longNameOpacity(edge, progress, reduced, g.long, handover);
  return {
    face: piecePose(g.face, frame),
    name: piecePose(g.name, frame),
    nameOpacity: name,
    copyOpacity: copy,
    balance: {
      opacity: fadeOut(edge, progress, reduced, 0, g.balanceGone),
      cut: reduced ? 0 : Math.min(g.balanceHeight, Math.max(0, edge - g.balanceEdge)),
    },
    ground: groundPose(frame, distance),
    bandHeight: g.expanded - edge,
  };
}

/** The room under the ledger's lines that lets the list scroll just far enough to fold the header. */
export function ledgerListSpacer(
  viewport: number,
  distance: number,
  banner: number,
  content: number,
): number {
  if (viewport <= 0) return 0;
  if (content <= viewport - distance - banner) return 0;
  return Math.max(banner, viewport + distance - content);
}
