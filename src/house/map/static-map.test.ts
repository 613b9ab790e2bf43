/*
 * Checks the address of the map picture, the shift of its centre and the ends of the fades, all as
 * plain calculations without rendering anything.
 */
import { sideFadeStops, topFadeStops } from './map-fades';
import { focusedCentre, googleStaticMapUrl, SAMPLE_HOME_COORDS } from './static-map';

// An empty module will do, since the stop functions draw nothing.
jest.mock('react-native-svg', () => ({}));
jest.mock('@/platform/backend-address', () => ({ defaultBackendUrl: () => 'http://backend' }));
jest.mock('react-native', () => ({ Platform: { OS: 'android' } }));

const view = { ...SAMPLE_HOME_COORDS, ground: '#F7F7F8', ink: '#161718', dark: false };

// A view of 400 by 260 becomes 640 by 640 · 260 / 400 = 416. At a height of 520 the same sum gives
// 832, which is cut to 640.
test('a map is asked for in the colours of its page, no larger than the vendor draws it', () => {
  const url = new URL(googleStaticMapUrl({ ...view, width: 400, height: 260 }, {}, 'a key')!);
  expect(url.pathname).toBe('/maps/api/staticmap');
  expect(Object.fromEntries(url.searchParams)).toMatchObject({
    center: '-33.8688,151.2093',
    zoom: '13',
    size: '640x416',
    key: 'a key',
  });
  // The style parameter occurs many times and fromEntries keeps the last one, hence getAll.
  expect(url.searchParams.getAll('style')).toContain('feature:landscape|element:geometry|color:0xF7F7F8');
  const tall = googleStaticMapUrl({ ...view, width: 400, height: 520 }, { zoom: 2 }, 'k')!;
  expect(new URL(tall).searchParams.get('size')).toBe('640x640');
  expect(googleStaticMapUrl({ ...view, width: 1, height: 1 }, {}, '')).toBeNull();
});

test('a home above the middle moves the centre south, by what the picture is enlarged', () => {
  const box = { width: 640, height: 640 };
  expect(focusedCentre(SAMPLE_HOME_COORDS, { ...box, focusY: 320 })).toEqual(SAMPLE_HOME_COORDS);
  const { lat, lng } = focusedCentre(SAMPLE_HOME_COORDS, { ...box, focusY: 120 });
  expect(lng).toBe(SAMPLE_HOME_COORDS.lng);
  // 200 of the 256 · 2^13 pixels around the globe, at this latitude.
  const degrees = ((200 * 360) / (256 * 2 ** 13)) * Math.cos((33.8688 * Math.PI) / 180);
  expect(SAMPLE_HOME_COORDS.lat - lat).toBeCloseTo(degrees, 4);
  // Twice the size enlarges the picture by 2, so 400 view pixels above the middle are again 200
  // map pixels.
  const twice = focusedCentre(SAMPLE_HOME_COORDS, { width: 1280, height: 1280, focusY: 240 });
  expect(twice.lat).toBeCloseTo(lat, 9);
});

test('fades end in nothing', () => {
  const top = topFadeStops().map(({ opacity }) => opacity);
  // The last computed stop is (1/24)³, which rounds to 0 at three digits, so two zeros end the
  // list.
  expect([top.length, ...top.slice(0, 4), ...top.slice(-2)]).toEqual([25, 1, 0.88, 0.77, 0.67, 0, 0]);
  expect(sideFadeStops().slice(-2)).toEqual([
    { offset: 0.96429, opacity: 0 },
    { offset: 1, opacity: 0 },
  ]);
});
