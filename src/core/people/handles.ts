import { seededRandom } from '@/money/seeded-random';
import { normaliseUsername, USERNAME_MAX, USERNAME_MIN } from './usernames';

// What the phone itself can say of a username while it is typed, and the ones it proposes.

export const cleanHandle = normaliseUsername;

type HandleVerdict = 'ok' | 'short' | 'long' | 'invalid' | 'reserved';

/** Never proposed. The backend has the last word on what may be taken. */
const RESERVED_HANDLES: ReadonlySet<string> = new Set(
  (
    'hovi hoviapp admin administrator root support help orvik orvikstudio official team staff mod moderator ' +
    'system null undefined anonymous deleted former me you user users profile profiles settings join invite ' +
    'friend friends house trip travel privacy terms legal security api www mail news offers inbox login signin ' +
    'signup register test testing everyone all nobody someone'
  ).split(' '),
);

export function localHandleVerdict(text: string): HandleVerdict {
  const handle = cleanHandle(text);
  if (handle.length < USERNAME_MIN) return 'short';
  if (handle.length > USERNAME_MAX) return 'long';
  if (/[^a-z0-9_]/.test(handle)) return 'invalid';
  return RESERVED_HANDLES.has(handle) ? 'reserved' : 'ok';
}

const MESSAGES: Partial<Record<HandleVerdict, string>> = {
  short: `At least ${USERNAME_MIN} characters.`,
  long: `${USERNAME_MAX} characters at most.`,
  invalid: 'Letters, numbers and underscores only.',
  reserved: 'That one’s reserved. Try another.',
};
export const localHandleMessage = (verdict: HandleVerdict) => MESSAGES[verdict] ?? null;

// Suggestions pick from these by place: another order would change them.
const ADJECTIVES = 'sunny lucky cosy tidy jolly zesty mellow breezy chilli mango'.split(' ');
const NOUNS = 'gecko wombat kettle lantern momo chai possum magpie quokka teapot'.split(' ');
const PAIR_PASSES = 40;

/** What the suggestions for a name are built on: its first word in plain letters. */
const handleStem = (name: string) =>
  name
    .trim()
    .split(/\s+/)[0]!
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9_]/g, '')
    .slice(0, USERNAME_MAX);

/** Usernames for somebody of this name; the same seed gives the same ones. Nobody has asked whether they are free. */
export function suggestHandles(name: string, seed: number, count = 6): string[] {
  const { whole, pick } = seededRandom(seed);
  const handles: string[] = [];
  const offer = (handle: string) => {
    if (handles.length < count && localHandleVerdict(handle) === 'ok' && !handles.includes(handle)) {
      handles.push(handle);
    }
  };

  const stem = handleStem(name);
  if (stem) {
    const ending = (end: string) => offer(stem.slice(0, USERNAME_MAX - end.length) + end);
    offer(stem);
    ending(`_${whole(10, 99)}`);
    ending(`_${pick(NOUNS)}`);
    offer(`${pick(ADJECTIVES)}_${stem}`.slice(0, USERNAME_MAX));
    ending(`${whole(100, 999)}`);
  }
  for (let pass = 0; pass < PAIR_PASSES && handles.length < count; pass++) {
    offer(`${pick(ADJECTIVES)}_${pick(NOUNS)}`);
  }
  return handles;
}
