/** Page headers that fold into the top bar, and tab heroes that drift. */
export { useDriftingHero } from './drifting-hero';
export { pieceStyle } from './fold-frame';
export type { Frame } from './fold-geometry';
export { type HeaderCollapse, useHeaderCollapse, useRiseWithBand } from './header-collapse';
export {
  type LedgerConstants,
  type LedgerFoldGeometry,
  ledgerGeometry,
  ledgerListSpacer,
  ledgerPose,
} from './ledger-fold';
export { type TripFades, type TripFoldGeometry, tripGeometry, tripPose } from './trip-fold';
export { useFoldMeasures } from './use-fold-measures';
