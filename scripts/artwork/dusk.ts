// A shared house at nightfall, everybody at the table behind the lit window.
import { at, blob, blur, createRandom, grain, linear, type Picture, type Random, radial, times } from './kit';

const WIDTH = 900;
const HEIGHT = 1600;

/**
 * The url(#...) references further down look these ids up. The sky is stretched over 1240 units,
 * so its stop at 0.63 lands at y 781, just above the ground, whose top comes to 810 once the scene
 * is raised.
 */
const DEFS = `
  ${blur('near', 7)}${blur('glow', 34)}${blur('haze', 70)}${blur('edge', 1.2)}
  ${linear('sky', [
    [0, '#081511'],
    [0.22, '#10271f'],
    [0.42, '#2b4a3a'],
    [0.55, '#7c7a4a'],
    [0.63, '#d99a4a'],
    [0.7, '#f0b45f'],
  ])}
  ${linear('wall', [
    [0, '#24433a'],
    [1, '#152a24'],
  ])}
  ${linear('roof', [
    [0, '#1b2e2a'],
    [1, '#0c1916'],
  ])}
  ${linear('brick', [
    [0, '#3a2a22'],
    [1, '#211713'],
  ])}
  ${linear('room', [
    [0, '#ffdf9a'],
    [0.5, '#fdbb57'],
    [1, '#d57f24'],
  ])}
  ${linear('door', [
    [0, '#c2540f'],
    [1, '#8a3808'],
  ])}
  ${linear('path', [
    [0, '#6b5a3c'],
    [1, '#1a1c16'],
  ])}
  ${radial(
    'pendant',
    [
      [0, '#fffdf0'],
      [0.35, '#ffe9b0', 0.9],
      [1, '#ffc964', 0],
    ],
    'cx="50%" cy="50%" r="50%"',
  )}`;

/** Roofs and trees far behind. */
function skyline(random: Random): string {
  // Roofs start 112 apart and are 110 to 160 wide, so neighbours overlap or leave a slit of 2 at
  // most. Their walls go down to 980, five units past the top of the ground that nightfall paints
  // over them.
  const roofs = times(9, (index) => {
    const x = index * 112 - 40;
    const y = random.between(720, 800);
    const width = random.between(110, 160);
    return `<path d="M${x} 980V${y + 44}L${x + width / 2} ${y}L${x + width} ${y + 44}V980Z" fill="#33483a"/>
      ${random.between(0, 1) > 0.4 ? `<rect x="${x + width * 0.4}" y="${y + 62}" width="16" height="20" rx="2" fill="#ffcf7a" opacity="0.85"/>` : ''}`;
  });
  const trees = times(10, () =>
    at(
      random.between(0, WIDTH),
      random.between(770, 830),
      `<path d="${blob(random, random.between(40, 78), 0.16)}" fill="#22382d"/>`,
    ),
  );
  // The trees are painted first and stand behind the roofs, although their random numbers were
  // taken second. Swapping the two constants above would keep the layers but change the shapes.
  return `<g filter="url(#edge)" opacity="0.9">${trees}${roofs}</g>`;
}

type Mate = {
  x: number;
  hair: string;
  top: string;
  skin: string;
  /**
   * Lifts the whole figure instead of stretching it. The body ends at 262 - tall in the room and
   * the table begins at 252, so more than 10 would open a gap between them.
   */
  tall?: number;
  bun?: boolean;
  long?: boolean;
};

/** Somebody behind the table, seen from the street against the light. */
const mate = ({ x, hair, top, skin, tall = 0, bun, long }: Mate) =>
  at(
    x,
    -tall,
    `${long ? `<path d="M-27 -66Q-34 -10 -28 18H28Q34 -10 27 -66Z" fill="${hair}"/>` : ''}
    <rect x="-10" y="-22" width="20" height="40" rx="8" fill="${skin}"/><rect x="-10" y="-22" width="20" height="24" fill="#4a1f08" opacity="0.28"/>
    <path d="M-48 84Q-50 18 -15 7Q0 22 15 7Q50 18 48 84Z" fill="${top}"/>
    <ellipse cy="-40" rx="23" ry="28" fill="${skin}"/>
    <path d="M-25 -38Q-30 -76 0 -76Q30 -76 25 -38Q18 -58 -4 -58Q-20 -56 -25 -38Z" fill="${hair}"/>
    ${bun ? `<circle cy="-82" r="13" fill="${hair}"/>` : ''}
    <path d="M-9 -28Q0 -20 9 -28" stroke="#5b2a12" stroke-width="2.4" fill="none" stroke-linecap="round"/>
    <circle cx="-8" cy="-40" r="2.3" fill="#3b1c0d"/><circle cx="8" cy="-40" r="2.3" fill="#3b1c0d"/>`,
  );

