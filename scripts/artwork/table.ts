// Dinner seen from above: dishes in the middle, people's hands from the sides.
import {
  around,
  at,
  blob,
  blur,
  createRandom,
  grain,
  linear,
  type Picture,
  type Random,
  radial,
  shadow,
  times,
} from './kit';

/**
 * Ids are looked up by name from the drawing functions. A ware needs two gradients, its own and
 * one ending in Well: the plate darkens towards its edge and the well lightens, which makes it
 * look hollow. The wood noise varies fast across and slowly downwards, so it forms long upright
 * streaks; its alpha is 2.6 times red minus 1.05, so noise below about 0.4 vanishes and 0.5 gives
 * 0.25. The rough filter shifts edges by at most 6 either way, half its scale.
 */
const DEFS = `
  ${shadow('low', 5, 9, 7, 0.45)}
  ${shadow('high', 16, 30, 20, 0.5)}
  ${shadow('tiny', 1.5, 2.5, 1.6, 0.4)}
  ${blur('soft', 3)}
  ${blur('wide', 60)}
  ${radial('cream', [
    [0, '#fffaf0'],
    [0.7, '#efe5d2'],
    [1, '#cdbfa5'],
  ])}
  ${radial('creamWell', [
    [0, '#d9ccb4'],
    [0.5, '#efe6d4'],
    [1, '#fbf5e8'],
  ])}
  ${radial('slate', [
    [0, '#4b5a60'],
    [0.7, '#2c393f'],
    [1, '#1a2429'],
  ])}
  ${radial('slateWell', [
    [0, '#141c20'],
    [0.6, '#27343a'],
    [1, '#3a4a51'],
  ])}
  ${radial('sage', [
    [0, '#b9cbb5'],
    [0.7, '#86a085'],
    [1, '#5c765f'],
  ])}
  ${radial('sageWell', [
    [0, '#5d7660'],
    [0.6, '#87a287'],
    [1, '#a9bea6'],
  ])}
  ${radial('clay', [
    [0, '#d98e63'],
    [0.7, '#b3623a'],
    [1, '#7f3f22'],
  ])}
  ${radial('clayWell', [
    [0, '#6f3319'],
    [0.6, '#9c5230'],
    [1, '#c87a50'],
  ])}
  ${radial('curry', [
    [0, '#f4a93a'],
    [0.6, '#d9791c'],
    [1, '#9c470d'],
  ])}
  ${radial('dal', [
    [0, '#f6cf62'],
    [0.6, '#e0a52f'],
    [1, '#a97414'],
  ])}
  ${radial('dough', [
    [0, '#fffaf0'],
    [0.55, '#f3e3c6'],
    [1, '#cfae7c'],
  ])}
  ${radial('bread', [
    [0, '#f6dcae'],
    [0.65, '#e2b877'],
    [1, '#b98445'],
  ])}
  ${radial('tomato', [
    [0, '#ff8a5c'],
    [0.6, '#dc3f22'],
    [1, '#8f1d10'],
  ])}
  ${radial('chilli', [
    [0, '#f2563a'],
    [1, '#a61c12'],
  ])}
  ${radial('drink', [
    [0, '#f7c66b', 0.95],
    [0.7, '#d9822b', 0.95],
    [1, '#8b4513', 0.95],
  ])}
  ${radial('water', [
    [0, '#dfeeee', 0.55],
    [0.7, '#9fbdbd', 0.35],
    [1, '#6a8a8a', 0.5],
  ])}
  ${linear(
    'wood',
    [
      [0, '#7a4a29'],
      [0.5, '#8c5933'],
      [1, '#6b3f22'],
    ],
    'x1="0" y1="0" x2="1" y2="1"',
  )}
  <filter id="woodGrain" x="0" y="0" width="100%" height="100%">
    <feTurbulence type="fractalNoise" baseFrequency="0.09 0.0016" numOctaves="5" seed="11"/>
    <feColorMatrix values="0 0 0 0 0.16  0 0 0 0 0.07  0 0 0 0 0.02  2.6 0 0 0 -1.05"/></filter>
  <filter id="rough" x="-10%" y="-10%" width="120%" height="120%">
    <feTurbulence type="fractalNoise" baseFrequency="0.035" numOctaves="3" seed="3" result="noise"/>
    <feDisplacementMap in="SourceGraphic" in2="noise" scale="12"/></filter>`;

