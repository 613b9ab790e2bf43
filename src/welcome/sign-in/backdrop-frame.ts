const DESIGN = { width: 900, height: 1600 };
const LEFT_SHARE = 0.3;

/** Size and place of the backdrop photo in a window: it covers both axes, and loses more on its right. */
export function backdropFrame(width: number, height: number) {
  const scale = Math.max(width / DESIGN.width, height / DESIGN.height);
  const photo = { width: DESIGN.width * scale, height: DESIGN.height * scale };
  return { ...photo, left: (width - photo.width) * LEFT_SHARE, top: (height - photo.height) / 2 };
}
