import { money, space, type } from '../base/tokens';

type Ramp = {
  label: number;
  labelGap: number;
  figure: number;
  chipGap: number;
  chipPadV: number;
  chipText: number;
};

/** The lines of a hero of fixed height, from its top edge. */
export type HeroBlock = ReturnType<typeof heroBlock>;

function heroBlock({ label, labelGap, figure, chipGap, chipPadV, chipText }: Ramp) {
  const chipHeight = 2 * chipPadV + chipText;
  const figureTop = label + labelGap;
  const chipTop = figureTop + figure + chipGap;
  return {
    height: chipTop + chipHeight,
    labelTop: 0,
    labelHeight: label,
    labelGap,
    figureTop,
    figureHeight: figure,
    chipGap,
    chipTop,
    chipHeight,
  };
}

/** Centres a block of that height in the space. */
export function heroTopOffset(available: number, height: number): number {
  return (available - height) / 2;
}

const TAB_HERO_RAMP: Ramp = {
  label: type.micro.lineHeight,
  labelGap: space[2],
  figure: money.title1.lineHeight,
  chipGap: space[3],
  chipPadV: space[2],
  chipText: type.caption.lineHeight,
};

/** The block at the head of every tab, so that the figures stand on one line from tab to tab. */
export const TAB_HERO = heroBlock(TAB_HERO_RAMP);
