/*
 * Keeps the colours of trip invitations in one place.
 */
import { palette } from '@/ui/base/palette';

export const FOREST = palette.forest;
export const TRIP_WASH = '#E3ECE4';
export const TRIP_INK = '#2F6B55';
