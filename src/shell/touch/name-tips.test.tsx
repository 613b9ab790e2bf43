/*
 * Drives the name tips without a screen. The tips get a recorder instead of a real bubble and a
 * queue instead of real measuring, so a test decides when measured places arrive and can act
 * before they do. The placing of the bubble is checked separately as plain arithmetic.
 */
import type { View } from 'react-native';
import { createNameTips } from './name-tip-host';
import { placeBubble, type Rect } from './place-bubble';

jest.mock('@/platform/haptics', () => ({ hapticSelect: jest.fn() }));

/** Faces at these places; measures arrive when `deliver` is called. */
function row(places: Record<string, Rect>) {
  const shown: (string | null)[] = [];
  const measures: (() => void)[] = [];
  const refs = new Map<unknown, Rect>();
  const tips = createNameTips(
    (tip) => shown.push(tip && `${tip.text} at ${tip.rect.x}`),
    (ref, done) => measures.push(() => done(refs.get(ref) ?? null)),
  );
  for (const [text, rect] of Object.entries(places)) {
    const ref = { current: {} as View };
    refs.set(ref, rect);
    tips.register({ id: text, text, ref });
  }
  const deliver = () => {
    // Taking the queue out first runs each measure once; any queued meanwhile wait for the next
    // delivery.
    for (const measure of measures.splice(0)) measure();
  };
  return { tips, shown, deliver };
}

const face = (x: number, y = 100): Rect => ({ x, y, width: 30, height: 30 });
/**
 * The face's corner is at 25 − 5 = 20 by the touch but measured at 10, so 10 is added to every x
 * shown.
 */
const touch = { x: 5, y: 5, absoluteX: 25, absoluteY: 105 };

test('the name follows the finger along its row, and goes with it', () => {
  const { tips, shown, deliver } = row({ Ada: face(10), Bo: face(50), Cy: face(50, 200) });
  tips.open('Ada', touch);
  tips.move('Ada', 45, 5);
  expect(shown).toEqual([]);
  deliver();
  tips.move('Ada', 45, 5);
  // The finger is at y 205, 90 from the row's middle at 115 and so beyond the 30 allowed; Cy is
  // there but in another row.
  tips.move('Ada', 45, 105);
  tips.move('Ada', 5, 5);
  tips.close();
  // The touch is reported ten points beside the measured place.
  expect(shown).toEqual(['Ada at 20', 'Bo at 60', 'Ada at 20', null]);
});

test('a measure that comes after the finger has left shows nothing', () => {
  const { tips, shown, deliver } = row({ Ada: face(10) });
  tips.open('Ada', touch);
  tips.close();
  tips.open('nobody', touch);
  deliver();
  expect(shown).toEqual([null]);
});

test.each([
  ['above the face', face(100), { left: 85, top: 74 }],
  ['below at the top of the screen', face(100, 30), { left: 85, top: 66 }],
  ['clear of the left side', face(0), { left: 8, top: 74 }],
  ['clear of the right side', face(340), { left: 292, top: 74 }],
])('the bubble stands %s', (_, rect, place) => {
  // Centred is 100 + 15 − 30 = 85, and above is 100 − 6 − 20 = 74. A face at y 30 would give 4,
  // less than 24 + 8, so the bubble goes below at 66.
  expect(placeBubble(rect, { width: 60, height: 20 }, { width: 360, top: 24 })).toEqual(place);
});
