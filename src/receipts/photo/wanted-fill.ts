import { outdatesLines } from '../reading/photo-fill';
import type { PhotoFill } from '../records';

/** What the user may set while a photo is being read; it then stays. */
export type TypedField = 'amount' | 'description' | 'when' | 'category';

type FormMeanwhile = {
  typed: ReadonlySet<TypedField>;
  linesTouched: boolean;
  /** Whose receipt the form's lines are from. */
  linesVendor: string | null;
};

/** What a form still takes of a read, whose amount and lines are given as this form has them; null stays as it is. */
export function wantedOf<Line>(
  fill: PhotoFill,
  { amountCents, lines }: { amountCents: number | null; lines: readonly Line[] },
  { typed, linesTouched, linesVendor }: FormMeanwhile,
) {
  const changesLines = lines.length > 0 || outdatesLines(fill, linesVendor);
  return {
    amountCents: typed.has('amount') ? null : amountCents,
    lines: changesLines && !linesTouched ? lines : null,
    description: typed.has('description') ? null : fill.description,
    date: typed.has('when') ? null : fill.moment.date,
  };
}
