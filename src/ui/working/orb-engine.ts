// The orb is a sphere of dots whose slices twist like the layers of a puzzle cube. All of it can run on the UI
// thread; there a function holds only those that stand above it.

export type OrbTuning = {
  /** Steps from pole to pole. */
  latRings: number;
  /** Dots of a ring at the equator. */
  lonDensity: number;
  /** Twists until the sphere is mixed. */
  moveCount: number;
  /** A dot's radius at the back, what it gains at the front, and in the slice that twists. */
  rBase: number;
  rDepth: number;
  rActive: number;
  rMin: number;
  /** How dots grow with the orb. */
  rsPow: number;
  /** Whiteness at the back, and what a dot loses of it at the front. */
  inkFar: number;
  inkSpan: number;
  /** Units of orb time in a second. */
  speed: number;
};

const BASE = {
  latRings: 15,
  lonDensity: 40,
  moveCount: 14,
  rBase: 0.6,
  rDepth: 1.7,
  rActive: 0.3,
  rMin: 0.3,
  rsPow: 0.6,
  inkFar: 0.62,
  inkSpan: 0.54,
};

const STANDARD = { speed: 1.82, count: 0.35, size: 1.05 };
const PRESETS: Record<number, typeof STANDARD | undefined> = {
  64: STANDARD,
  20: { speed: 1.95, count: 0.088, size: 1.9 },
};

/** Small orbs have fewer and larger dots. */
export function rubikTuning(size: number): OrbTuning {
  const preset = PRESETS[size] ?? STANDARD;
  const density = Math.sqrt(preset.count);
  return {
    ...BASE,
    latRings: Math.max(2, Math.round(BASE.latRings * density)),
    lonDensity: Math.max(2, Math.round(BASE.lonDensity * density)),
    rBase: BASE.rBase * preset.size,
    rDepth: BASE.rDepth * preset.size,
    rActive: BASE.rActive * preset.size,
    speed: preset.speed,
  };
}

/** The dots on the unit sphere, ring by ring from the bottom: x, y and z of each. */
export function latticePoints(latRings: number, lonDensity: number): number[] {
  const points: number[] = [];
  for (let ring = 0; ring <= latRings; ring++) {
    const latitude = (ring / latRings - 0.5) * Math.PI;
    const width = Math.cos(latitude);
    const dots = Math.max(1, Math.round(Math.abs(width) * lonDensity));
    for (let dot = 0; dot < dots; dot++) {
      const longitude = (dot / dots) * 2 * Math.PI;
      points.push(width * Math.cos(longitude), Math.sin(latitude), width * Math.sin(longitude));
    }
  }
  return points;
}

/** A number in [0, 1) that looks random and is always the same. */
function hashD(a: number, b: number): number {
  'worklet';
  const value = Math.sin(12.9898 * a + 78.233 * b) * 43758.5453;
  return value - Math.floor(value);
}

/** The twists, four numbers each: axis (0 x, 1 y, 2 z), where the slice starts and ends, and the angle. */
export function rubikMoves(count: number): number[] {
  const moves: number[] = [];
  for (let i = 0; i < count; i++) {
    const start = -1 + 0.5 * Math.min(3, Math.floor(4 * hashD(i, 5.9)));
    const turn = hashD(i, 7.7) < 0.5 ? Math.PI / 2 : -Math.PI / 2;
    moves.push(Math.min(2, Math.floor(3 * hashD(i, 2.3))), start, start + 0.5, turn);
  }
  return moves;
}

// Where a frame's state holds what; from AMOUNTS on, how far each twist has turned.
const SIN_YAW = 0;
const COS_YAW = 1;
const SIN_TILT = 2;
const COS_TILT = 3;
/** The twist under way, or -1. */
const ACTIVE = 4;
const AMOUNTS = 5;

const SLOT = 0.42;
const REST = 1.2;

