/*
 * Paints the page's colour over the edges of a map, solid at the very edge and clear further in.
 * The stop functions turn a curve into a list of offsets and opacities, Fade turns such a list
 * into a gradient, and MapFades fills one rectangle per edge with it. Many stops are needed
 * because a gradient runs straight between two of them.
 */
import { useId } from 'react';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

const TOP_HEIGHT = 96;
const TOP_STOPS = 24;
const SIDE_STOPS = 28;

type FadeStop = { offset: number; opacity: number };

const rounded = (value: number, digits: number) => Number(value.toFixed(digits));

/** Thins out quickly at first and slowly at last, with no line to be seen where it ends. */
export const topFadeStops = (count = TOP_STOPS): FadeStop[] =>
  stops(count, (index) => (1 - index / count) ** 3);

/**
 * Divides by count - 1, so count must be at least 2. The last computed stop is thus already clear:
 * with 28 stops, number 27 sits at 27/28 = 0.96429 with opacity 0.
 */
export const sideFadeStops = (count = SIDE_STOPS): FadeStop[] =>
  stops(count, (index) => (1 - index / (count - 1)) ** 2);

/**
 * A width of 400 gives 136; from about 441 on the cap of 150 holds.
 */
const sideFadeWidth = (width: number) => Math.min(150, 0.34 * width);

function stops(count: number, opacityAt: (index: number) => number): FadeStop[] {
  const fading = Array.from({ length: count }, (_, index) => ({
    offset: rounded(index / count, 5),
    opacity: rounded(opacityAt(index), 3),
  }));
  // The computed offsets stay below 1, so this closing stop repeats none of them and the list has
  // count + 1 entries.
  return [...fading, { offset: 1, opacity: 0 }];
}

type MapFadesProps = { width: number; height: number; colour: string; sides?: boolean };

/** Lets a map run out into the page at its top and sides. */
export function MapFades({ width, height, colour, sides = true }: MapFadesProps) {
  // A browser shares the ids of gradients among all drawings of its page.
  const id = useId().replace(/\W/g, '');
  const side = sideFadeWidth(width);
  return (
    <Svg width={width} height={height} style={{ position: 'absolute', top: 0, left: 0 }}>
      <Defs>
        <Fade id={`${id}top`} y2={1} stops={topFadeStops()} colour={colour} />
        {sides && <Fade id={`${id}left`} x2={1} stops={sideFadeStops()} colour={colour} />}
        {sides && <Fade id={`${id}right`} x1={1} stops={sideFadeStops()} colour={colour} />}
      </Defs>
      <Rect width={width} height={TOP_HEIGHT} fill={`url(#${id}top)`} />
      {sides && <Rect width={side} height={height} fill={`url(#${id}left)`} />}
      {sides && <Rect x={width - side} width={side} height={height} fill={`url(#${id}right)`} />}
    </Svg>
  );
}

type FadeProps = { id: string; x1?: number; x2?: number; y2?: number; stops: FadeStop[]; colour: string };

/**
 * Coordinates are fractions of the rectangle that is filled. The first stop, the solid one, lies
 * at x1: the left fade runs from 0 to 1, the right one from 1 to 0, and the top one downwards
 * through y2.
 */
function Fade({ id, x1 = 0, x2 = 0, y2 = 0, stops, colour }: FadeProps) {
  return (
    <LinearGradient id={id} x1={x1} y1={0} x2={x2} y2={y2}>
      {stops.map(({ offset, opacity }) => (
        <Stop key={offset} offset={offset} stopColor={colour} stopOpacity={opacity} />
      ))}
    </LinearGradient>
  );
}
