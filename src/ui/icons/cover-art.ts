/** The kinds of trip that a cover can show, in the order of the pickers. */
export const TRIP_COVER_KEYS = [
  'mountains',
  'beach',
  'road',
  'flight',
  'camping',
  'snow',
  'city',
  'food',
] as const;
export type TripCoverKey = (typeof TRIP_COVER_KEYS)[number];

/** Of a new trip. */
export const DEFAULT_TRIP_COVER: TripCoverKey = 'mountains';
/** Of a trip whose cover is missing or unknown. */
const FALLBACK_TRIP_COVER: TripCoverKey = 'flight';

type CoverArt = {
  name: string;
  emoji: string;
  /** A line drawing on a grid of 24 units. */
  path: string;
};

export const TRIP_COVER_ART: Record<TripCoverKey, CoverArt> = {
  mountains: {
    name: 'Mountains',
    emoji: '🏔️',
    path: 'M3 20 9 10l4 6 2.5-3.5L21 20Z M7.2 13l1.3 1 1.1-1 1.3 1',
  },
  beach: {
    name: 'Beach',
    emoji: '🏝️',
    path: 'M4 20h16 M12 20c-.9-3.6-.9-7.3 0-11 M12 9c-2.3-1.8-5.2-1.3-7 1.5 M12 9c2.3-1.8 5.2-1.3 7 1.5 M12 9c.2-2.5 1.7-4.3 4.3-4.8',
  },
  road: {
    name: 'Road trip',
    emoji: '🚗',
    path: 'M4 16v-4l3-5h10l3 5v4Z M6.5 16v2.5 M17.5 16v2.5 M7.5 12.5h.01 M16.5 12.5h.01',
  },
  flight: {
    name: 'Flight',
    emoji: '✈️',
    path: 'M14.6 6.7 18 3.6c1-.9 2.2-1 2.7-.4.5.6.3 1.8-.6 2.7l-3.2 3.4 2.1 8.9-1.9 1.7-3.8-7.2-3.6 3.5.3 2.9-1.4 1.4-1.9-3.7L3 14.9l1.4-1.4 2.9.3 3.5-3.6-7.2-3.8 1.7-1.9Z',
  },
  camping: {
    name: 'Camping',
    emoji: '🏕️',
    path: 'M2.5 20h19 M12 4 4 20 M12 4l8 16 M12 13l-3 7 M12 13l3 7',
  },
  snow: {
    name: 'Snow',
    emoji: '🎿',
    path: 'M12 3v18 M4.2 7.5l15.6 9 M19.8 7.5l-15.6 9 M9.5 4.5 12 7l2.5-2.5 M9.5 19.5 12 17l2.5 2.5',
  },
  city: {
    name: 'City',
    emoji: '🏙️',
    path: 'M2.5 20h19 M4 20V9h5 M9 20V4h6v16 M15 12h5v8',
  },
  food: {
    name: 'Food',
    emoji: '🍜',
    path: 'M3 12h18a9 9 0 0 1-18 0Z M9.5 9c-1-1.1 1-2.2 0-3.3s1-1.7 0-2.7 M14.5 9c-1-1.1 1-2.2 0-3.3s1-1.7 0-2.7',
  },
};

/** Emoji that stand for each cover, without the sign that asks for their coloured form. */
const EMOJI: Record<TripCoverKey, string> = {
  mountains: '🏔⛰🗻🌄🥾🧗',
  beach: '🏝🏖🌴🌊🏄🐚☀',
  road: '🚗🚙🚐🛣🏍🚌🚘',
  flight: '✈🧳🛫🛬🌍🌏🌎🗺',
  camping: '🏕🛶⛺🔥🎣🌲🌳',
  snow: '🎿⛷🏂❄☃⛄',
  city: '🎡🏙🌆🌃🏛🗼🗽🏰🎢',
  food: '🍜🍕🍣🍔🍷🍽🥘🍻🍺🍝🥟',
};
const KEY_OF_EMOJI = new Map(TRIP_COVER_KEYS.flatMap((key) => [...EMOJI[key]].map((emoji) => [emoji, key])));

const isTripCoverKey = (value: unknown): value is TripCoverKey =>
  (TRIP_COVER_KEYS as readonly unknown[]).includes(value);

/** The cover that a stored value, a key or an emoji, stands for. */
export function tripCoverKey(value: string | null | undefined): TripCoverKey {
  const text = value?.trim() ?? '';
  if (isTripCoverKey(text)) return text;
  return KEY_OF_EMOJI.get(text.replaceAll('\uFE0F', '')) ?? FALLBACK_TRIP_COVER;
}

export const tripCoverEmoji = (value: string | null | undefined) => TRIP_COVER_ART[tripCoverKey(value)].emoji;
