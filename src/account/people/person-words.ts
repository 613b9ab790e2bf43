export type Named = { name?: string | null; username?: string | null };

/** What a row says of a person. */
export function personWords(
  { name, username }: Named,
  details: readonly (string | null | undefined | false)[],
) {
  const known = name?.trim() ?? '';
  const handle = username ? `@${username}` : null;
  const title = known || handle || 'Someone on Hovi';
  return {
    title,
    caption: [known ? handle : null, ...details].filter(Boolean).join(' · '),
    initials: String.fromCodePoint((known || username || title).codePointAt(0)!).toUpperCase(),
  };
}

/** From this many friends on, their list can be put in the order of names. */
export const SORTED_FROM = 8;

const sortKey = ({ name, username }: Named) => (name?.trim() || username || '').toLowerCase();

export const byName = (one: Named, other: Named) => sortKey(one).localeCompare(sortKey(other));
