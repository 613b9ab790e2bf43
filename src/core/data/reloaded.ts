import { settleWithin } from '../settle-within';
import type { FocusData } from './use-focus-data';

const LONGEST_WAIT_MS = 8000;

/** Waits until the screen shows what a write has made, but not for ever: the write stands either way. */
export const reloaded = ({ renewed }: Pick<FocusData<unknown>, 'renewed'>) =>
  settleWithin(renewed(), LONGEST_WAIT_MS, undefined);
