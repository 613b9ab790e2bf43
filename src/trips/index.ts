/**
 * What other features use of trips: what a trip is and how it is changed, its card and day ring. What leads
 * somebody from an invitation into a trip has a front module of its own in `invitation`.
 */

export { LateJoinerCard } from './late-joiners/late-joiner-card';
export { useLateJoins } from './late-joiners/use-late-joins';
export { TripCard } from './model/trip-card';
export { endTrip, reopenTripNow } from './model/trip-data';
export * from './model/trip-rules';
export { DayRing } from './page/day-ring';
