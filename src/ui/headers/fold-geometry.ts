import type { LayoutRectangle } from 'react-native';
import type { TitleLayout } from './app-header';
import type { PieceDelta } from './fold-frame';

/** All frames are measured from the band's top left corner, which is the screen's. */
export type Frame = LayoutRectangle;

/** What both kinds of header measure. */
export type FoldMeasures = {
  band: Frame;
  name: Frame;
  /** The name on one line, measured from the name piece; null until it has been drawn. */
  copy: Frame | null;
  bar: TitleLayout;
  /** The safe area above the bar. */
  top: number;
  /** The bar's height. */
  row: number;
};

export type FoldConstants = {
  nameScale: number;
  /** Between the picture and the title in the bar. */
  gap: number;
  /** Line height of the big name. */
  line: number;
};

export const barMiddle = ({ top, row }: FoldMeasures) => top + row / 2;

/** A picture that shrinks into the bar's leading slot. */
export function foldedPicture(picture: Frame, scale: number, m: FoldMeasures, gap: number): PieceDelta {
  const { leading, title } = m.bar;
  const targetX = leading ? leading.x + leading.width / 2 : title.x - gap - (picture.width * scale) / 2;
  return {
    dx: targetX - (picture.x + picture.width / 2),
    dy: barMiddle(m) - (picture.y + picture.height / 2),
    scale,
  };
}

/** The width that the bar leaves for the title beside the folded picture. */
export function titleRoom({ bar }: FoldMeasures, pictureWidth: number, gap: number): number {
  return Math.max(0, bar.region.width - (bar.leading?.width ?? pictureWidth) - gap);
}

/** A name that wraps, or is wider than its room in the bar, at its big size. */
export function isLongName({ name }: FoldMeasures, room: number, line: number): boolean {
  return name.height > 1.5 * line || name.width > room + 0.5;
}

/** The name shrinks about its top left corner until `width` of it stands in the middle of the bar's title. */
export function foldedName(m: FoldMeasures, scale: number, height: number, width: number): PieceDelta {
  const { title } = m.bar;
  return {
    dx: title.x + (title.width - width) / 2 - m.name.x,
    dy: barMiddle(m) - m.name.y - (scale * height) / 2,
    scale,
  };
}
