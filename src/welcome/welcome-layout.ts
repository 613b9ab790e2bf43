/** The box in which the demo cards are drawn. */
export const STAGE = { width: 366, height: 470 };
export const INSET = 12;
export const PITCH = { top: 28, minHeight: 158 };

const GAP = 16;
/** The large button, the row below it and the space between. */
const BUTTONS = 56 + 10 + 48;
const MIN_PHOTO = 235;
const MIN_SCALE = 0.5;

/** How large the photo and its cards may be, so that the words and buttons below always fit. */
export function welcomeLayout(
  page: { width: number; height: number },
  bottomInset: number,
  pitchHeight: number = PITCH.minHeight,
) {
  const bottom = Math.max(bottomInset, 20);
  const photoWidth = Math.max(0, page.width - 2 * INSET);
  const room = page.height - INSET - PITCH.top - pitchHeight - GAP - BUTTONS - bottom;
  const fill = photoWidth / STAGE.width;
  return {
    bottom,
    photoWidth,
    photoHeight: Math.min(STAGE.height * fill, Math.max(MIN_PHOTO, room)),
    scale: Math.max(MIN_SCALE, Math.min(fill, room / STAGE.height)),
  };
}