/** Planks that run from top to bottom. */
function wood(width: number, height: number): string {
  const plank = 190;
  // Separate from the generator of the dishes, so the planks stay the same whatever is on the
  // table.
  const random = createRandom(5);
  // A width of 1080 needs six planks of 190; the last runs past the frame and is cut off. The
  // rectangle with the grain filter only lends its area, as the filter makes its own pixels and
  // ignores the fill. Each seam is a dark line centred on the joint with a thin light edge to its
  // right.
  return `<rect width="${width}" height="${height}" fill="url(#wood)"/>
    ${times(Math.ceil(width / plank), (index) => {
      const tint = random.pick(['#000000', '#ffcf9a', '#2a1206', '#ffffff']);
      return `<rect x="${index * plank}" width="${plank}" height="${height}" fill="${tint}" opacity="${random.between(0.03, 0.1)}"/>`;
    })}
    <rect width="${width}" height="${height}" filter="url(#woodGrain)" opacity="0.75"/>
    ${times(
      Math.ceil(width / plank),
      (index) => `<rect x="${index * plank - 1.5}" width="3" height="${height}" fill="#1d0d04" opacity="0.6"/>
      <rect x="${index * plank + 2}" width="1.5" height="${height}" fill="#e0a873" opacity="0.25"/>`,
    )}`;
}

/**
 * Used directly as a gradient id and again with Well added, so a new ware needs both gradients in
 * DEFS.
 */
type Ware = 'cream' | 'slate' | 'sage' | 'clay';

/**
 * The food is a finished drawing centred on 0,0 and nothing clips it to the well, so callers pick
 * a radius that fits: a dish of 158 with a well of 0.78 leaves 123, and its curry is drawn at 122.
 * The glint comes last, to lie over the food, and covers nearly the same angles as the one on a
 * glass.
 */
const dish = (radius: number, ware: Ware, food: string, well = 0.8) => `
  <circle r="${radius}" fill="url(#${ware})" filter="url(#low)"/>
  <circle r="${radius * 0.975}" fill="none" stroke="#ffffff" stroke-opacity="0.35" stroke-width="${radius * 0.02}"/>
  <circle r="${radius * well}" fill="url(#${ware}Well)"/>
  ${food}
  <path d="M${around(200, radius * 0.9).join(' ')}A${radius * 0.9} ${radius * 0.9} 0 0 1 ${around(262, radius * 0.9).join(' ')}"
    fill="none" stroke="#ffffff" stroke-opacity="0.55" stroke-width="${radius * 0.035}" stroke-linecap="round" filter="url(#soft)"/>`;

function leaf(size: number, color: string): string {
  // The base sits at the origin and the tip at size on the x axis, so turning a leaf swings it
  // around its base. That is how a herb fans out three of them.
  return `<path d="M0 0C${size * 0.5} ${-size * 0.45} ${size * 0.9} ${-size * 0.3} ${size} 0C${size * 0.9} ${size * 0.3} ${size * 0.5} ${size * 0.45} 0 0Z" fill="${color}"/>
    <path d="M0 0L${size * 0.85} 0" stroke="#e9f5c8" stroke-opacity="0.45" stroke-width="${size * 0.04}"/>`;
}

/** Coriander: three small leaves on a stalk. */
const herb = (random: Random, size: number) => {
  // Picked once, so that the three leaves and the stalk match.
  const color = random.pick(['#4f8a2c', '#67a238', '#3c7222']);
  return `<g filter="url(#tiny)">${[-50, 0, 50].map((turn) => at(0, 0, leaf(size, color), turn)).join('')}
    <path d="M0 0Q${-size * 0.5} ${size * 0.2} ${-size * 0.9} 0" fill="none" stroke="${color}" stroke-width="${size * 0.1}"/></g>`;
};

const scatter = (random: Random, count: number, radius: number, draw: (index: number) => string) =>
  times(count, (index) => {
    // The square root spreads things evenly over the disc. A plain random share of the radius
    // would put half of them in the inner half, which is only a quarter of the area, and they
    // would pile up in the middle.
    const [x, y] = around(random.between(0, 360), radius * Math.sqrt(random.between(0, 1)));
    // The draw callback runs between the picks for place and turn, and callers usually take from
    // the same generator inside it, so one more pick there changes the places of everything that
    // follows.
    return at(x, y, draw(index), random.between(0, 360));
  });

