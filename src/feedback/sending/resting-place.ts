import type { Appearance } from '@/core/feedback-service/appearance';
import type { FloatSpot } from '@/core/feedback-service/launcher-place';
import { control, PAGE_PAD, space } from '@/ui';

const LIFTS = { none: 0, fab: control.fab + space[3], button: control.button + space[3] } as const;
/** What stays free above the highest place. */
const HEAD_ROOM = 56;

type Room = {
  screen: { width: number; height: number };
  insets: { top: number; bottom: number };
  launcher: { width: number; height: number };
  /** What stands in the launcher's corner on this screen. */
  lift: keyof typeof LIFTS;
  /** The height of the buttons or the message box at the bottom of this screen. */
  floor: number;
};

/** How low and how high the launcher may rest, from the bottom of the screen. */
export function restingBounds({ screen, insets, launcher, lift, floor }: Room) {
  const minBottom = Math.max(PAGE_PAD + insets.bottom + LIFTS[lift], floor && floor + space[3]);
  const highest = screen.height - insets.top - PAGE_PAD - launcher.height - HEAD_ROOM;
  return { minBottom, maxBottom: Math.max(minBottom, highest) };
}

/** Where the launcher rests: at the spot where the user dropped it, as far as this screen has room there. */
export function restingPlace(room: Room, spot: FloatSpot | null, position: Appearance['position']) {
  const { minBottom, maxBottom } = restingBounds(room);
  const side = spot?.side ?? (position === 'bottom-left' ? 'left' : 'right');
  return {
    x: sideX(side, room),
    fromBottom: Math.min(Math.max(spot?.fromBottom ?? minBottom, minBottom), maxBottom),
  };
}

const sideX = (side: FloatSpot['side'], { screen, launcher }: Pick<Room, 'screen' | 'launcher'>) =>
  side === 'left' ? PAGE_PAD : screen.width - PAGE_PAD - launcher.width;
