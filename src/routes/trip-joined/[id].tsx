/*
 * Serves the joined-trip screen as it is, without the travel flag.
 */
import { TripJoined } from '@/trips/invitation/trip-joined';

export default TripJoined;
