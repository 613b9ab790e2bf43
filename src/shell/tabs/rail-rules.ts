/** Where a label stands in the rail's row, and what it shows within the label. */
export type LabelMeasure = { x: number; glyphX: number; glyphWidth: number };

export const railCentres = (measures: readonly LabelMeasure[]): number[] =>
  measures.map(({ x, glyphX, glyphWidth }) => x + glyphX + glyphWidth / 2);

/** How far the row moves to bring each label to the middle. */
export const railOffsets = (centres: readonly number[], railWidth: number): number[] =>
  centres.map((centre) => railWidth / 2 - centre);

/** How far aside the row can be pushed from the current label's place: at most until an outer label is in the middle. */
export const pushedTo = (distance: number, offsets: readonly number[], index: number): number =>
  Math.min(Math.max(distance, offsets.at(-1)! - offsets[index]!), offsets[0]! - offsets[index]!);

export const railStops = (count: number): number[] => Array.from({ length: count }, (_, i) => i);

export function railOffsetAt(position: number, offsets: readonly number[]): number {
  const last = offsets.length - 1;
  if (last < 0) return 0;
  if (!(position > 0)) return offsets[0]!;
  if (position >= last) return offsets[last]!;
  const from = Math.floor(position);
  return offsets[from]! + (offsets[from + 1]! - offsets[from]!) * (position - from);
}

export function railBadge(count: number): string | null {
  if (count > 99) return '99+';
  return count > 0 ? String(Math.floor(count)) : null;
}
