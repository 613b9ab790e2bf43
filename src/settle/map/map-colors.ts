import { colors, personColor } from '@/ui';
import { blend, palette } from '@/ui/base/palette';
import { contrast, looksAlike, photoLine } from '@/ui/photos/photo-colors';
import { type MapTransfer, mapOrder } from './map-order';

/** Far enough apart to tell eight receivers. */
export const MAP_COLORS = [
  '#BD6700',
  '#7D4DAD',
  '#1A8656',
  '#2D6AC1',
  '#B83B76',
  '#008390',
  '#BE512D',
  '#6C7A15',
] as const;

/** The grounds of people's faces, in the shade that reads as a line. */
const SHADES: Readonly<Record<string, string>> = {
  [palette.saffron]: MAP_COLORS[0],
  [palette.plum]: MAP_COLORS[1],
  [palette.forest]: MAP_COLORS[2],
  [palette.oat]: MAP_COLORS[3],
};

const mapShade = (color: string): string => SHADES[color.toUpperCase()] ?? color;

/** Gives each receiver a colour: their own, unless somebody before them has one that looks like it. */
export function receiverColors(
  receivers: readonly string[],
  colorOf: (userId: string) => string,
  choices: readonly string[] = MAP_COLORS,
): Map<string, string> {
  const given: string[] = [];
  const free = (color: string) => given.every((other) => !looksAlike(color, other));
  return new Map(
    receivers.map((id) => {
      const own = colorOf(id).toUpperCase();
      const color = free(own) ? own : (choices.map((choice) => choice.toUpperCase()).find(free) ?? own);
      given.push(color);
      return [id, mapShade(color)];
    }),
  );
}

/** The colours of a settle-up's receivers, taken from their photos where they have one. */
export const mapColors = (
  transfers: readonly MapTransfer[],
  photoColor: (userId: string) => string | null | undefined = () => null,
  ground: string = colors.card,
): Map<string, string> =>
  receiverColors(
    mapOrder(transfers).receivers,
    (id) => photoLine(photoColor(id), ground) ?? mapShade(personColor(id).bg),
  );

/** A pale ground for text in the colour. */
export const mapWash = (color: string, ground: string) => blend(color, ground, 0.86).toUpperCase();

/** The letters on a face of this colour. */
export const discInk = (fill: string) =>
  contrast('#FFFFFF', fill) >= contrast(palette.ink, fill) ? '#FFFFFF' : palette.ink;
