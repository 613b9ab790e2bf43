// The four people of the stories, as they would look out of a profile photo.
import { at, blur, createRandom, grain, linear, type Picture, radial, times } from './kit';

/**
 * Equals the 320 written out in the viewBox and the shapes. The grain takes SIZE in those same
 * units, so a smaller value would leave part of the face without it.
 */
const SIZE = 320;

/**
 * The pairs are the first and last colour of a gradient. The second skin colour also serves
 * plainly for neck, ears and nose, and hair colours the brows as well.
 */
type Look = {
  skin: [string, string];
  ground: [string, string];
  top: [string, string];
  hair: string;
  /** Drawn behind the head, and over it. */
  hairBack: string;
  /**
   * Has no fill of its own: portrait wraps it, like hairBack, in a group filled with hair.
   */
  hairFront: string;
  extra?: string;
};

/**
 * Starts its own generator, so the same curls come out at each call, whatever else is drawn. It
 * runs once for its entry, while LOOKS is being built.
 */
const curls = (color: string) => {
  const random = createRandom(3);
  return times(64, () => {
    // Zero points right and -90 straight up, so the curls go over the top of the head and 20
    // degrees below the horizontal on both sides. At -90 and a distance of 70, one sits at 160 52.
    const turn = random.between(-200, 20);
    const distance = random.between(54, 84);
    const x = 160 + Math.cos((turn * Math.PI) / 180) * distance;
    const y = 122 + Math.sin((turn * Math.PI) / 180) * distance;
    return `<circle cx="${x}" cy="${y}" r="${random.between(12, 21)}" fill="${color}"/>`;
  });
};

/**
 * The key becomes part of the file's name, as in face-you.jpg. Where curls are used, their colour
 * is given apart from hair, so the two have to be changed together.
 */
const LOOKS: Record<string, Look> = {
  you: {
    skin: ['#e8b58c', '#c98a5e'],
    ground: ['#f7c65f', '#d98a1c'],
    top: ['#37806a', '#1f4a3e'],
    hair: '#3a2116',
    hairBack: '<path d="M84 150C70 62 120 34 164 36C222 36 250 78 236 156L222 210H98Z"/>',
    hairFront:
      '<path d="M96 142C92 84 124 58 160 58C204 58 228 88 224 142C214 118 200 104 182 96C160 112 122 112 96 142Z"/>',
  },
  tavi: {
    skin: ['#b97c50', '#8a5430'],
    ground: ['#b8cfc0', '#6f927d'],
    top: ['#f1e6d0', '#cdb994'],
    hair: '#17100d',
    hairBack: '',
    hairFront:
      '<path d="M94 134C86 78 116 46 166 48C214 48 236 84 226 136L218 120C214 98 206 92 190 94C160 100 134 92 112 92C102 100 100 114 94 134Z"/><path d="M100 166C104 226 134 246 160 246C186 246 216 226 220 166C214 196 200 202 186 196Q160 184 134 196C120 202 106 196 100 166Z"/>',
  },
  kelu: {
    skin: ['#82522f', '#5a341b'],
    ground: ['#d9a0a8', '#94506a'],
    top: ['#f0a92a', '#c87a0d'],
    hair: '#1c110c',
    hairBack: curls('#1c110c'),
    hairFront:
      '<path d="M98 130C98 84 126 66 160 66C196 66 222 84 222 130C206 96 184 92 160 92C134 92 112 98 98 130Z"/>',
    extra: '<circle cx="94" cy="186" r="7" fill="#f5c95c"/><circle cx="226" cy="186" r="7" fill="#f5c95c"/>',
  },
  lunda: {
    skin: ['#f6d3b4', '#dca57e'],
    ground: ['#a9c0d6', '#5f7f9f'],
    top: ['#8b4a6b', '#5a2344'],
    hair: '#a3512a',
    hairBack:
      '<circle cx="160" cy="40" r="30"/><path d="M88 164C74 78 116 50 160 50C206 50 246 78 232 164Z"/>',
    hairFront:
      '<path d="M94 150C90 90 122 64 160 64C200 64 230 92 226 150C222 118 204 98 160 92C118 98 100 118 94 150Z"/>',
    extra:
      '<g fill="none" stroke="#3b2417" stroke-width="4.5"><circle cx="134" cy="152" r="20"/><circle cx="186" cy="152" r="20"/><path d="M154 150Q160 145 166 150M114 148L100 144M206 148L220 144"/></g>',
  },
};

