/** The widths of a receipt's bars and, at every second place, of the gaps between them. */
export function receiptBars(id: string): number[] {
  const digits = id.match(/[0-9a-f]/gi) ?? ['0'];
  const body = digits.flatMap((digit) => {
    const value = Number.parseInt(digit, 16);
    return [1 + (value % 3), 1 + (Math.floor(value / 4) % 2)];
  });
  return [2, 1, 1, 1, ...body, 1, 1, 2];
}
