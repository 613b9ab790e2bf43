/*
 * Paints a light that runs round a card's border, out of SVG drawings laid over each other. What
 * doesn't depend on the card's size, such as the theme and the conic wedges, is worked out once at
 * load. Size, radius and strength go down to each drawing as props, while one shared clock sets
 * the rotation and opacity of the views around them, so a frame needs no new render.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Defs, G, LinearGradient, Mask, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { colors } from '../base/tokens';
import {
  BEAM_LAP_MS,
  type Blob,
  coverStops,
  EDGE_MASK_PX,
  filteredHex,
  filterMatrix,
  HIGHLIGHT,
  HUE_RANGE,
  hueAt,
  hueWeights,
  INNER_SHADOW,
  innerBlobs,
  isDarkSurface,
  MD_THEMES,
  ringBlobs,
} from './beam-palette';
import { conicWedges, insetShadowRamp, roundedRectPath, type Wedge, wedgePath } from './beam-shapes';
import { MovingPicture } from './moving-picture';

/** The card's outer box. */
type Box = { width: number; height: number; radius: number; borderWidth: number };

type Layer = Box & {
  /** Begins the names of its gradients, which a browser's page shares. */
  id: string;
  /**
   * Multiplies the opacity of the highlight, the colours and the shadow. The cover ignores it: it
   * must hide fully at any strength.
   */
  strength: number;
};

/**
 * Chosen once, at load, from the card's colour, and used by all the drawings below.
 */
const themeName = isDarkSurface(colors.card) ? 'dark' : 'light';
const theme = MD_THEMES[themeName];

/** Steps of opacity in a conic gradient. */
const FINENESS = 16;
const highlight = conicWedges(HIGHLIGHT[themeName], FINENESS);
const cover = conicWedges(coverStops(), FINENESS);

/**
 * From below: a turning highlight, of which the card's face leaves only the border; the colours in three tints;
 * a shadow; and a cover that turns with the highlight and hides all but the light. Frames only turn and fade
 * these drawings.
 */
export const BeamLayers = memo(function BeamLayers({
  clock,
  ...layer
}: Layer & { clock: SharedValue<number> }) {
  // Each drawing with gradients or a mask adds its own ending to `id`. The tints on either side
  // need the letters m and p, as their `hue` differs only in sign and would otherwise give the
  // same name twice.
  const { id, width, height, radius, borderWidth, strength } = layer;
  const spinning = { width, height, clock };
  return (
    <>
      <Spinning
        {...spinning}
        wedges={highlight}
        color={themeName === 'dark' ? '#FFFFFF' : '#000000'}
        opacity={theme.strokeOpacity * strength}
      />
      <View
        style={{
          position: 'absolute',
          inset: borderWidth,
          borderRadius: Math.max(0, radius - borderWidth),
          backgroundColor: colors.card,
        }}
      />
      {[-HUE_RANGE, 0, HUE_RANGE].map((hue, index) => (
        <HueLayer key={hue} index={index} clock={clock}>
          <BeamColours {...layer} id={`${id}h${hue < 0 ? 'm' : 'p'}${Math.abs(hue)}`} hue={hue} />
        </HueLayer>
      ))}
      <InsetShadow {...layer} id={`${id}s`} />
      <Spinning {...spinning} wedges={cover} color={colors.card} opacity={1} />
    </>
  );
});

/** Conic drawings are made at half their size. */
const CONIC_SCALE = 2;

type SpinningProps = {
  width: number;
  height: number;
  clock: SharedValue<number>;
  wedges: readonly Wedge[];
  color: string;
  opacity: number;
};

function Spinning({ width, height, clock, wedges, color, opacity }: SpinningProps) {
  // Half the diagonal, rounded up, with 2 to spare, so the turning square covers the corners at
  // every angle. A card of 300 by 400 has a diagonal of 500: `reach` is 252 and `r` 126, and the
  // drawing of 252 is scaled to 504.
  const reach = Math.ceil(Math.hypot(width, height) / 2) + 2;
  const r = reach / CONIC_SCALE;
  // The remainder keeps the angle below 360: after 1.25 laps it is 90 degrees. Highlight and cover
  // read the same clock, so they stay in step.
  const turned = useAnimatedStyle(() => ({
    transform: [{ rotate: `${((clock.value / BEAM_LAP_MS) % 1) * 360}deg` }, { scale: CONIC_SCALE }],
  }));
  return (
    <MovingPicture
      style={[
        {
          position: 'absolute',
          left: width / 2 - r,
          top: height / 2 - r,
          width: 2 * r,
          height: 2 * r,
          opacity,
        },
        turned,
      ]}
    >
      <Svg width={2 * r} height={2 * r}>
        {wedges.map(({ from, to, alpha }) => (
          <Path key={from} d={wedgePath(r, r, r, from, to)} fill={color} fillOpacity={alpha} />
        ))}
      </Svg>
    </MovingPicture>
  );
}

type HueLayerProps = { index: number; clock: SharedValue<number>; children: ReactNode };

/**
 * The colours themselves are never worked out anew: three fixed tints are blended by opacity.
 * `index` picks this layer's share from `hueWeights`, so the order of the tints in `BeamLayers`
 * must match the order of the weights.
 */
function HueLayer({ index, clock, children }: HueLayerProps) {
  const weighed = useAnimatedStyle(() => ({ opacity: hueWeights(hueAt(clock.value))[index] }));
  return <MovingPicture style={[StyleSheet.absoluteFill, weighed]}>{children}</MovingPicture>;
}

