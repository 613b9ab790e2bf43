import { control, space } from '../base/tokens';

/** The square touch target of one header icon button. */
export const HEADER_BUTTON = control.target;

/** The visible disc inside it. */
export const HEADER_DISC = control.buttonSm;

/** The gap between neighbouring header icon buttons. */
export const HEADER_SLOT_GAP = space[2];

/** The height of the `AppHeader` row. */
export const HEADER_ROW = control.row;

/** The side inset of the `AppHeader` row; it puts the outermost disc's edge 12 from the screen's. */
export const HEADER_EDGE = space[3] - (HEADER_BUTTON - HEADER_DISC) / 2;

/** The usual gap between an `AppHeader`'s leading element and its title. */
export const HEADER_LEADING_GAP = space[3];

/** The space above a `SheetHeader`. */
export const SHEET_HEADER_TOP = space[3];

/** The width of so many header icon buttons side by side. */
export function headerSlotWidth(buttons: number): number {
  return buttons > 0 ? buttons * HEADER_BUTTON + (buttons - 1) * HEADER_SLOT_GAP : 0;
}