function diningRoom(): string {
  const width = 430;
  const height = 300;
  // The layers go from back to front, with the table hiding where the bodies end. The clip cuts
  // what runs over the glass, such as the lamp's glow, which reaches 34 above it. The frame stays
  // outside the clipped group because its stroke lies mostly beyond the pane. A book's top and
  // height change by the same 5, so it ends on the shelf at 96: the third starts at 68 and is 28
  // high.
  return `<clipPath id="pane"><rect width="${width}" height="${height}" rx="6"/></clipPath>
    <g clip-path="url(#pane)"><rect width="${width}" height="${height}" fill="url(#room)"/>
    <rect x="26" y="52" width="66" height="84" rx="3" fill="#b8641c" opacity="0.55"/><path d="M32 126L52 92L66 110L74 100L88 126Z" fill="#ffe2a6" opacity="0.7"/>
    <rect x="330" y="96" width="86" height="7" fill="#93501a"/>
    ${['#2f6b55', '#7a3d5e', '#b23a26', '#111c2e', '#eae1cf'].map((color, index) => `<rect x="${336 + index * 12}" y="${58 + (index % 3) * 5}" width="10" height="${38 - (index % 3) * 5}" fill="${color}"/>`).join('')}
    <path d="M404 96C394 70 410 58 402 40M404 96C412 74 424 74 422 56" stroke="#2f6b55" stroke-width="6" fill="none" stroke-linecap="round"/>
    <path d="M215 0V46" stroke="#5d3010" stroke-width="3"/><path d="M178 76Q182 44 215 44Q248 44 252 76Z" fill="#173b31"/>
    <circle cx="215" cy="86" r="120" fill="url(#pendant)"/><ellipse cx="215" cy="78" rx="26" ry="7" fill="#fffbe8"/>
    <g transform="translate(0 178)">
      ${mate({ x: 74, hair: '#2a1710', top: '#2f6b55', skin: '#c98d62', long: true })}
      ${mate({ x: 168, hair: '#19110d', top: '#e9dcc2', skin: '#8a5634', tall: 10 })}
      ${mate({ x: 264, hair: '#7a3a16', top: '#7a3d5e', skin: '#f0c39c', bun: true })}
      ${mate({ x: 360, hair: '#120d0b', top: '#27496b', skin: '#a96f47', tall: 5 })}
    </g>
    <path d="M0 258H${width}V${height}H0Z" fill="#6d3a14"/><rect y="252" width="${width}" height="9" fill="#a8622a"/>
    ${[58, 130, 214, 300, 378].map((x, index) => `<ellipse cx="${x}" cy="250" rx="${index === 2 ? 34 : 24}" ry="8" fill="#fff3d9"/><path d="M${x - 16} 248Q${x} ${index === 2 ? 222 : 234} ${x + 16} 248Z" fill="${['#e2902a', '#7db84e', '#fff8ea', '#d9502a', '#e9bd4f'][index]}"/>`).join('')}
    <path d="M208 226q-7 -12 0 -22t0 -22M222 228q-7 -12 0 -22t0 -22" stroke="#fff" stroke-opacity="0.55" stroke-width="3" fill="none" stroke-linecap="round"/></g>
    <g fill="none" stroke="#0d1d18"><rect x="-5" y="-5" width="${width + 10}" height="${height + 10}" rx="8" stroke-width="12"/>
    <path d="M${width / 3} 0V${height}M${(width / 3) * 2} 0V${height}" stroke-width="6"/></g>`;
}

/**
 * What is passed as inside goes between the lit glass and the bars, measured from the window's
 * corner. It is not clipped, so it has to fit within width and height by itself.
 */
const smallWindow = (x: number, y: number, width: number, height: number, inside = '') =>
  at(
    x,
    y,
    `<rect width="${width}" height="${height}" rx="4" fill="url(#room)" opacity="0.92"/>${inside}
    <rect x="-3" y="-3" width="${width + 6}" height="${height + 6}" rx="6" fill="none" stroke="#0d1d18" stroke-width="8"/>
    <path d="M${width / 2} 0V${height}M0 ${height / 2}H${width}" stroke="#0d1d18" stroke-width="4"/>`,
  );

