/** How dark each kind of placeholder is, from the card's colour (0) to the text's (1). */
export const SKELETON_TONES = { disc: 0.08, title: 0.1, caption: 0.07, figure: 0.115, block: 0.06 } as const;

// Neighbouring rows differ, so that a list doesn't look like a grid; the seventh row is the first again.
const LINE_WIDTHS = ['46%', '58%', '38%', '52%', '44%', '60%'] as const;
const CAPTION_WIDTHS = ['74%', '62%', '80%', '68%', '76%', '58%'] as const;
const FIGURE_WIDTHS = [52, 44, 60, 40, 56, 48] as const;

export const lineWidth = (row: number) => LINE_WIDTHS[row % LINE_WIDTHS.length]!;
export const captionWidth = (row: number) => CAPTION_WIDTHS[row % CAPTION_WIDTHS.length]!;
export const figureWidth = (row: number) => FIGURE_WIDTHS[row % FIGURE_WIDTHS.length]!;

/** One number for each row of a placeholder. */
export const rows = (count: number): number[] => Array.from({ length: count }, (_, row) => row);
