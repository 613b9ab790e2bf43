type ShareFit = { scale: number; width: number; height: number; left: number; top: number };

/**
 * The box that holds a paper which is drawn at its natural size and then scaled about its centre, and where the
 * unscaled paper lies in it.
 */
export function shareFit(width: number, height: number, maxHeight: number, maxScale: number): ShareFit {
  const natural = Math.max(0, height);
  const scale = natural > 0 ? Math.min(maxScale, maxHeight / natural) : maxScale;
  const box = { width: width * scale, height: natural * scale };
  return { scale, ...box, left: (box.width - width) / 2, top: (box.height - natural) / 2 };
}
