import { colors } from '@/ui';

/** The colours that tell a trip's talk from a house's. */
export type MessageTone = { send: string; bar: string; wash: string };
export const houseTone: MessageTone = { send: colors.accent, bar: colors.accent, wash: colors.accentWash };
export const tripTone: MessageTone = { send: colors.tripAccent, bar: colors.tripDeep, wash: colors.tripWash };
