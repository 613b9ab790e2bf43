// The grounds of Home's balance card: four evenings, each in the colour of its card. What is to be seen stands at the
// edges, since the amount is written over the middle.
import { at, blur, createRandom, grain, linear, type Picture, type Random, radial, times } from './kit';

/**
 * The drawing code below also uses fixed positions, such as 1030 or 860, that suit this size; they
 * do not follow when it changes.
 */
const WIDTH = 1074;
const HEIGHT = 570;

type Scene = { file: string; sky: string[]; draw: (random: Random) => string; defs?: string };

/**
 * Gives each card its frame: the sky behind, the scene's own drawing on it, and grain over
 * everything. The ids sky and haze are defined here, so glow works only inside a scene.
 */
const scene = ({ file, sky, draw, defs = '' }: Scene): Picture => ({
  file: `home/${file}.jpg`,
  width: WIDTH,
  height: HEIGHT,
  // The sky's colours are spread evenly: three stand at 0, 0.5 and 1. A single one would divide 0
  // by 0, so a scene needs at least two. The random numbers start from the length of the file
  // name, 13 characters and so 91 for balance-house; a name of another length starts them
  // elsewhere.
  draw: () => `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">
    <defs>${linear(
      'sky',
      sky.map((color, index) => [index / (sky.length - 1), color]),
    )}${blur('soft', 14)}${blur('haze', 46)}${defs}</defs>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>
    ${draw(createRandom(file.length * 7))}${grain(WIDTH, HEIGHT, 0.16)}</svg>`,
});

/** A range of hills from edge to edge. */
function hills(random: Random, top: number, rise: number, fill: string, steps = 9): string {
  // Nine steps give ten points, about 119 apart. The last term lifts the range towards the right:
  // with top 500 and rise 60, the left end lies between 440 and 500, the right end between 386 and
  // 446.
  const points = Array.from({ length: steps + 1 }, (_, index) => [
    (index * WIDTH) / steps,
    top - random.between(0, rise) - (rise * 0.9 * index) / steps,
  ]);
  // As slice drops the first point, index here names the point before the current one.
  const path = points.slice(1).map(([x, y], index) => {
    const [beforeX, beforeY] = points[index]!;
    // Both control points stand halfway across, each at the height of its own end. The curve is
    // therefore level at every point, and the pieces join without a kink.
    const middle = (beforeX! + x!) / 2;
    return `C${middle} ${beforeY} ${middle} ${y} ${x} ${y}`;
  });
  // The outline runs down to both lower corners, so a range covers whatever was drawn before it;
  // the farthest has to come first.
  return `<path d="M0 ${HEIGHT}L0 ${points[0]![1]}${path.join('')}L${WIDTH} ${HEIGHT}Z" fill="${fill}"/>`;
}

/**
 * Stars keep to the upper 300 of the 570, above the hills. Each takes its numbers from the shared
 * random, so another count also changes what is drawn afterwards.
 */
const stars = (random: Random, count: number) =>
  times(count, () => {
    const size = random.between(0.7, 2);
    const opacity = random.between(0.15, 0.6);
    return `<circle cx="${random.between(0, WIDTH)}" cy="${random.between(0, 300)}" r="${size}" fill="#fff" opacity="${opacity}"/>`;
  });

const glow = (x: number, y: number, size: number, color: string, opacity: number) =>
  `<circle cx="${x}" cy="${y}" r="${size}" fill="${color}" opacity="${opacity}" filter="url(#haze)"/>`;

/**
 * The foot stands at 0 and the tree grows into negative y, so it can be placed by its ground line.
 * At height 100 the upper branches reach 20 to each side, the lower ones 27.
 */
const pine = (height: number, fill: string) =>
  `<path d="M0 ${-height}L${height * 0.2} ${-height * 0.55}L${height * 0.12} ${-height * 0.55}L${height * 0.27} 0L${-height * 0.27} 0L${-height * 0.12} ${-height * 0.55}L${-height * 0.2} ${-height * 0.55}Z" fill="${fill}"/>`;

