/*
 * Checks the arithmetic of folding headers without drawing anything. The trip and ledger tests
 * pass measured frames through a geometry function and then ask a pose function where the pieces
 * stand at a given progress. The fixtures are chosen so that the band rises by exactly 200, from
 * 296 to a bar of 40 + 56, which lets the tests speak in distances and divide by 200.
 */
import { foldFrame, nextFolded } from './fold-frame';
import type { Frame } from './fold-geometry';
import { ledgerGeometry, ledgerListSpacer, ledgerPose } from './ledger-fold';
import { type TripFades, type TripMeasures, tripGeometry, tripPose } from './trip-fold';

const frame = (x: number, y: number, width: number, height: number): Frame => ({ x, y, width, height });

test('the header folds late, opens late, and only when there is a way to go', () => {
  // Feeds each result back in as the next state, since the outcome between the two thresholds
  // depends on it.
  const follow = (offsets: number[], travel = 100) => {
    let folded = false;
    return offsets.map((offset) => {
      folded = nextFolded(folded, offset, travel);
      return folded;
    });
  };
  // 24 doesn't fold yet but 24.5 does; on the way back 8 still holds and 7.9 opens.
  expect(follow([0, 24, 24.5, 10, 8, 7.9])).toEqual([false, false, true, true, true, false]);
  // With no way to travel, even a large offset leaves the header open.
  expect(follow([500], 0)).toEqual([false]);
});

test('under reduced motion pieces vanish at home and come back at their place', () => {
  // The jump comes at 0.5, exactly where `show` is 0, so it can't be seen.
  expect([0.49, 0.5, 1].map((progress) => foldFrame(progress, true))).toEqual([
    { travel: 0, show: expect.closeTo(0.02), band: 0, edge: 0, ground: 0.51 },
    { travel: 1, show: 0, band: 1, edge: 0, ground: 0.5 },
    { travel: 1, show: 1, band: 1, edge: 0, ground: 0 },
  ]);
});

// A phone 412 wide: the bar's title between x 64 and 348, its row from 40 to 96.
const TRIP: TripMeasures = {
  band: frame(0, 0, 412, 296),
  emoji: frame(20, 110, 64, 64),
  name: frame(20, 190, 210, 34),
  copy: null,
  ring: frame(312, 120, 80, 80),
  bar: { region: frame(64, 40, 284, 56), title: frame(146, 56, 120, 24) },
  top: 40,
  row: 56,
};
const TRIP_CONSTANTS = {
  nameScale: 0.5,
  emojiScale: 0.5,
  gap: 12,
  line: 34,
  ringBar: 32,
  ringCentre: 378,
};
/**
 * Mostly distances that the band's edge travels, except `chipScale`, `cover` and `numeralRaise`,
 * which are a scale, an opacity and an offset.
 */
const FADES: TripFades = {
  name: 30,
  chip: 84,
  chipScale: 0.18,
  line: 24,
  aside: 26,
  sub: 70,
  coverFrom: 20,
  coverTo: 110,
  cover: 0.16,
  numeralRaise: 8,
  recentre: 70,
  hairline: 30,
};

test('folded, the trip stands in the bar: emoji before the title, name on it, ring at its slot', () => {
  const geometry = tripGeometry(TRIP, TRIP_CONSTANTS);
  const pose = tripPose(geometry, 1, false, FADES);
  // Scaling about the middle leaves a piece's centre in place, so adding the shift to the centre
  // is enough.
  const centre = ({ x, y, width, height }: Frame, at: { x: number; y: number }) => [
    x + width / 2 + at.x,
    y + height / 2 + at.y,
  ];
  // No leading box is given, so the place is counted back from the title: the gap of 12, then half
  // of the 32 wide emoji. 68 is the bar's middle, 40 + 56 / 2.
  expect(centre(TRIP.emoji, pose.emoji)).toEqual([146 - 12 - 16, 68]);
  expect(centre(TRIP.ring, pose.ring)).toEqual([378, 68]);
  expect(pose.ring.scale * TRIP.ring.width).toBe(32);
  // The name shrinks about its top left corner.
  expect(TRIP.name.x + pose.name.x + (210 * 0.5) / 2).toBe(206);
  // 206 above and 68 here are the middle of the bar's title, 146 + 120 / 2 and 56 + 24 / 2.
  expect(TRIP.name.y + pose.name.y + (34 * 0.5) / 2).toBe(68);
  expect(pose).toMatchObject({ bandHeight: 96, nameOpacity: 1, copyOpacity: 0, hairline: { opacity: 1 } });
});

