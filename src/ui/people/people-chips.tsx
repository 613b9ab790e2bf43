import { View } from 'react-native';
import type { NameOf } from '@/money/person-labels';
import { avatarSize, colors, space } from '../base/tokens';
import { Chip } from '../controls/chip';
import { FaceAvatar } from './face-avatar';
import type { PersonFace } from './faces';

type PeopleChipsProps = {
  people: readonly PersonFace[];
  /** What shows beside each face. */
  labelOf: NameOf;
  selected: readonly string[];
  onToggle: (id: string) => void;
  /** The first chip, which chooses nobody in particular. */
  nobody?: { label: string; onPress: () => void };
  /** They stand on a sunk ground. */
  onSunk?: boolean;
};

/** People to choose among by their names, on as many lines as they need. */
export function PeopleChips({
  people,
  labelOf,
  selected,
  onToggle,
  nobody,
  onSunk = false,
}: PeopleChipsProps) {
  const tone = onSunk ? { bg: colors.card, ink: colors.textMuted } : undefined;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
      {nobody && <Chip {...nobody} icon="people-outline" selected={selected.length === 0} tone={tone} />}
      {people.map((person) => (
        <Chip
          key={person.id}
          label={labelOf(person.id)}
          leading={<FaceAvatar face={person} size={avatarSize.xs + 4} />}
          selected={selected.includes(person.id)}
          onPress={() => onToggle(person.id)}
          tone={tone}
        />
      ))}
    </View>
  );
}
