import { goBackOr } from '@/shell/navigation/leave';

/** By then a sheet has left the screen. */
const CLOSED_MS = 350;

/** Closes the sheet in front, and then goes on. */
export function afterClosing(goOn: () => void): void {
  goBackOr('/');
  setTimeout(goOn, CLOSED_MS);
}