test.each([
  // The bar leaves 284 - 32 - 12 for the name, which is twice as large in the band.
  ['just fits', frame(20, 190, 480.5, 34), false],
  ['is too wide', frame(20, 190, 480.6, 34), true],
  ['wraps', frame(20, 190, 100, 52), true],
])('a name that %s', (_how, name, long) => {
  // The room is 240, or 480 at the big size; a tolerance of 0.5 still lets 480.5 pass. The last
  // name is narrow but 52 high, more than 1.5 lines of 34.
  expect(tripGeometry({ ...TRIP, name }, TRIP_CONSTANTS).long).toBe(long);
});

test('the pieces of the trip go one after another as the band rises', () => {
  const geometry = tripGeometry(TRIP, TRIP_CONSTANTS);
  const after = (travel: number) => tripPose(geometry, travel / 200, false, FADES);
  expect([23, 24].map((travel) => after(travel).line > 0)).toEqual([true, false]);
  expect([25, 26].map((travel) => after(travel).aside > 0)).toEqual([true, false]);
  expect([69, 70].map((travel) => after(travel).sub > 0)).toEqual([true, false]);
  expect(after(84).chip).toEqual({ opacity: 0, scale: expect.closeTo(0.18) });
  // 65 is halfway from 20 to 110, hence half of 0.16.
  expect([20, 65, 110].map((travel) => after(travel).cover)).toEqual([
    0.16,
    expect.closeTo(0.08),
    expect.closeTo(0),
  ]);
  expect([0, 35, 70].map((travel) => after(travel).numeralY)).toEqual([-8, -4, expect.closeTo(0)]);
  // The hairline appears in the last 30 of the 200, so 185 is halfway.
  expect([170, 185].map((travel) => after(travel).hairline.opacity)).toEqual([0, expect.closeTo(0.5)]);
});

const LEDGER = {
  ...TRIP,
  face: frame(174, 110, 64, 64),
  name: frame(20, 190, 372, 68),
  balance: frame(20, 240, 372, 30),
};
const LEDGER_CONSTANTS = { faceScale: 28 / 64, nameScale: 0.5, gap: 8, line: 34 };

test("a friend's long name folds by its copy, whose middle stands in the title's", () => {
  // The copy's frame counts from the name piece, not from the screen, which is why its 40 is
  // scaled along with the name below.
  const withCopy = { ...LEDGER, copy: frame(40, 5, 300, 30) };
  const { name, long } = ledgerGeometry(withCopy, LEDGER_CONSTANTS);
  // Two lines, 68 high, make the name long although 372 would fit by width.
  expect(long).toBe(true);
  expect(LEDGER.name.x + name.dx + (40 + 300 / 2) * 0.5).toBe(206);

  // Until the copy has been drawn, the whole name stands for it.
  const { name: guess } = ledgerGeometry(LEDGER, LEDGER_CONSTANTS);
  expect(LEDGER.name.x + guess.dx + (372 / 2) * 0.5).toBe(206);
});

test('the rising band covers the balance from below', () => {
  const geometry = ledgerGeometry(LEDGER, LEDGER_CONSTANTS);
  const cut = (travel: number) => ledgerPose(geometry, travel / 200, false, 30).balance;
  // The balance ends at 270 and the band at 296, so the first 26 cover nothing; at 36 it is cut by
  // 10, and the cut stops at its height of 30.
  expect([26, 36, 200].map((travel) => cut(travel).cut)).toEqual([0, 10, 30]);
  expect([0, 41].map((travel) => cut(travel).opacity)).toEqual([1, expect.closeTo(0)]);
  // Under reduced motion the balance fades with progress and is never cut here.
  expect(ledgerPose(geometry, 0.6, true, 30).balance).toEqual({ opacity: 0.4, cut: 0 });

  const none = ledgerGeometry({ ...LEDGER, balance: null }, LEDGER_CONSTANTS);
  // A ledger without a balance is allowed and has nothing to cut.
  expect(ledgerPose(none, 1, false, 30).balance.cut).toBe(0);
});

test.each([
  [800, 150, 0, 500, 0],
  [800, 150, 0, 700, 250],
  [800, 150, 60, 1000, 60],
  [0, 150, 60, 1000, 0],
])('a viewport of %i, a way of %i, a banner of %i and %i of lines leave %i of room', (...args) => {
  const [viewport, distance, banner, content, room] = args;
  // 700 of lines get 250, which fills 800 + 150; 500 get nothing, and 1000 already pass that sum,
  // so the banner's 60 remains. A viewport of 0 gives 0 even with a banner.
  expect(ledgerListSpacer(viewport, distance, banner, content)).toBe(room);
});