function house(): string {
  const boards = times(
    26,
    (
      index,
    ) => `<path d="M70 ${620 + index * 19}H740" stroke="#0b1a15" stroke-opacity="0.35" stroke-width="2"/>
    <path d="M70 ${622 + index * 19}H740" stroke="#8fb5a0" stroke-opacity="0.07" stroke-width="2"/>`,
  );
  // The thick roof line goes over the slanted edges of the wall, and the posts over its front. The
  // posts at 58, 562 and 736 leave the openings free: the dining room with its frame spans 93 to
  // 545, the door 604 to 712.
  return `<clipPath id="front"><path d="M70 1110V560L405 350L740 560V1110Z"/></clipPath>
    <rect x="592" y="330" width="58" height="150" fill="url(#brick)"/><rect x="584" y="322" width="74" height="16" rx="3" fill="#4a352a"/>
    <path d="M70 1110V560L405 350L740 560V1110Z" fill="url(#wall)"/><g clip-path="url(#front)">${boards}</g>
    ${smallWindow(350, 470, 110, 100, '<path d="M18 100C16 76 30 74 24 52M34 100C36 82 46 78 44 62M26 100C24 84 12 80 14 66" stroke="#2f5d3f" stroke-width="7" fill="none" stroke-linecap="round"/><rect x="12" y="86" width="34" height="14" rx="3" fill="#9c4a20"/>')}
    <path d="M22 596L405 352L788 596" fill="none" stroke="url(#roof)" stroke-width="46" stroke-linecap="round" stroke-linejoin="round"/>
    <path d="M26 578L405 336L784 578" fill="none" stroke="#f2b562" stroke-opacity="0.34" stroke-width="3" stroke-linecap="round"/>
    <rect x="40" y="652" width="730" height="26" rx="5" fill="#0e1e19"/><path d="M40 654H770" stroke="#f2b562" stroke-opacity="0.25" stroke-width="2.5"/>
    ${[58, 562, 736].map((x) => `<rect x="${x}" y="676" width="17" height="440" fill="#122520"/><rect x="${x}" y="676" width="3" height="440" fill="#ffcf7a" opacity="0.22"/>`).join('')}
    ${at(104, 744, diningRoom())}
    <rect x="604" y="760" width="108" height="340" rx="5" fill="url(#door)"/><rect x="622" y="782" width="72" height="92" rx="5" fill="#ffd183"/>
    <path d="M658 782V874M622 828H694" stroke="#7b3307" stroke-width="5"/><circle cx="700" cy="944" r="6" fill="#ffdf95"/>
    <rect x="44" y="1092" width="720" height="28" rx="4" fill="#1c2f28"/><rect x="574" y="1118" width="168" height="20" fill="#263a32"/><rect x="560" y="1138" width="196" height="22" fill="#1c2d27"/>`;
}

/** Bulbs on a slack line under the veranda's roof. */
function lights(): string {
  // 66, 570 and 745 are about the middles of the veranda's posts in house, and 318 is halfway
  // between the first two. If a post moves, its number here has to follow.
  const spans = [
    [66, 318],
    [318, 570],
    [570, 745],
  ] as const;
  return spans
    .map(([from, to]) => {
      // A quadratic curve dips half as far as its control point, hence sag * 2 for the line and 4
      // * t * (1 - t) for the bulbs: both give sag in the middle, about 30 for a span of 252. The
      // 9 hangs the bulbs a little below the line.
      const sag = (to - from) * 0.12;
      // Counts the gaps, not the bulbs: 252 / 42 gives 6 gaps with 5 bulbs between them, and 175
      // gives 4 and 3, so no bulb lands on the end of a span.
      const bulbs = Math.round((to - from) / 42);
      return `<path d="M${from} 690Q${(from + to) / 2} ${690 + sag * 2} ${to} 690" fill="none" stroke="#0a1512" stroke-width="2.5"/>
        ${times(bulbs - 1, (index) => {
          const t = (index + 1) / bulbs;
          const x = from + (to - from) * t;
          const y = 690 + sag * 4 * t * (1 - t) + 9;
          return `<circle cx="${x}" cy="${y}" r="19" fill="#ffc45a" opacity="0.38" filter="url(#near)"/><circle cx="${x}" cy="${y}" r="5.5" fill="#fff2c9"/>`;
        })}`;
    })
    .join('');
}

/** A gum tree's twig close to the eye. */
function twig(random: Random): string {
  const leaves = times(24, (index) => {
    const t = (index + 1) / 24;
    // The leaves' feet follow a formula of their own, apart from the stem's path in the return, so
    // bending one calls for bending the other. Halfway along, a leaf starts at about 210 44.
    const [x, y] = [t * 420, 120 * t * t + 24 * Math.sin(t * 5)];
    const length = random.between(62, 112);
    return at(
      x,
      y,
      `<path d="M0 0C${length * 0.25} -15 ${length * 0.8} -11 ${length} 9C${length * 0.7} 14 ${length * 0.25} 12 0 0Z" fill="${random.pick(['#04100c', '#06140f', '#0a1d16'])}"/>`,
      random.between(38, 128),
    );
  });
  return `<path d="M-30 -8Q180 50 425 118" fill="none" stroke="#04100c" stroke-width="6" stroke-linecap="round"/>${leaves}`;
}

