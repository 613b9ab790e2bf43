/*
 * Holds the app's colours, gives them roles and does the arithmetic for mixing them. The helpers
 * read hex strings into triples of numbers, change those and write them back as strings. `blend`
 * works on the sRGB channels directly, while `blendRich` goes by linear light to OKLCH and back.
 * Unreadable colours don't throw: `parseHex` gives null, and the callers return a colour they were
 * given.
 */
import { clamp01 } from './clamp01';

/** The raw colours. Screens take theirs from `colors` in tokens.ts, where each has its role. */
export const palette = {
  canvas: '#F7F7F8',
  surface: '#FFFFFF',
  sunk: '#F1F1F3',
  ink: '#161718',
  inkMuted: '#52535B',
  inkFaint: '#6B6C74',
  saffron: '#F29F05',
  plum: '#4B2F6B',
  forest: '#1F4A3E',
  palm: '#2F6B55',
  espresso: '#111C2E',
  oat: '#EAE1CF',
  gold: '#C9A35A',
  pine: '#0E1B16',
  wine: '#5A2344',
  slate: '#2E3038',
  marigold: '#F29F05',
  positive: '#1E7A4C',
  negative: '#B23A26',
};

/** The colours by role, made from the palette. */
export function buildColors() {
  // The `undefined` in the type makes whoever looks up a tab deal with a name that has no entry.
  const band: Record<string, string | undefined> = {
    hovi: palette.pine,
    index: palette.pine,
    activity: palette.pine,
    friends: palette.pine,
    house: palette.pine,
    settings: palette.pine,
    talk: palette.pine,
  };
  return {
    bg: palette.canvas,
    card: palette.surface,
    sunk: palette.sunk,
    text: palette.ink,
    textMuted: palette.inkMuted,
    textFaint: palette.inkFaint,
    onInk: '#FFFFFF',
    onInkMuted: 'rgba(255, 255, 255, 0.7)',
    onNavy: '#FFFFFF',
    onNavyMuted: 'rgba(255, 255, 255, 0.7)',
    onAccent: palette.ink,
    hairline: alpha(palette.ink, 0.06),
    border: alpha(palette.ink, 0.1),
    borderStrong: alpha(palette.ink, 0.16),
    accent: palette.saffron,
    accentWash: '#FFEDD3',
    accentInk: '#784900',
    navy: palette.espresso,
    tripAccent: palette.palm,
    tripWash: '#E3ECE4',
    tripDeep: palette.forest,
    balanceHouse: palette.plum,
    balanceFriends: palette.saffron,
    onCardPositive: '#7FD9AE',
    onCardNegative: '#F7A393',
    selection: palette.ink,
    onSelection: '#FFFFFF',
    selectionWash: '#ECE4F3',
    /** By tab name; a tab without an entry falls back to `bg`. */
    sectionBand: band,
    positive: palette.positive,
    positiveWash: '#E8F5F0',
    negative: palette.negative,
    negativeWash: '#FBEDEB',
    scrim: alpha(palette.ink, 0.4),
    shadow: '#000000',
  };
}

/**
 * Used for sRGB channels from 0 to 255, for linear light, and for lightness, chroma and hue alike;
 * the type doesn't tell them apart.
 */
type Triple = [number, number, number];

/** The colour at an opacity. Anything but "#" and six digits comes back as it is. */
export function alpha(color: string, opacity: number): string {
  // `parseHex` would also take six digits without "#", so the sign is checked here first.
  const rgb = color.trim().startsWith('#') ? parseHex(color) : null;
  return rgb ? `rgba(${rgb.join(', ')}, ${opacity})` : color;
}

/** A straight mix in sRGB, t of the way from a to b. */
export function blend(a: string, b: string, t: number): string {
  const from = parseHex(a);
  const to = parseHex(b);
  if (!from || !to) return a;
  const part = clamp01(t);
  // Halfway from #F29F05 to white, red goes from 242 to 248.5 and is rounded to 249, so f9.
  return toHex(mapTriple(from, (channel, i) => channel + (to[i]! - channel) * part));
}

/** Below this chroma a colour reads as grey, and its hue is noise. */
const GREY_CHROMA = 0.03;

