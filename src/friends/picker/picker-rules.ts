import type { FoundProfile } from '@/core/people/profiles';

/** Somebody who can be picked at once. */
export type PickerPerson = {
  id: string;
  name: string;
  /** "@username", "Housemate", "Invited …" */
  caption?: string;
  imageUrl: string | null;
  initials?: string;
  /** Invited, and not on Hovi yet. */
  placeholder?: boolean;
};

/** An account found by its username. */
export type FoundPerson = { id: string; name: string; username: string; imageUrl: string | null };

export const foundPerson = ({ id, name, username, avatar_url }: FoundProfile): FoundPerson => ({
  id,
  name: name ?? '',
  username: username ?? '',
  imageUrl: avatar_url,
});

/** What a screen reader says of them: also what else is known where somebody has the same name. */
export function spokenPerson({ id, name, caption }: PickerPerson, people: readonly PickerPerson[]): string {
  const hasNamesake = people.some((other) => other.id !== id && other.name === name);
  return hasNamesake && caption ? `${name}, ${caption}` : name;
}

export type PickerGroup = { title: string; people: PickerPerson[] };

/** What was typed, without the @ in front. */
export const typedName = (query: string) => query.trim().replace(/^@/, '');

/** Recent people and all others, or those who fit what is typed; empty groups are left out. */
export function pickerGroups(
  people: readonly PickerPerson[],
  recents: readonly string[],
  query: string,
): PickerGroup[] {
  const term = typedName(query).toLowerCase();
  const groups = term
    ? [{ title: 'Your people', people: people.filter((person) => fits(person, term)) }]
    : [
        {
          title: 'Recents',
          people: recents.flatMap((id) => people.find((person) => person.id === id) ?? []),
        },
        { title: 'All', people: people.filter(({ id }) => !recents.includes(id)) },
      ];
  return groups.filter((group) => group.people.length > 0);
}

const fits = ({ name, caption }: PickerPerson, term: string) =>
  name.toLowerCase().includes(term) || caption?.toLowerCase().includes(`@${term}`) === true;