/**
 * Grains are centred on their origin, so they turn about their middle. With a radius of 110 their
 * centres stay within 99 and their tips within about 106, roughly where the paler bed beneath them
 * ends.
 */
const rice = (random: Random, radius: number) => `
  <path d="${blob(random, radius * 0.97, 0.03)}" fill="#e6dcc6"/>
  ${scatter(random, 620, radius * 0.9, () => {
    const color = random.pick(['#ffffff', '#fdf8ec', '#f4ead4', '#e5d6b8']);
    return `<rect x="-7" y="-2.4" width="14" height="4.8" rx="2.4" fill="${color}" stroke="#b7a37c" stroke-opacity="0.35" stroke-width="0.8"/>`;
  })}
  ${scatter(random, 5, radius * 0.5, () => herb(random, 17))}`;

/**
 * The sauce names its gradient and also chooses the colours of the lumps. Only the sauce disc gets
 * the rough edge; lumps, cream, oil and herbs are laid on top in that order. Lumps measure 17 to
 * 30 whatever the radius, so they look larger in a small bowl.
 */
const curry = (random: Random, radius: number, sauce: 'curry' | 'dal') => `
  <g filter="url(#rough)"><circle r="${radius * 0.96}" fill="url(#${sauce})"/></g>
  ${scatter(random, 15, radius * 0.74, () => {
    const size = random.between(17, 30);
    const color =
      sauce === 'curry'
        ? random.pick(['#e9a24c', '#c96a22', '#f0b869'])
        : random.pick(['#f4d885', '#c98f26']);
    return `<path d="${blob(random, size, 0.2, 7)}" fill="${color}" filter="url(#tiny)"/>
      <path d="${blob(random, size * 0.5, 0.2, 7)}" fill="#fff2cf" opacity="0.3" transform="translate(-4 -5)"/>`;
  })}
  <path d="M${-radius * 0.6} ${radius * 0.1}C${-radius * 0.3} ${-radius * 0.55} ${radius * 0.4} ${-radius * 0.5} ${radius * 0.5} 0C${radius * 0.55} ${radius * 0.45} ${-radius * 0.05} ${radius * 0.5} ${-radius * 0.1} ${radius * 0.1}"
    fill="none" stroke="#fff6e4" stroke-opacity="0.85" stroke-width="7" stroke-linecap="round" filter="url(#soft)"/>
  ${scatter(random, 26, radius * 0.82, () => `<circle r="${random.between(1.5, 4.5)}" fill="#ffdf9b" opacity="0.75"/>`)}
  ${scatter(random, 8, radius * 0.6, () => herb(random, 19))}`;

function dumpling(radius: number): string {
  // Fourteen pleats at 25.7 degrees make 359.8, a full turn. Each curve bends through a point
  // about one pleat further on, which twists the folds around the knot in the middle.
  return `<circle r="${radius}" fill="url(#dough)" filter="url(#tiny)"/>
    ${times(14, (index) => {
      const [x, y] = around(index * 25.7, radius * 0.88);
      const [bendX, bendY] = around(index * 25.7 + 26, radius * 0.5);
      return `<path d="M${x} ${y}Q${bendX} ${bendY} 0 0" fill="none" stroke="#a97f45" stroke-opacity="0.55" stroke-width="${radius * 0.05}"/>`;
    })}
    <circle r="${radius * 0.17}" fill="#d9b982"/><circle r="${radius * 0.08}" cx="${-radius * 0.04}" cy="${-radius * 0.05}" fill="#fff6e0"/>`;
}

/**
 * Nine dumplings at 40 degrees just clear each other: with a radius of 166 their centres are 77
 * apart and each is 75 wide. A tenth at this size would overlap. The ring leaves the centre free
 * for the sauce bowl, whose outer radius is 0.33 of the whole.
 */