/** The glow inside the card's edge and the light on its border, in one tint. */
function BeamColours({ id, hue, width, height, radius, borderWidth, strength }: Layer & { hue: number }) {
  const tint = filterMatrix(hue, theme.brightness, theme.saturation);
  const glow = innerBlobs();
  const ring = ringBlobs();
  // A stroke lies half on either side of its path, so the path is moved in by half of it and the
  // outer edge meets the card's. With a border of 2 the stroke is 3 and the path lies at 1.5, so
  // the light reaches 1 over the face.
  const stroke = 1.5 * borderWidth;
  const border = roundedRectPath(
    stroke / 2,
    stroke / 2,
    width - stroke,
    height - stroke,
    Math.max(0, radius - stroke / 2),
  );
  // A circle of radius 1 round the origin is first stretched to `rx` and `ry`, then moved to the
  // blob's centre, which is given as a share of the card: an `x` of 0.25 on a width of 400 lies at
  // 100.
  const gradient = (blob: Blob, name: string) => (
    // Browsers know no elliptic gradient, but stretch a round one.
    <RadialGradient
      key={name}
      id={name}
      gradientUnits="userSpaceOnUse"
      cx={0}
      cy={0}
      r={1}
      gradientTransform={`translate(${blob.x * width} ${blob.y * height}) scale(${blob.rx} ${blob.ry})`}
    >
      <Stop offset={0} stopColor={filteredHex(blob.rgb, tint)} stopOpacity={blob.alpha} />
      <Stop offset={1} stopColor={filteredHex(blob.rgb, tint)} stopOpacity={0} />
    </RadialGradient>
  );
  // The first of a list lies on top.
  const names = (letter: string, blobs: readonly Blob[]) =>
    blobs.map((_, k) => `${id}${letter}${k}`).reverse();

  // The names used for filling must be built just as those in `Defs`, or a shape finds no
  // gradient. The mask holds for the glow alone; the ring is a thin line already.
  return (
    <Svg width={width} height={height}>
      <Defs>
        {glow.map((blob, k) => gradient(blob, `${id}i${k}`))}
        {ring.map((blob, k) => gradient(blob, `${id}r${k}`))}
      </Defs>
      <EdgeMask id={`${id}e`} width={width} height={height} />
      <G mask={`url(#${id}e)`} opacity={theme.innerOpacity * strength}>
        {names('i', glow).map((name) => (
          <Rect key={name} width={width} height={height} fill={`url(#${name})`} />
        ))}
      </G>
      <G opacity={theme.strokeOpacity * strength}>
        {names('r', ring).map((name) => (
          <Path key={name} d={border} fill="none" stroke={`url(#${name})`} strokeWidth={stroke} />
        ))}
      </G>
    </Svg>
  );
}

function InsetShadow({ id, width, height, radius, strength }: Layer) {
  const [red, green, blue, peak] = theme.innerShadow;
  // Ring `k` is a line of width 1 that covers the pixels from `k` to `k + 1`, counted from the
  // edge. Rings with no width or height left are dropped: on a side of 20 the last is 9, which
  // leaves 1.
  const rings = insetShadowRamp(INNER_SHADOW.blur, INNER_SHADOW.spread)
    .map((weight, k) => ({ weight, k }))
    .filter(({ k }) => Math.min(width, height) > 2 * k + 1);
  return (
    <View style={StyleSheet.absoluteFill}>
      <Svg width={width} height={height}>
        <EdgeMask id={id} width={width} height={height} />
        <G mask={`url(#${id})`} opacity={theme.innerOpacity * strength}>
          {rings.map(({ weight, k }) => (
            <Path
              key={k}
              d={roundedRectPath(
                k + 0.5,
                k + 0.5,
                width - 2 * k - 1,
                height - 2 * k - 1,
                Math.max(0, radius - k - 0.5),
              )}
              fill="none"
              stroke={`rgb(${red}, ${green}, ${blue})`}
              strokeOpacity={weight * peak}
            />
          ))}
        </G>
      </Svg>
    </View>
  );
}

/** Shows what lies near an edge, and nothing in the middle. */
function EdgeMask({ id, width, height }: { id: string; width: number; height: number }) {
  const shading = (name: string, end: { x2: number; y2: number }, length: number) => {
    // Where the shading ends, as a share of the side: an edge of 20 on a length of 200 gives 0.1,
    // so all between 0.1 and 0.9 is clear. On a short side it stops at 0.5, so the stops stay in
    // order.
    const share = Math.min(EDGE_MASK_PX, length / 2) / length;
    return (
      <LinearGradient id={name} gradientUnits="userSpaceOnUse" x1={0} y1={0} {...end}>
        <Stop offset={0} stopColor="#FFFFFF" stopOpacity={1} />
        <Stop offset={share} stopColor="#FFFFFF" stopOpacity={0} />
        <Stop offset={1 - share} stopColor="#FFFFFF" stopOpacity={0} />
        <Stop offset={1} stopColor="#FFFFFF" stopOpacity={1} />
      </LinearGradient>
    );
  };
  // In the mask, white shows as much as it is opaque. The two shadings lie over each other, so
  // being near one edge is enough, and in a corner they add up: two halves give 0.75.
  return (
    <Defs>
      {shading(`${id}v`, { x2: 0, y2: height }, height)}
      {shading(`${id}h`, { x2: width, y2: 0 }, width)}
      <Mask id={id} maskUnits="userSpaceOnUse" x={0} y={0} width={width} height={height}>
        <Rect width={width} height={height} fill={`url(#${id}h)`} />
        <Rect width={width} height={height} fill={`url(#${id}v)`} />
      </Mask>
    </Defs>
  );
}
