export type NameOf = (userId: string) => string;

/** Nobody is me while nobody is signed in. */
export function isMe(userId: string, me: string | null | undefined): boolean {
  return !!me && userId === me;
}

/** At the start of a phrase, or alone. */
export function personLabel(userId: string, me: string | null | undefined, nameOf: NameOf): string {
  return isMe(userId, me) ? 'You' : nameOf(userId);
}

/** Inside a sentence. */
export function personInSentence(userId: string, me: string | null | undefined, nameOf: NameOf): string {
  return isMe(userId, me) ? 'you' : nameOf(userId);
}

export function youNamer(me: string | null | undefined, nameOf: NameOf): NameOf {
  return (userId) => personLabel(userId, me, nameOf);
}

/** What the backend calls everybody who has deleted their account. */
export const FORMER_HOUSEMATE = 'Former housemate';
/** The same on a trip. */
export const FORMER_TRAVELLER = 'Former traveller';

/** A name that the backend gives, as a trip says it. */
export const nameOnTrip = <Name extends string | null | undefined>(name: Name) =>
  name === FORMER_HOUSEMATE ? FORMER_TRAVELLER : name;

/** Names that tell nothing when they are cut: seats differ only in their number, and a deleted account has no other. */
export function firstNameOf(name: string): string {
  return /^\s*(Seat \d+|Former housemate|Hovi member|\S+)/.exec(name)?.[1] ?? name;
}

/** The same, or the fallback when there is no name. */
export function firstNameOr<Fallback extends string | null | undefined>(
  name: string | null | undefined,
  fallback: Fallback,
): string | Fallback {
  return firstNameOf(name ?? '').trim() || fallback;
}

/** `username` is that of an account; whoever is kept by name has none. */
export type Named = { id: string; name?: string | null; username?: string | null };

/**
 * What some people are called among each other, by id: their first name, and where two share it, as much more as tells
 * them apart. Notifications are worded by the same rule, which the database has as `short_names`.
 */
export const shortNames = (people: readonly Named[]) => toldApart(people, shortForms);

/** Their whole names; where two have the same, with the username. */
export const fullNames = (people: readonly Named[]) => toldApart(people, fullForms);

/** Each person's first form that nobody else has, or the last. */
function toldApart(
  people: readonly Named[],
  formsOf: (person: Named) => string[],
): ReadonlyMap<string, string> {
  const forms = people.map(formsOf);
  const holders = new Map<string, number>();
  const keyOf = (form: string, place: number) => place + form.toLowerCase();
  for (const key of forms.flatMap((own) => own.map(keyOf))) holders.set(key, (holders.get(key) ?? 0) + 1);
  return new Map(
    people.map(({ id }, index) => {
      const own = forms[index]!;
      return [id, own.find((form, place) => holders.get(keyOf(form, place)) === 1) ?? own.at(-1)!];
    }),
  );
}

/** "Jack", "Jack N.", "Jack Nolan" and "@jackn", as far as they are known. */
function shortForms({ name, username }: Named): string[] {
  const whole = name?.trim() ?? '';
  const first = firstNameOf(whole);
  const initial = /\s(\p{L})\S*$/u.exec(whole.slice(first.length))?.[1];
  return [first, initial ? `${first} ${initial}.` : first, whole, username ? `@${username}` : whole];
}

function fullForms({ name, username }: Named): string[] {
  const whole = name?.trim() ?? '';
  return [whole, username ? `${whole} (@${username})` : whole];
}

/** The letters on a face without a photo. */
export function faceInitials(name: string, count = 2): string {
  return initials(name, count).toLocaleUpperCase() || '?';
}

/** Like those on a face, but nothing for a blank name. */
export function initialsOf(name: string): string {
  return initials(name, 2).toUpperCase();
}

function initials(name: string, count: number): string {
  // A username beside the name stands in brackets.
  const words = name.split(/\s+/).filter((word) => word && !word.startsWith('('));
  const chosen = count > 1 && words.length > 1 ? [words[0], words.at(-1)] : words.slice(0, 1);
  return chosen.map((word) => [...(word ?? '')][0] ?? '').join('');
}
