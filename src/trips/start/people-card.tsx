/*
 * Shows the viewer and the people who can come along as a strip of faces to tick, and reports
 * every tap to the parent. The lists of people and invitees belong to the parent; the state kept
 * here is the measured width, whether the search is open, and the text typed into it. The width
 * decides between a spread-out row and a horizontal scroller, and the scroller is the layout that
 * carries the Find button. A username hit goes up through onFound, and its face appears once the
 * parent passes it back in people.
 */
import { useState } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { fullNames, shortNames } from '@/money/person-labels';
import { hapticSelect } from '@/platform/haptics';
import { Avatar, Card, colors, Input, iconSize, Row, radius, space, Text } from '@/ui';
import { nameLines, shortNameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { whoLabel } from '../date-words';
import type { StampPerson } from './trip-stamp';
import { useUsernameSearch } from './use-people-to-invite';

const FACE = 46;
/**
 * The width of one face and also the unit of the overflow sum in PeopleCard, so the two must
 * change together.
 */
const SLOT = 50;
const BADGE = 20;

type PeopleCardProps = {
  me: StampPerson;
  /** Friends first, then those found by username. */
  people: readonly StampPerson[];
  invited: readonly StampPerson[];
  /**
   * Called for ticking and unticking alike; the parent works out which one it is from its own
   * list.
   */
  onToggle: (person: StampPerson) => void;
  onFound: (person: StampPerson) => void;
};

/** Who comes along. */
export function PeopleCard({ me, people, invited, onToggle, onFound }: PeopleCardProps) {
  const { width: windowWidth } = useWindowDimensions();
  // A first guess from the window, used until onLayout reports the real width. On a 390-wide
  // window it starts at 322, which spares most screens a switch of layout after the first frame.
  const [width, setWidth] = useState(windowWidth - 68);
  const [searching, setSearching] = useState(false);
  // Counts the viewer plus everybody else, without the gaps. At a width of 322, five people need 6
  // × 50 = 300 and stay in a row, while six need 350 and scroll. With nobody to show it is false
  // at any width.
  const scrolls = people.length > 0 && (1 + people.length) * SLOT > width;
  const names = shortNames(people);
  const spokenNames = fullNames(people);
  // Matches by id, so a person counts as ticked even when the two lists hold different objects for
  // them.
  const ticked = new Set(invited.map(({ id }) => id));

  // Built once and placed in whichever layout applies. The viewer's own face gets no onPress,
  // which makes Face draw it as plain content and not as a checkbox.
  const faces = (
    <>
      <Face person={me} name="You" me />
      {people.map((person) => (
        <Face
          key={person.id}
          person={person}
          name={names.get(person.id) || 'Someone'}
          spokenName={spokenNames.get(person.id)}
          ticked={ticked.has(person.id)}
          onPress={() => onToggle(person)}
        />
      ))}
    </>
  );
  return (
    <Card pad="compact" style={{ marginBottom: 0, gap: space[3] }}>
      <Row style={{ justifyContent: 'space-between', gap: space[2] }}>
        <Text variant="micro" color={colors.textMuted} accessibilityRole="header">
          Who’s coming
        </Text>
        {people.length > 0 && (
          <Text variant="caption" color={colors.tripAccent}>
            {whoLabel(invited.length)}
          </Text>
        )}
      </Row>
      <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        {scrolls ? (
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={{ gap: space[2] }}
          >
            {faces}
            <FindButton open={searching} onPress={() => setSearching(!searching)} />
          </ScrollView>
        ) : (
          <Row
            style={{
              justifyContent: people.length ? 'space-between' : 'flex-start',
              alignItems: 'flex-start',
            }}
          >
            {faces}
          </Row>
        )}
      </View>
      {scrolls && searching && (
        <Search
          known={new Set([me.id, ...people.map(({ id }) => id)])}
          onFound={(person) => {
            hapticSelect();
            onFound(person);
            // Closing unmounts Search and drops its typed text, so the next opening starts empty.
            setSearching(false);
          }}
        />
      )}
      <Row style={{ gap: space[2] }}>
        <Icon name="link-outline" size={iconSize.sm} color={colors.textMuted} />
        <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
          Not on Hovi yet? Send them the link once it’s made.
        </Text>
      </Row>
    </Card>
  );
}

type FaceProps = {
  person: StampPerson;
  /** What shows below the face. */
  name: string;
  /**
   * Read out in place of the name below the face, which may be shortened.
   */
  spokenName?: string;
  me?: boolean;
  ticked?: boolean;
  onPress?: () => void;
};

/**
 * The look is shared by both forms of a face; onPress decides which wrapper goes round it. The
 * ring colour puts me before ticked, and the viewer's face has no badge because there is nothing
 * to tick.
 */
function Face({ person, name, spokenName, me = false, ticked = false, onPress }: FaceProps) {
  const look = (
    <>
      <View>
        <Avatar
          id={person.id}
          name={person.name}
          imageUrl={person.avatarUrl}
          size={FACE}
          ringColor={me ? colors.accent : ticked ? colors.tripAccent : colors.card}
        />
        {!me && (
          <View
            style={{
              position: 'absolute',
              right: -4,
              bottom: -4,
              width: BADGE,
              height: BADGE,
              alignItems: 'center',
              justifyContent: 'center',
              borderRadius: BADGE / 2,
              backgroundColor: ticked ? colors.tripAccent : colors.card,
            }}
          >
            <Icon
              name={ticked ? 'checkmark' : 'add'}
              size={14}
              color={ticked ? colors.onInk : colors.textMuted}
            />
          </View>
        )}
      </View>
      <Text
        variant="caption"
        color={me || ticked ? colors.text : colors.textMuted}
        numberOfLines={shortNameLines(name)}
        style={{ maxWidth: 58, textAlign: 'center' }}
      >
        {name}
      </Text>
    </>
  );
  const style = { width: SLOT, alignItems: 'center', gap: space[1] } as const;
  // This branch is labelled "You" whatever name was passed, so leave onPress out for the viewer's
  // face alone.
  if (!onPress) {
    return (
      <View accessible aria-label="You" style={style}>
        {look}
      </View>
    );
  }
  return (
    <Press
      role="checkbox"
      label={spokenName || 'Someone'}
      selected={ticked}
      onPress={() => {
        hapticSelect();
        onPress();
      }}
      style={style}
      pressedStyle={{ opacity: 0.7 }}
    >
      {look}
    </Press>
  );
}

/**
 * Takes the same slot width and circle size as a Face, so it lines up as the last item of the
 * strip. It holds no state: the open flag comes from PeopleCard and is also announced through
 * aria-expanded.
 */
const FindButton = ({ open, onPress }: { open: boolean; onPress: () => void }) => (
  <Press
    label="Find by @username"
    aria-expanded={open}
    onPress={onPress}
    style={{ width: SLOT, alignItems: 'center', gap: space[1] }}
    pressedStyle={{ opacity: 0.7 }}
  >
    <View
      style={{
        width: FACE,
        height: FACE,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: FACE / 2,
        backgroundColor: open ? colors.text : colors.sunk,
      }}
    >
      <Icon name="search-outline" size={iconSize.md} color={open ? colors.onInk : colors.text} />
    </View>
    <Text variant="caption" color={colors.textMuted}>
      Find
    </Text>
  </Press>
);

/**
 * The ids in known are left out of the hits, so neither the viewer nor somebody already in the
 * strip is offered again.
 */
type SearchProps = { known: ReadonlySet<string>; onFound: (person: StampPerson) => void };

/**
 * Each keystroke updates text, and useUsernameSearch turns it into at most five people. That hook
 * returns no people while a search is running, so old hits vanish instead of lingering under new
 * text.
 */
function Search({ known, onFound }: SearchProps) {
  const [text, setText] = useState('');
  const { people, nobody } = useUsernameSearch(text, known);
  // Names are worked out among the hits alone, and the same result serves the visible row and its
  // spoken label.
  const names = fullNames(people);
  return (
    <View style={{ gap: space[2] }}>
      <Input
        accessibilityLabel="Username"
        prefix="@"
        placeholder="username"
        value={text}
        onChangeText={setText}
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
        returnKeyType="search"
        containerStyle={{ marginBottom: 0 }}
      />
      {people.map((person) => (
        <Press
          key={person.id}
          label={`Add ${names.get(person.id)}`}
          onPress={() => onFound(person)}
          style={{
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[3],
            paddingVertical: space[2],
            borderRadius: radius.sm,
          }}
          pressedStyle={{ opacity: 0.6 }}
        >
          <Avatar id={person.id} name={person.name} imageUrl={person.avatarUrl} size="sm" />
          <Text numberOfLines={nameLines()} style={{ flex: 1 }}>
            {names.get(person.id)}
          </Text>
          <Icon name="add" size={iconSize.md} color={colors.textMuted} />
        </Press>
      ))}
      {nobody && (
        <Text variant="caption" color={colors.textMuted} aria-live="polite">
          Nobody on Hovi by that @username.
        </Text>
      )}
    </View>
  );
}