/** A terrace house with some of its windows lit. */
function terrace(random: Random, width: number, height: number, wall: string, roof: string): string {
  // Two columns by three rows: index 3 is the right window of the middle row. A window is lit when
  // its number passes 0.45, so a little more than half are.
  const windows = times(6, (index) => {
    const lit = random.between(0, 1) > 0.45;
    const x = width * (0.16 + (index % 2) * 0.42);
    const y = -height * 0.86 + Math.floor(index / 2) * height * 0.3;
    return `<rect x="${x}" y="${y}" width="${width * 0.24}" height="${height * 0.17}" rx="2"
      fill="${lit ? '#f6b860' : '#2a1a3f'}" opacity="${lit ? 0.85 : 0.8}"/>`;
  });
  // The origin is the lower left corner of the wall. The roof juts out 4 on both sides, and the
  // chimney's foot ends within it, so no gap shows.
  return `<path d="M-4 ${-height}L${width * 0.5} ${-height - width * 0.42}L${width + 4} ${-height}Z" fill="${roof}"/>
    <rect x="${width * 0.72}" y="${-height - width * 0.42}" width="${width * 0.12}" height="${width * 0.4}" fill="${roof}"/>
    <rect y="${-height}" width="${width}" height="${height}" fill="${wall}"/>${windows}`;
}

/**
 * Drawn around the middle of its foot, which is where a scene places it.
 */
const glass = (fill: string) =>
  `<path d="M-34 -150C-40 -80 -26 -52 -5 -46L-5 -8L-30 -2L-30 2L30 2L30 -2L5 -8L5 -46C26 -52 40 -80 34 -150Z" fill="${fill}"/>`;

export const BALANCE_CARDS: Picture[] = [
  scene({
    file: 'balance-overall',
    sky: ['#0d1626', '#13213a', '#24365a'],
    // Later ranges start lower and are darker, which makes them look nearer.
    draw: (random) => `${stars(random, 70)}
      ${glow(1030, 110, 80, '#7f9bd0', 0.3)}
      ${hills(random, 500, 60, '#18284a')}${hills(random, 545, 50, '#101c33')}${hills(random, 585, 40, '#0b1423')}`,
  }),
  scene({
    file: 'balance-house',
    sky: ['#2a183d', '#3d2558', '#6d4282'],
    // The right row has steps of 62 for walls 58 wide, and the roofs fill the gaps. The left row
    // ends at x 646, before the right one begins at 700.
    draw: (random) => `${stars(random, 30)}${glow(930, 470, 150, '#e58e62', 0.26)}
      ${times(7, (index) =>
        at(
          700 + index * 62 - (index > 3 ? 6 : 0),
          HEIGHT,
          terrace(
            random,
            58,
            // Lit windows behind the card's line would spoil it.
            random.between(40, 60) + index * 2,
            index % 2 ? '#37214f' : '#2f1c45',
            '#22132f',
          ),
        ),
      )}
      ${times(8, (index) =>
        at(index * 84 - 20, HEIGHT, terrace(random, 78, random.between(26, 52), '#3b2455', '#2c1a40')),
      )}`,
  }),
  scene({
    file: 'balance-friends',
    sky: ['#ffc04a', '#f5a716', '#ef9a05'],
    defs: radial(
      'sun',
      [
        [0, '#fff1c9', 0.9],
        [0.5, '#ffd98a', 0.4],
        [1, '#ffc04a', 0],
      ],
      'cx="50%" cy="50%" r="50%"',
    ),
    // The three strokes spring from around x 958, midway between the glasses at 878 and 1038. The
    // ground comes last and hides their feet.
    draw: (random) => `<circle cx="860" cy="190" r="300" fill="url(#sun)"/>
      ${times(26, () => {
        const size = random.between(8, 40);
        return `<circle cx="${random.between(0, WIDTH)}" cy="${random.between(0, 420)}" r="${size}" fill="#fff3d0"
          opacity="${random.between(0.05, 0.2)}"/>`;
      })}
      ${at(878, 500, glass('#d97f08'), 12, 1.2)}${at(1038, 502, glass('#c96f05'), -12, 1.2)}
      <path d="M958 282l0 -30M984 290l18 -24M932 290l-18 -24" stroke="#c96f05" stroke-width="7" stroke-linecap="round"/>
      <path d="M0 ${HEIGHT}L0 512C300 494 760 506 ${WIDTH} 486L${WIDTH} ${HEIGHT}Z" fill="#e18a06"/>`,
  }),
  scene({
    file: 'balance-trip',
    sky: ['#12312a', '#1b4438', '#34685a'],
    // Nine pines stand left of 230 and fifteen right of 640, which leaves the middle to the
    // amount. Their feet lie 6 below the edge, out of sight.
    draw: (random) => `${glow(1010, 190, 90, '#cfe0b4', 0.28)}
      ${hills(random, 430, 110, '#24503f', 7)}${hills(random, 480, 80, '#1c4437', 8)}${hills(random, 520, 60, '#183c32')}
      ${times(24, (index) => {
        const x = index < 9 ? random.between(0, 230) : random.between(640, WIDTH);
        return at(x, HEIGHT + 6, pine(random.between(46, 118), index % 2 ? '#0f2c24' : '#143529'));
      })}`,
  }),
];