function portrait({ skin, ground, top, hair, hairBack, hairFront, extra = '' }: Look): string {
  // The brow is part of the eye and moves with it. The eyes' places, 134 and 186 at height 152,
  // are also the centres of the glasses in LOOKS.
  const eye = (x: number) =>
    at(
      x,
      152,
      `<ellipse rx="6.2" ry="7" fill="#24140c"/><circle cx="-2" cy="-2.6" r="2.1" fill="#fff"/>
      <path d="M-13 -20Q0 -28 13 -20" stroke="${hair}" stroke-width="5" fill="none" stroke-linecap="round"/>`,
    );
  // The order hides the joins: the top covers the neck's lower end, the head its upper end and the
  // inner sides of the ears. The front hair goes on before the eyes, so it cannot hide the brows.
  // The lighter skin stands at both 0 and 0.6, which keeps the face even until the shading sets in
  // towards its rim.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 320 320"><defs>
    ${blur('soft', 9)}${radial('ground', [
      [0, ground[0]],
      [1, ground[1]],
    ])}${radial('skin', [
      [0, skin[0]],
      [0.6, skin[0]],
      [1, skin[1]],
    ])}
    ${linear('top', [
      [0, top[0]],
      [1, top[1]],
    ])}</defs>
    <rect width="320" height="320" fill="url(#ground)"/><circle cx="84" cy="60" r="90" fill="#fff" opacity="0.2" filter="url(#soft)"/>
    <g fill="${hair}">${hairBack}</g>
    <path d="M132 200H188V262Q160 290 132 262Z" fill="${skin[1]}"/>
    <path d="M30 330C34 268 84 252 130 244Q160 276 190 244C236 252 286 268 290 330Z" fill="url(#top)"/>
    <path d="M128 244Q160 282 192 244" stroke="#000" stroke-opacity="0.16" stroke-width="7" fill="none"/>
    <ellipse cx="96" cy="158" rx="13" ry="18" fill="${skin[1]}"/><ellipse cx="224" cy="158" rx="13" ry="18" fill="${skin[1]}"/>
    <path d="M98 136C98 82 128 66 160 66C192 66 222 82 222 136C222 198 196 234 160 234C124 234 98 198 98 136Z" fill="url(#skin)"/>
    <ellipse cx="122" cy="182" rx="17" ry="11" fill="#e2603a" opacity="0.22" filter="url(#soft)"/><ellipse cx="198" cy="182" rx="17" ry="11" fill="#e2603a" opacity="0.22" filter="url(#soft)"/>
    <g fill="${hair}">${hairFront}</g>
    ${eye(134)}${eye(186)}
    <path d="M158 158Q150 178 163 179" stroke="${skin[1]}" stroke-width="4.5" fill="none" stroke-linecap="round"/>
    <path d="M136 196Q160 222 184 196Q160 203 136 196Z" fill="#fff" stroke="#7a2f1c" stroke-width="3" stroke-linejoin="round"/>
    ${extra}${grain(SIZE, SIZE, 0.08)}</svg>`;
}

export const FACES: Picture[] = Object.entries(LOOKS).map(([who, look]) => ({
  file: `onboarding/face-${who}.jpg`,
  width: SIZE,
  height: SIZE,
  // Wrapped in a function, so a portrait is built when its picture is drawn and not when the list
  // is made.
  draw: () => portrait(look),
}));
