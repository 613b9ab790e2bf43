// The supermarket receipt of the stories, as photographed on the kitchen bench.
import { RECEIPT, RECEIPT_SHOP, RECEIPT_WHEN, receiptTotal } from '../../src/first-run/demo/demo-household';
import { at, blob, blur, createRandom, grain, linear, type Picture, radial, shadow, times } from './kit';

const WIDTH = 720;
const HEIGHT = 960;
/**
 * Must stay a multiple of 10, because the torn edge is cut in teeth 10 wide that have to end
 * exactly at the right side.
 */
const PAPER = 430;
const LINE = 31;

/**
 * Only ampersands are escaped, so the words must hold no less-than sign. The look is pasted in as
 * ready-made attributes.
 */
const text = (x: number, y: number, words: string, look = '', size = 19) =>
  `<text x="${x}" y="${y}" font-size="${size}" ${look}>${words.replace(/&/g, '&amp;')}</text>`;

/**
 * Turns whole cents into dollars with two decimals: 905 becomes 9.05.
 */
const amount = (cents: number) => (cents / 100).toFixed(2);

function paper(): string {
  // A generator of its own, used for the bar widths alone, so changes to the bench leave the
  // barcode as it is.
  const random = createRandom(9);
  const left = 30;
  const right = PAPER - 30;
  const listTop = 176;
  // Everything under the list hangs from this height, so the receipt grows by 31 with each item:
  // ten items give 176 + 310 + 18 = 504.
  const totalTop = listTop + RECEIPT.length * LINE + 18;
  // Ten items make the paper 694 long. The two folds sit at fixed heights, the lower one reaching
  // 548, so with fewer than six items it would stick out below the paper.
  const length = totalTop + 190;
  // Each tooth goes 6 down and back up, from left to right. The 43rd ends at 430, from where the
  // outline climbs the right side.
  const teeth = times(
    PAPER / 10,
    (index) => `L${index * 10 + 5} ${length + 6}L${(index + 1) * 10} ${length}`,
  );
  // The x of such a text is its right end, so prices of different lengths line up on their last
  // digit.
  const toRight = `text-anchor="end"`;
  const middle = `text-anchor="middle"`;
  const rule = (y: number) =>
    `<path d="M${left} ${y}H${right}" stroke="#45403a" stroke-width="1.6" stroke-dasharray="5 5"/>`;
  // The shadow belongs to the toothed outline; the shading over it is a plain rectangle that stops
  // above the teeth. Bars start 5 apart and are at most 3.6 wide, so a gap of 1.4 or more remains
  // between them.
  return `<g filter="url(#lift)"><path d="M0 0V${length}${teeth}V0Z" fill="#fbf8f1"/></g>
    <path d="M0 0H${PAPER}V${length}H0Z" fill="url(#paper)"/>
    <g font-family="'DejaVu Sans Mono', 'Liberation Mono', monospace" fill="#2d2a26">
      ${text(PAPER / 2, 62, RECEIPT_SHOP.toUpperCase(), `${middle} font-weight="700" letter-spacing="5"`, 38)}
      ${text(PAPER / 2, 96, 'TAX INVOICE', middle, 16)}${text(PAPER / 2, 122, RECEIPT_WHEN.toUpperCase(), middle, 16)}
      ${rule(142)}
      ${RECEIPT.map(({ name, cents }, index) => {
        const y = listTop + index * LINE;
        return text(left, y, name, '', 16) + text(right, y, amount(cents), toRight, 16);
      }).join('')}
      ${rule(totalTop - 12)}
      ${text(left, totalTop + 24, 'TOTAL', 'font-weight="700"', 27)}${text(right, totalTop + 24, `$${amount(receiptTotal())}`, `${toRight} font-weight="700"`, 27)}
      ${text(left, totalTop + 54, 'CARD', '', 16)}${text(right, totalTop + 54, amount(receiptTotal()), toRight, 16)}
      ${times(64, (index) => `<rect x="${left + 22 + index * 5}" y="${totalTop + 84}" width="${random.pick([1.4, 2.4, 3.6])}" height="58"/>`)}
      ${text(PAPER / 2, totalTop + 166, 'THANK YOU', middle, 15)}
    </g>
    <path d="M0 250Q${PAPER / 2} 268 ${PAPER} 244V262Q${PAPER / 2} 286 0 268Z" fill="#000" opacity="0.05" filter="url(#crease)"/>
    <path d="M0 520Q${PAPER / 2} 500 ${PAPER} 526V548Q${PAPER / 2} 520 0 540Z" fill="#000" opacity="0.06" filter="url(#crease)"/>`;
}

function onBench(): string {
  const random = createRandom(31);
  // Built before the picture is put together, but painted under the receipt.
  const speckles = times(
    420,
    () =>
      `<path transform="translate(${random.between(0, WIDTH)} ${random.between(0, HEIGHT)})" d="${blob(random, random.between(0.8, 3.6), 0.3, 6)}" fill="${random.pick(['#8c8377', '#d9cfbf', '#5f574d', '#ffffff'])}" opacity="${random.between(0.2, 0.6)}"/>`,
  );
  // The dark edge and the grain come after the receipt, so that paper and bench appear to be in
  // one photograph.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}"><defs>
    ${shadow('lift', 12, 20, 14, 0.42)}${blur('crease', 6)}${blur('far', 26)}
    ${linear(
      'bench',
      [
        [0, '#c9bdaa'],
        [1, '#a4957f'],
      ],
      'x1="0" y1="0" x2="1" y2="1"',
    )}
    ${linear(
      'paper',
      [
        [0, '#fff', 0.5],
        [0.3, '#fff', 0],
        [0.75, '#8a7a62', 0.08],
        [1, '#8a7a62', 0.2],
      ],
      'x1="0" y1="0" x2="1" y2="1"',
    )}
    ${radial(
      'dark',
      [
        [0.5, '#1a120a', 0],
        [1, '#1a120a', 0.5],
      ],
      'cx="45%" cy="42%" r="75%"',
    )}</defs>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#bench)"/>${speckles}
    <path d="M-40 300C120 240 200 120 190 -40H-40Z" fill="#3e5a3a" opacity="0.35" filter="url(#far)"/>
    ${at(158, 70, paper(), 3.2)}
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#dark)"/>${grain(WIDTH, HEIGHT, 0.14)}</svg>`;
}

export const RECEIPTS: Picture[] = [
  { file: 'onboarding/receipt.jpg', width: WIDTH, height: HEIGHT, draw: onBench },
];