const dumplings = (random: Random, radius: number) => `
  ${times(9, (index) => {
    const [x, y] = around(index * 40 + 8, radius * 0.68);
    return at(x, y, dumpling(radius * 0.225), random.between(0, 90));
  })}
  <g><circle r="${radius * 0.33}" fill="url(#slate)" filter="url(#tiny)"/><circle r="${radius * 0.26}" fill="url(#chilli)"/>
  ${scatter(random, 30, radius * 0.22, () => `<ellipse rx="3" ry="1.8" fill="${random.pick(['#ffd27a', '#ffe9b8', '#7a0f08'])}"/>`)}</g>
  ${scatter(random, 3, radius * 0.25, () => herb(random, 11))}`;

/**
 * A leaf starts at its scattered spot and reaches 34 to 62 further, so some hang over the edge of
 * the well. Slices and tomatoes come afterwards and stay on top. In a slice, the six seeds are
 * each turned by the angle at which they are placed.
 */
const salad = (random: Random, radius: number) => `
  ${scatter(random, 130, radius * 0.86, () => {
    const color = random.pick(['#3f7a2a', '#5c9b38', '#7db84e', '#2f6122', '#9acb62']);
    return `<g filter="url(#tiny)">${leaf(random.between(34, 62), color)}</g>`;
  })}
  ${scatter(
    random,
    9,
    radius * 0.68,
    () => `<g filter="url(#tiny)"><circle r="19" fill="#d9ecb4"/><circle r="19" fill="none" stroke="#3d7a2c" stroke-width="3.5"/>
    ${times(6, (seed) => at(...around(seed * 60, 9), '<ellipse rx="3.4" ry="1.5" fill="#f7fbe6"/>', seed * 60))}</g>`,
  )}
  ${scatter(random, 10, radius * 0.72, () => '<circle r="14" fill="url(#tomato)" filter="url(#tiny)"/><ellipse cx="-4" cy="-5" rx="4" ry="2.4" fill="#fff" opacity="0.6"/>')}`;

const bread = (random: Random, radius: number) =>
  times(3, (index) => {
    // Each round is a little smaller than the one below it, 0.86, 0.82 and 0.78 of the radius, and
    // is shifted sideways, so the edges of the lower ones still show.
    const size = radius * (0.86 - index * 0.04);
    return at(
      (index - 1) * 9,
      (1 - index) * 8,
      `<path d="${blob(random, size, 0.05)}" fill="url(#bread)" filter="url(#tiny)"/>
      ${scatter(random, 26, size * 0.8, () => `<path d="${blob(random, random.between(4, 13), 0.3, 7)}" fill="#7c4316" opacity="${random.between(0.2, 0.65)}"/>`)}`,
      random.between(0, 360),
    );
  });

/**
 * Every strand is drawn twice, a dark line of 8.5 under a coloured one of 6, leaving an edge of
 * 1.25 on both sides. The pair has to stay together: with all dark lines first, crossing strands
 * would melt into one another. The brown disc fills the gaps.
 */
const noodles = (random: Random, radius: number) => `
  <circle r="${radius * 0.94}" fill="#a5641c"/>
  ${times(150, () => {
    const turn = random.between(0, 360);
    const size = radius * random.between(0.25, 0.86);
    const [x, y] = around(turn, size);
    const [endX, endY] = around(turn + random.between(50, 130), size * random.between(0.7, 1));
    const bend = around(turn + 45, size * random.between(0.9, 1.3));
    const color = random.pick(['#f3c76f', '#e6ad4b', '#f8d98f', '#cf8f33']);
    return `<path d="M${x} ${y}Q${bend[0] * 0.92} ${bend[1] * 0.92} ${endX} ${endY}" fill="none" stroke="#6d3d0c" stroke-opacity="0.4" stroke-width="8.5" stroke-linecap="round"/>
      <path d="M${x} ${y}Q${bend[0] * 0.92} ${bend[1] * 0.92} ${endX} ${endY}" fill="none" stroke="${color}" stroke-width="6" stroke-linecap="round"/>`;
  })}
  ${scatter(random, 14, radius * 0.7, () => `<rect x="-15" y="-4" width="30" height="8" rx="3" fill="${random.pick(['#e8702a', '#c9402a', '#6ba23a'])}" filter="url(#tiny)"/>`)}
  ${scatter(random, 9, radius * 0.65, () => herb(random, 17))}`;

/**
 * Takes no generator, so the bowl looks the same each time. A wedge spans about 39 of its 45
 * degrees, and the pale disc behind shows through as the walls between the segments.
 */
