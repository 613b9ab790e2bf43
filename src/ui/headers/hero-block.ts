import { money, space, type } from '../base/tokens';

const LABEL = type.micro.lineHeight;
const FIGURE = money.title1.lineHeight;
const CHIP = 2 * space[2] + type.caption.lineHeight;
const FIGURE_TOP = LABEL + space[2];
const CHIP_TOP = FIGURE_TOP + FIGURE + space[3];

/** The block at the head of every tab, so that the figures stand on one line from tab to tab. */
export const TAB_HERO = {
  height: CHIP_TOP + CHIP,
  labelTop: 0,
  labelHeight: LABEL,
  labelGap: space[2],
  figureTop: FIGURE_TOP,
  figureHeight: FIGURE,
  chipGap: space[3],
  chipTop: CHIP_TOP,
  chipHeight: CHIP,
};

/** The lines of a hero of fixed height, from its top edge. */
export type HeroBlock = typeof TAB_HERO;

/** Centres a block of that height in the space. */
export function heroTopOffset(available: number, height: number): number {
  return (available - height) / 2;
}
