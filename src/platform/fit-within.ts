/** How to resize an image so that no side is longer; undefined for one that fits. */
export function fitWithin({ width = 0, height = 0 }: { width?: number; height?: number }, longest: number) {
  if (Math.max(width, height) <= longest) return undefined;
  return width >= height ? { width: longest } : { height: longest };
}