const limes = (radius: number) =>
  times(4, (index) =>
    at(
      ...around(index * 90 + 20, radius * 0.42),
      `<g filter="url(#tiny)"><circle r="${radius * 0.32}" fill="#5d9a2c"/><circle r="${radius * 0.28}" fill="#f0f6cf"/>
      ${times(8, (part) => `<path transform="rotate(${part * 45})" d="M0 ${-radius * 0.03}L${radius * 0.085} ${-radius * 0.24}A${radius * 0.25} ${radius * 0.25} 0 0 0 ${-radius * 0.085} ${-radius * 0.24}Z" fill="#b4d55a"/>`)}</g>`,
    ),
  );

/**
 * Casts the high shadow, as the hands do, because a glass stands taller than a plate. The second
 * argument is the gradient id and also decides on ice, which water goes without. Ice cubes are
 * centred on their own origin, so they tilt in place.
 */
const glass = (radius: number, drink: 'drink' | 'water') => `
  <circle r="${radius}" fill="#ffffff" fill-opacity="0.16" filter="url(#high)"/>
  <circle r="${radius * 0.86}" fill="url(#${drink})"/>
  ${
    drink === 'drink'
      ? `<g opacity="0.75">${at(-radius * 0.2, radius * 0.12, `<rect x="${-radius * 0.3}" y="${-radius * 0.3}" width="${radius * 0.6}" height="${radius * 0.6}" rx="6" fill="#fff3d6" opacity="0.55"/>`, 24)}
    ${at(radius * 0.3, -radius * 0.22, `<rect x="${-radius * 0.24}" y="${-radius * 0.24}" width="${radius * 0.48}" height="${radius * 0.48}" rx="6" fill="#fff3d6" opacity="0.5"/>`, -14)}</g>`
      : ''
  }
  <circle r="${radius * 0.95}" fill="none" stroke="#ffffff" stroke-opacity="0.75" stroke-width="${radius * 0.06}"/>
  <path d="M${around(195, radius * 0.72).join(' ')}A${radius * 0.72} ${radius * 0.72} 0 0 1 ${around(265, radius * 0.72).join(' ')}" fill="none" stroke="#fff" stroke-opacity="0.85" stroke-width="${radius * 0.09}" stroke-linecap="round"/>`;

/**
 * Sizes are fixed, so callers shrink it through the scale argument of at, which means passing a
 * turn of 0 first. The wide glow is painted first and the flame last.
 */
const candle = () => `
  <circle r="150" fill="#ffbe55" opacity="0.35" filter="url(#wide)"/>
  <circle r="34" fill="url(#clay)" filter="url(#low)"/><circle r="27" fill="#fff0cc"/>
  <circle r="12" fill="#ffd268" filter="url(#soft)"/><ellipse rx="5" ry="8" fill="#fffdf0"/>`;

const napkin = (color: string) => `
  <g filter="url(#tiny)"><path d="M-80 -105Q0 -112 82 -104Q88 0 80 106Q0 112 -82 104Q-88 0 -80 -105Z" fill="${color}"/>
  <path d="M-26 -107Q-20 0 -28 108M26 -108Q34 0 27 108" stroke="#000" stroke-opacity="0.14" stroke-width="4" fill="none"/></g>`;

/**
 * Shade is the darker tone that outlines the skin; the cuff is drawn over the end of the sleeve.
 */
type Arm = { skin: string; shade: string; sleeve: string; cuff: string };
/**
 * Decides what is held as well as how fingers and thumb lie, so a new grip needs an entry in held
 * and a look at both finger choices.
 */
type Grip = 'chopsticks' | 'spoon' | 'open';