/** A mix that keeps its colour on the way: lightness, chroma and hue of OKLCH, the hue by the shorter way. */
export function blendRich(a: string, b: string, t: number): string {
  const from = parseHex(a);
  const to = parseHex(b);
  if (!from || !to) return a;
  const part = clamp01(t);
  // The ends skip the conversion, so they come back exactly as written, without rounding or a
  // change of case.
  if (part === 0) return a;
  if (part === 1) return b;

  const [lightA, chromaA, hueA] = toOklch(from);
  const [lightB, chromaB, hueB] = toOklch(to);
  // A grey borrows the other colour's hue. Orange mixed with white thus stays orange all the way
  // instead of drifting towards a chance hue. If both are grey, the hues swap, which hardly shows
  // at so little chroma.
  const startHue = chromaA < GREY_CHROMA ? hueB : hueA;
  const endHue = chromaB < GREY_CHROMA ? hueA : hueB;
  // Two hues can differ by almost 360 either way. From 350 to 20 the difference is -330, which
  // becomes 30, so halfway lies at 365. That needs no wrapping, as `fromOklch` only takes its sine
  // and cosine.
  let turn = endHue - startHue;
  if (turn > 180) turn -= 360;
  if (turn < -180) turn += 360;
  return toHex(
    fromOklch([
      lightA + (lightB - lightA) * part,
      chromaA + (chromaB - chromaA) * part,
      startHue + turn * part,
    ]),
  );
}

/**
 * Takes exactly six hex digits, with or without "#" and in either case. Short forms, eight digits
 * and colour names give null.
 */
function parseHex(color: string): Triple | null {
  const digits = /^#?([0-9a-f]{6})$/i.exec(color.trim())?.[1];
  if (!digits) return null;
  const value = Number.parseInt(digits, 16);
  // Two digits make one byte: F29F05 becomes 242, 159 and 5.
  return [value >> 16, (value >> 8) & 255, value & 255];
}

function toHex(rgb: Triple): string {
  // A mix made in OKLCH can fall outside what sRGB can show, so channels are cut to 0 to 255.
  // Without that, a negative or three-digit hex part would spoil the string.
  const whole = mapTriple(rgb, (channel) => Math.min(255, Math.max(0, Math.round(channel))));
  // The padding keeps two digits for small channels: 5 is written as 05.
  return `#${whole.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

/**
 * From sRGB through linear light and OKLab. Lightness runs from 0 to 1 and the hue is in degrees.
 */
function toOklch(rgb: Triple): Triple {
  const [r, g, b] = mapTriple(rgb, (channel) => toLinear(channel / 255));
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
  const greenRed = 1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s;
  const blueYellow = 0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s;
  // `atan2` gives -180 to 180; adding 360 and taking the remainder below turns -10 into 350.
  const hue = (Math.atan2(blueYellow, greenRed) * 180) / Math.PI;
  return [
    0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    Math.hypot(greenRed, blueYellow),
    (hue + 360) % 360,
  ];
}

/**
 * Undoes `toOklch` step by step, so the two sets of factors belong together and can't be changed
 * singly. The channels may lie below 0 or above 255; `toHex` cuts them.
 */
function fromOklch([light, chroma, hue]: Triple): Triple {
  const angle = (hue * Math.PI) / 180;
  const greenRed = chroma * Math.cos(angle);
  const blueYellow = chroma * Math.sin(angle);
  const l = (light + 0.3963377774 * greenRed + 0.2158037573 * blueYellow) ** 3;
  const m = (light - 0.1055613458 * greenRed - 0.0638541728 * blueYellow) ** 3;
  const s = (light - 0.0894841775 * greenRed - 1.291485548 * blueYellow) ** 3;
  const linear: Triple = [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ];
  return mapTriple(linear, (channel) => fromLinear(channel) * 255);
}

/**
 * The sRGB curve for a channel from 0 to 1: a straight piece near black, a power above it.
 */
function toLinear(channel: number): number {
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

function fromLinear(channel: number): number {
  // Negative channels take the straight piece, so they never reach the fractional power, which
  // would give NaN.
  return channel <= 0.0031308 ? 12.92 * channel : 1.055 * channel ** (1 / 2.4) - 0.055;
}

/**
 * Written out because `map` on a tuple gives a plain `number[]`, which is no longer a `Triple` to
 * the type checker.
 */
function mapTriple(triple: Triple, change: (value: number, index: number) => number): Triple {
  return [change(triple[0], 0), change(triple[1], 1), change(triple[2], 2)];
}