function garden(random: Random): string {
  const bushes = [-30, 30, 96, 168, 236, 300, 366, 428, 790, 850, 910].map((x) =>
    at(
      x,
      random.between(1140, 1166),
      `<path d="${blob(random, random.between(38, 62), 0.2)}" fill="${random.pick(['#0b1a14', '#0e2119', '#12291f'])}"/>`,
    ),
  );
  const flowers = times(46, () => {
    // Both candidates are worked out before one is picked, so a flower takes the same two numbers
    // for them whichever side it lands on.
    const x = random.pick([random.between(-10, 450), random.between(780, 900)]);
    return `<circle cx="${x}" cy="${random.between(1106, 1176)}" r="${random.between(2, 4.2)}" fill="${random.pick(['#f2c76a', '#e9a08a', '#f3e6c8'])}" opacity="0.75"/>`;
  });
  const grass = times(170, () => {
    const y = random.between(1180, 1360);
    // Runs close to the left side of the path in nightfall, and has to follow if that is reshaped.
    // At y 1360 it is 512: blades stand up to 500 on the left and from 842 on the right, while the
    // path covers about 507 to 819. Beyond y 1547 the right-hand start would pass WIDTH, which the
    // limit of 1360 keeps away.
    const edge = 590 - (y - 1160) * 0.39;
    const x =
      random.between(0, 1) > 0.25
        ? random.between(0, edge - 12)
        : random.between(edge + 190 + (y - 1160) * 0.7, WIDTH);
    return `<path d="M${x} ${y}q${random.between(-5, 5)} -14 ${random.between(-10, 10)} -26" stroke="#2a4d39" stroke-width="2.4" fill="none" opacity="0.6"/>`;
  });
  return grass + bushes.join('') + flowers;
}

/** How far the street lies above the place where the house was drawn: the words below need the dark. */
const RAISE = -165;

function nightfall(): string {
  // One generator feeds stars, skyline, garden and twig in that order, so using more numbers in
  // one alters those after it. House and lights take none.
  const random = createRandom(17);
  const stars = times(
    80,
    () =>
      `<circle cx="${random.between(0, WIDTH)}" cy="${random.between(0, 380)}" r="${random.between(0.6, 1.9)}" fill="#fff6dd" opacity="${random.between(0.2, 0.8)}"/>`,
  );
  // After the raise of -165 the ground ends at 1610 and the path at 1625, just past the picture's
  // 1600; raising by more than 175 would bare a strip at the bottom. The screen group comes after
  // the garden so that its light falls on the plants too. The twig and the grain stay outside the
  // raised group and keep to the picture's own coordinates.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}"><defs>${DEFS}</defs>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="#0b1814"/><rect width="${WIDTH}" height="1240" fill="url(#sky)"/>${stars}
    <circle cx="712" cy="112" r="80" fill="#ffeec2" opacity="0.2" filter="url(#glow)"/>
    <path d="M724 80A34 34 0 1 0 742 130A29 29 0 0 1 724 80Z" fill="#fff3d6"/>
    <g transform="translate(0 ${RAISE})">
      <ellipse cx="420" cy="880" rx="620" ry="170" fill="#ffb85a" opacity="0.4" filter="url(#haze)"/>
      ${skyline(random)}
      <rect y="975" width="${WIDTH}" height="800" fill="#0f2019"/>
      <path d="M590 1158H730L1010 1790H330Z" fill="url(#path)"/>
      ${house()}${lights()}${garden(random)}
      <g style="mix-blend-mode: screen"><ellipse cx="320" cy="890" rx="330" ry="220" fill="#ff9d2e" opacity="0.26" filter="url(#haze)"/>
      <ellipse cx="320" cy="1230" rx="290" ry="60" fill="#ffae45" opacity="0.3" filter="url(#glow)"/>
      <ellipse cx="660" cy="1200" rx="110" ry="60" fill="#ffae45" opacity="0.28" filter="url(#glow)"/></g>
    </g>
    <g filter="url(#edge)">${at(-30, 26, twig(random), -4)}</g>
    ${grain(WIDTH, HEIGHT, 0.12)}</svg>`;
}

export const DUSK: Picture[] = [
  { file: 'onboarding/sign-in-bg.jpg', width: WIDTH, height: HEIGHT, draw: nightfall },
];