/** A hand that reaches upwards, with the arm below it. */
function hand({ skin, shade, sleeve, cuff }: Arm, grip: Grip): string {
  // The shade line is 3 wider than the skin over it, which leaves an outline of 1.5 on each side.
  // The short pale stroke at the end is the nail. Round tips come from the line caps set on the
  // surrounding group.
  const finger = (x: number, y: number, endX: number, endY: number, width: number) => `
    <path d="M${x} ${y}L${endX} ${endY}" stroke="${shade}" stroke-width="${width + 3}"/>
    <path d="M${x} ${y}L${endX} ${endY}" stroke="${skin}" stroke-width="${width}"/>
    <path d="M${endX - 2} ${endY - 3}L${endX - 1} ${endY + 3}" stroke="#fff1e4" stroke-opacity="0.5" stroke-width="${width * 0.42}"/>`;
  // An open hand spreads long fingers outwards; the other grips use shorter ones, close together,
  // that seem to close around the handle.
  const fingers =
    grip === 'open'
      ? finger(-27, -22, -46, -92, 20) +
        finger(-9, -30, -15, -116, 21) +
        finger(10, -30, 17, -114, 21) +
        finger(27, -20, 44, -86, 18)
      : finger(27, -12, 26, -48, 20) +
        finger(12, -20, 13, -66, 21) +
        finger(-5, -22, -3, -78, 21) +
        finger(-22, -16, -14, -80, 20);
  const held = {
    open: '',
    chopsticks: `<path d="M22 60L-22 -270" stroke="#4a1d10" stroke-width="8"/><path d="M34 50L-2 -272" stroke="#66291a" stroke-width="8"/>`,
    spoon: `<path d="M20 60L-8 -176" stroke="#e4dfd3" stroke-width="9"/><ellipse cx="-13" cy="-212" rx="24" ry="36" fill="#d8d2c4" transform="rotate(-7 -13 -212)"/>
      <ellipse cx="-13" cy="-211" rx="17" ry="28" fill="#8f887a" transform="rotate(-7 -13 -212)"/>`,
  }[grip];
  // Paint order makes the grip believable: the cutlery lies under palm and fingers, the thumb goes
  // over them, and the sleeve covers the forearm from 200 down. The arm runs on to 560, so a hand
  // near the border must be turned until its sleeve leaves the picture; otherwise the cut end
  // shows.
  return `<g filter="url(#high)" stroke-linecap="round" fill="none">
    ${held}
    <path d="M0 30C4 130 -6 240 -10 520" stroke="${shade}" stroke-width="72"/>
    <path d="M-3 30C1 130 -9 240 -13 520" stroke="${skin}" stroke-width="62"/>
    <path d="M-44 -14Q-48 40 -30 66Q0 82 32 64Q46 36 42 -14Q0 -42 -44 -14Z" fill="${skin}" stroke="${shade}" stroke-width="2"/>
    ${fingers}
    ${grip === 'open' ? finger(-36, 26, -80, -26, 22) : finger(-34, 22, -24, -42, 23)}
    <path d="M-8 200C-8 300 -12 400 -14 560" stroke="${sleeve}" stroke-width="128"/>
    <path d="M-40 210C-40 300 -44 400 -46 560" stroke="#fff" stroke-opacity="0.1" stroke-width="30"/>
    <path d="M24 230Q10 300 26 380M-30 260Q-46 330 -24 420" stroke="#000" stroke-opacity="0.18" stroke-width="7"/>
    <path d="M-62 160Q-4 176 54 158" stroke="${cuff}" stroke-width="30" stroke-linecap="butt"/></g>`;
}

/**
 * Using satisfies checks each entry against Arm but keeps the exact keys, so a misspelt name such
 * as ARMS.gren fails to compile.
 */
const ARMS = {
  mustard: { skin: '#c98d62', shade: '#94592f', sleeve: '#d9921f', cuff: '#b87510' },
  denim: { skin: '#8a5634', shade: '#5b331a', sleeve: '#3d5f7d', cuff: '#2f4b64' },
  green: { skin: '#efc19c', shade: '#c08a62', sleeve: '#2f6b55', cuff: '#245443' },
  plum: { skin: '#6b4027', shade: '#42240f', sleeve: '#7a3d5e', cuff: '#5f2d48' },
  oat: { skin: '#dba277', shade: '#a66d42', sleeve: '#e6dac4', cuff: '#cfc0a4' },
} satisfies Record<string, Arm>;

/** The lamp over the table, and the dark of the room around it. */
const light = (width: number, height: number, x: number, y: number) => `
  ${radial(
    'lamp',
    [
      [0, '#ffe2a8', 0.62],
      [0.45, '#ffc46a', 0.2],
      [1, '#ffb24d', 0],
    ],
    `cx="${x}" cy="${y}" r="0.62"`,
  )}
  ${radial(
    'room',
    [
      [0.45, '#120a06', 0],
      [1, '#0c0705', 0.78],
    ],
    `cx="${x}" cy="${y}" r="0.86"`,
  )}
  <rect width="${width}" height="${height}" fill="url(#lamp)" style="mix-blend-mode: soft-light"/>
  <rect width="${width}" height="${height}" fill="url(#room)" style="mix-blend-mode: multiply"/>`;