/** What all dots share at a moment of orb time: the twists run, are undone the last one first, and rest. */
export function rubikFrameState(time: number, count: number): number[] {
  'worklet';
  const yaw = 0.55 * time;
  const tilt = 0.35 + 0.1 * Math.sin(0.9 * time);
  const state = [Math.sin(yaw), Math.cos(yaw), Math.sin(tilt), Math.cos(tilt), -1];
  for (let i = 0; i < count; i++) state.push(0);

  const work = 2 * count * SLOT;
  const cycle = work + REST;
  const now = ((time % cycle) + cycle) % cycle;
  if (now >= work) return state;

  const slot = Math.floor(now / SLOT);
  // A twist is over before its slot is, and slows down towards its end.
  const left = 1 - Math.min(1, (now - slot * SLOT) / SLOT / 0.7);
  const eased = 1 - left * left * left;
  const mixing = slot < count;
  const active = mixing ? slot : 2 * count - 1 - slot;
  for (let i = 0; i < active; i++) state[AMOUNTS + i] = 1;
  state[AMOUNTS + active] = mixing ? eased : 1 - eased;
  state[ACTIVE] = active;
  return state;
}

/** A dot as drawn: `z` from -1 at the back to 1 at the front, `white` from 0 for ink. */
export type OrbDot = { x: number; y: number; z: number; r: number; white: number };

/** Places one point of the lattice in a square of `size`. */
export function rubikDot(
  px: number,
  py: number,
  pz: number,
  moves: readonly number[],
  state: readonly number[],
  size: number,
  tuning: OrbTuning,
): OrbDot {
  'worklet';
  let x = px;
  let y = py;
  let z = pz;
  let twisting = false;
  for (let i = 0; i * 4 < moves.length; i++) {
    const amount = state[AMOUNTS + i]!;
    if (amount <= 0) continue;
    const axis = moves[i * 4]!;
    const along = axis === 0 ? x : axis === 1 ? y : z;
    if (along < moves[i * 4 + 1]! || along >= moves[i * 4 + 2]!) continue;
    if (i === state[ACTIVE]) twisting = true;
    const angle = moves[i * 4 + 3]! * amount;
    const sin = Math.sin(angle);
    const cos = Math.cos(angle);
    if (axis === 0) [y, z] = [y * cos - z * sin, y * sin + z * cos];
    else if (axis === 1) [x, z] = [x * cos + z * sin, z * cos - x * sin];
    else [x, y] = [x * cos - y * sin, x * sin + y * cos];
  }

  const viewX = x * state[COS_YAW]! + z * state[SIN_YAW]!;
  const turnedZ = z * state[COS_YAW]! - x * state[SIN_YAW]!;
  const viewY = y * state[COS_TILT]! - turnedZ * state[SIN_TILT]!;
  const viewZ = y * state[SIN_TILT]! + turnedZ * state[COS_TILT]!;

  const half = size / 2;
  const reach = 0.82 * half;
  const depth = (viewZ + 1) / 2;
  const radius = tuning.rBase + tuning.rDepth * depth + (twisting ? tuning.rActive : 0);
  return {
    x: half + viewX * reach,
    y: half - viewY * reach,
    z: viewZ,
    r: Math.max(tuning.rMin, radius * (size / 300) ** tuning.rsPow),
    white: tuning.inkFar - tuning.inkSpan * depth - (twisting ? 0.14 : 0),
  };
}

/** The largest radius that a dot can have. */
export function rubikMaxRadius(size: number, tuning: OrbTuning): number {
  'worklet';
  return (tuning.rBase + tuning.rDepth + tuning.rActive) * (size / 300) ** tuning.rsPow;
}

/** Every dot at a moment of orb time, from the back to the front. */
export function rubikFrame(size: number, time: number): OrbDot[] {
  const tuning = rubikTuning(size);
  const moves = rubikMoves(tuning.moveCount);
  const state = rubikFrameState(time, tuning.moveCount);
  const points = latticePoints(tuning.latRings, tuning.lonDensity);
  const dots: OrbDot[] = [];
  for (let i = 0; i < points.length; i += 3) {
    dots.push(rubikDot(points[i]!, points[i + 1]!, points[i + 2]!, moves, state, size, tuning));
  }
  return dots.sort((a, b) => a.z - b.z);
}
