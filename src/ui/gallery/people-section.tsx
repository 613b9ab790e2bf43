/*
 * Shows avatars in their forms: drawn figures, letters, photos, busy and placeholder states, and
 * stacks. One list of names feeds the drawn figures, the letters and the first stack, so the same
 * person can be compared across them. The photo is an inline data address, which keeps the loaded
 * state independent of a network.
 */
import { Avatar, AvatarStack, colors, Row, Screen, space } from '@/ui';
import { Stagger } from '../base/fade-in';
import { PHOTO } from './photo';
import { Specimen } from './specimen';

/**
 * The names are React keys too, so they must differ. Among them are a long one, one with a space
 * and one with an accent.
 */
const NAMES = ['Sam', 'Priya', 'Jonas', 'Aroha', 'Maximiliana', 'Li Wei', 'Zoë', 'Kofi'];

export function PeopleSection() {
  // The letters are the first two characters in capitals, not the initials of each word: "Li Wei"
  // gives "LI" and "Zoë" gives "ZO". The image path with no such photo is there to show what an
  // avatar does when its picture fails to load. The first stack takes the first five names, Sam to
  // Maximiliana.
  return (
    <Screen topInset>
      <Specimen title="Drawn figures" row>
        <Stagger>
          {NAMES.map((name) => (
            <Avatar key={name} name={name} size="lg" />
          ))}
        </Stagger>
      </Specimen>
      <Specimen title="Letters" row>
        {NAMES.map((name) => (
          <Avatar key={name} name={name} initials={name.slice(0, 2).toUpperCase()} size="md" />
        ))}
        <Avatar name="Sam" initials="SO" size="lg" />
        <Avatar name="Sam" initials="SO" />
        <Avatar name="Sam" initials="S" size="xs" />
        <Avatar name="Sam" initials="SO" size="md" outline />
        <Avatar name="Sam" initials="SO" size="md" ink={colors.positive} />
      </Specimen>
      <Specimen title="Photos, loading and held places" row>
        <Avatar name="Sam" imageUrl={PHOTO} size="lg" />
        <Avatar name="Sam" imageUrl={PHOTO} size="md" ringColor={colors.accent} />
        <Avatar name="Sam" imageUrl="/no-such-photo.jpg" size="md" />
        <Avatar name="Sam" busy size="md" />
        <Avatar name="Room 4" placeholder size="md" />
        <Avatar name="Room 4" placeholder />
      </Specimen>
      <Specimen title="Together">
        <Row style={{ gap: space[6] }}>
          <AvatarStack people={NAMES.slice(0, 5).map((name) => ({ name }))} />
          <AvatarStack
            size="sm"
            people={[{ name: 'Sam', avatarUrl: PHOTO }, { name: 'Zoë' }, { name: 'Kofi' }]}
          />
        </Row>
      </Specimen>
    </Screen>
  );
}
