import { toQR } from 'toqr';

/** The encoder's name for error correction level M: a seventh of the symbol may be unreadable. */
const LEVEL_M = 0;

/** The dark modules as one path of boxes, a box for each unbroken run in a row. */
export function drawSymbol(value: string): { side: number; path: string } {
  const modules = toQR(value, LEVEL_M);
  const side = Math.sqrt(modules.length);
  const boxes: string[] = [];
  for (let row = 0; row < side; row++) {
    for (let column = 0; column < side; column++) {
      const start = column;
      while (column < side && modules[row * side + column]) column++;
      if (column > start) boxes.push(`M${start} ${row}h${column - start}v1H${start}z`);
    }
  }
  return { side, path: boxes.join('') };
}
