type Named = { id: string; name: string };

/** Letters for the faces of one list, short and no two alike, by id. */
export function rosterInitials(people: readonly Named[]): Map<string, string> {
  const entries = people.map(({ id, name }) => ({ id, candidates: candidatesFor(name), at: 0 }));
  const current = (entry: (typeof entries)[number]) => entry.candidates[entry.at]!;

  // All who clash move on together, until nobody can any more.
  for (let moved = true; moved; ) {
    const holders = countBy(entries.map(current));
    const clashing = entries.filter(
      (entry) => holders.get(current(entry))! > 1 && entry.at < entry.candidates.length - 1,
    );
    for (const entry of clashing) entry.at += 1;
    moved = clashing.length > 0;
  }

  const used = new Map<string, number>();
  return new Map(
    entries.map((entry) => {
      const letters = current(entry);
      const nth = (used.get(letters) ?? 0) + 1;
      used.set(letters, nth);
      return [entry.id, nth === 1 ? letters : `${letters}${nth}`];
    }),
  );
}

/** From the shortest to the one that tells most. */
function candidatesFor(name: string): string[] {
  // The seats that a new house keeps for its people.
  const seat = /^Seat (\d+)$/.exec(name);
  if (seat) return [`S${seat[1]}`];
  const words = name
    .trim()
    .split(/\s+/)
    .map((word) => word.match(/\p{L}/gu) ?? [])
    .filter((letters) => letters.length > 0);
  const [first] = words;
  if (!first) return ['?'];
  const [initial, ...rest] = first;
  const second =
    words.length > 1 ? words.at(-1)![0] : (rest.find((letter) => !/[aeiou]/i.test(letter)) ?? rest[0]);
  return [initial!, initial + (second ?? ''), first.slice(0, 2).join('')].map((letters) =>
    letters.toLocaleUpperCase(),
  );
}

function countBy(texts: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + 1);
  return counts;
}
