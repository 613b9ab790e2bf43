/** What leads somebody from a trip's invitation into the trip, before and after signing in. */

export { TripPhotoFill } from './photo';
export { TripInviteFlow } from './trip-invite-flow';
export { TripInviteSetup } from './trip-invite-setup';
export { useParkedTrip } from './use-parked-trip';
