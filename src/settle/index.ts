/** What other features use of settling up: what waits on payments, its cards for Home, and the money map. */

export { mapColors } from './map/map-colors';
export { MAP_FACE_R, mapLayout } from './map/map-layout';
export type { MapTransfer } from './map/map-order';
export { fitName, mapSentence } from './map/map-words';
export { fetchMyPayId } from './payid/payid-data';
export { fetchWaiting } from './settlements/settlement-data';
export { StampedCard } from './stamps/stamped-card';
export { ActionPill } from './tickets/payment-pills';
export { UnpaidCards } from './unpaid/unpaid-card';
