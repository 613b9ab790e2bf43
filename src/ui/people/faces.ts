import { listed } from '@/money/text';
import { rosterInitials } from './roster-initials';

/** One person as the pickers draw them. */
export type PersonFace = {
  id: string;
  name: string;
  imageUrl: string | null;
  /** Unique in the list that the face was made for. */
  initials?: string;
  /** A named spot that no account has claimed. */
  placeholder?: boolean;
  /** What a screen reader says. */
  label: string;
};

const YOU = ', you';

export const faceLabel = (name: string, you: boolean) => (you ? name + YOU : name);

/** What shows while a finger holds the face. */
export const faceTip = ({ name, label }: Pick<PersonFace, 'name' | 'label'>) =>
  label?.endsWith(YOU) ? `${name} · you` : name;

export function namedFaces(
  people: readonly { id: string; name: string; imageUrl: string | null; you: boolean }[],
): PersonFace[] {
  const initials = rosterInitials(people.map(({ id, name }) => ({ id, name: name || '?' })));
  return people.map(({ id, name, imageUrl, you }) => ({
    id,
    name,
    imageUrl,
    initials: initials.get(id),
    label: faceLabel(name, you),
  }));
}

/** The first photo that there is. */
export const personPhoto = (first?: string | null, second?: string | null): string | null =>
  first || second || null;

/** A friend's photo: the linked account's own, else the one that the user gave them. */
export const friendPhoto = (
  friend: { avatar_path: string | null },
  linkedPhoto: string | null | undefined,
  signed: ReadonlyMap<string, string>,
): string | null => personPhoto(linkedPhoto, friend.avatar_path && signed.get(friend.avatar_path));

/** "A", "A & B", "A, B & C" */
export const joinNames = (names: readonly string[]) => listed(names, '&');