/**
 * Light and grain go over everything, so that dishes, hands and wood share one lamp. The lamp
 * position is a share of the width and height, not a pixel: 0.5 and 0.42 on 1080 by 1320 fall at
 * about 540, 554.
 */
const scene = (width: number, height: number, things: string, lamp: [number, number]) => `
  <svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
  <defs>${DEFS}</defs>${wood(width, height)}${things}${light(width, height, ...lamp)}${grain(width, height)}</svg>`;

function heroDinner(): string {
  // One generator serves all the food in turn. Moving or adding a dish that uses it changes the
  // look of the dishes after it; napkins, limes, glasses, the candle and hands take nothing from
  // it and can move freely.
  const random = createRandom(21);
  // Later entries cover earlier ones: napkins lie under the plates, the candle's glow falls across
  // its neighbours, and the hands reach over everything.
  const things = [
    at(170, 1010, napkin('#2f5d50'), 14),
    at(905, 300, napkin('#e8dcc4'), -12),
    at(540, 650, dish(206, 'slate', dumplings(random, 166))),
    at(238, 420, dish(158, 'clay', curry(random, 122, 'curry'), 0.78)),
    at(902, 566, dish(146, 'sage', salad(random, 112), 0.78)),
    at(560, 246, dish(146, 'cream', rice(random, 110), 0.78)),
    at(222, 850, dish(142, 'cream', bread(random, 124), 0.84)),
    at(800, 930, dish(166, 'cream', noodles(random, 128), 0.8)),
    at(520, 1018, dish(104, 'sage', curry(random, 80, 'dal'), 0.78)),
    at(340, 176, dish(62, 'slate', limes(50), 0.84)),
    at(96, 628, glass(56, 'drink')),
    at(742, 352, glass(52, 'water')),
    at(985, 790, glass(56, 'drink')),
    at(390, 1136, glass(50, 'water')),
    at(418, 908, candle(), 0, 0.85),
    at(60, 250, hand(ARMS.green, 'spoon'), 76),
    at(930, 214, hand(ARMS.mustard, 'chopsticks'), -142),
    at(1010, 1130, hand(ARMS.denim, 'chopsticks'), -52),
    at(176, 1168, hand(ARMS.plum, 'open'), 22),
  ];
  return scene(1080, 1320, things.join(''), [0.5, 0.42]);
}

function foodTable(): string {
  const random = createRandom(8);
  // The same order from bottom to top as in the other dinner: napkin, dishes, glasses, candle,
  // hands.
  const things = [
    at(900, 250, napkin('#d9921f'), 18),
    at(530, 476, dish(204, 'clay', noodles(random, 162), 0.82)),
    at(200, 330, dish(140, 'cream', dumplings(random, 112), 0.84)),
    at(850, 400, dish(146, 'slate', rice(random, 112), 0.8)),
    at(470, 160, dish(122, 'sage', curry(random, 94, 'dal'), 0.8)),
    at(250, 690, dish(146, 'slate', salad(random, 112), 0.8)),
    at(800, 730, dish(150, 'cream', curry(random, 116, 'curry'), 0.8)),
    at(690, 206, glass(54, 'drink')),
    at(1000, 590, glass(54, 'water')),
    at(70, 520, glass(54, 'drink')),
    at(540, 800, candle(), 0, 0.8),
    at(30, 130, hand(ARMS.denim, 'chopsticks'), 112),
    at(1010, 130, hand(ARMS.oat, 'spoon'), -128),
    at(1010, 900, hand(ARMS.green, 'open'), -48),
  ];
  return scene(1080, 960, things.join(''), [0.5, 0.45]);
}

/**
 * Width and height repeat the numbers given to scene in each function, so change them together.
 * The functions are handed over uncalled, and nothing is drawn until draw runs.
 */
export const TABLES: Picture[] = [
  { file: 'onboarding/hero-dinner.jpg', width: 1080, height: 1320, draw: heroDinner },
  { file: 'onboarding/food-table.jpg', width: 1080, height: 960, draw: foodTable },
];
