import type { OcrLine } from '../records';

/** What recognition reads of a drawn receipt. Two blanks part texts that stand in one row. */
export const photo = (drawing: string): OcrLine[] =>
  drawing.split('\n').flatMap((row, at) =>
    [...row.matchAll(/\S+(?: \S+)*/g)].map(({ 0: text, index }) => ({
      text,
      frame: { left: index / 100, top: at / 20, width: text.length / 100, height: 0.03 },
    })),
  );
