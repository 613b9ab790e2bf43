/** What other features take from the messages. */

export { countActiveAlerts, fetchAlerts } from './alerts/alert-data';
export type { HouseAlertRecord } from './alerts/alert-rules';
export { HomeAlerts } from './alerts/home-alerts';
export { Comments } from './thread/comments';
export type { MessageLogHandle } from './thread/message-log';
export { houseTone, tripTone } from './thread/tone';
export { PinnedBar, TripCommsComposer, TripCommsLog } from './thread/trip-thread';
export { useTripComms } from './thread/use-trip-comms';
