/** Page headers that fold into the top bar, and tab heroes that drift. */
export { useDriftingHero } from './drifting-hero';
export {
  fadeOut,
  foldFrame,
  nextFolded,
  type PieceDelta,
  type PiecePose,
  pieceStyle,
  ramp,
  tripNameOpacity,
} from './fold-frame';
export type { Frame } from './fold-geometry';
export { type HeaderCollapse, useHeaderCollapse } from './header-collapse';
export {
  type LedgerConstants,
  type LedgerFoldGeometry,
  type LedgerFoldPose,
  type LedgerMeasures,
  ledgerGeometry,
  ledgerListSpacer,
  ledgerPose,
} from './ledger-fold';
export {
  type TripConstants,
  type TripFades,
  type TripFoldGeometry,
  type TripFoldPose,
  type TripMeasures,
  tripGeometry,
  tripPose,
} from './trip-fold';
