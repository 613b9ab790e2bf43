import { type ReactNode, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { pickerNextLabel } from '@/money/friend-picker';
import { Button, colors, Group, IconTile, Input, ListRow, PAGE_PAD, SheetFoot, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { type AddNew, AddSomeoneSheet } from './add-someone-sheet';
import { CheckBadge } from './check-badge';
import {
  type FoundPerson,
  type PickerGroup,
  type PickerPerson,
  pickerGroups,
  spokenPerson,
} from './picker-rules';

export type PersonPickerProps = {
  /** Everybody who can be picked. */
  people: readonly PickerPerson[];
  /** Those to show first. */
  recents: readonly string[];
  selected: readonly string[];
  onToggle: (id: string) => void;
  /** With 1, a press picks and goes on. */
  maxSelect?: number;
  onNext: () => void;
  query: string;
  onQuery: (text: string) => void;
  /** Accounts that go by what is typed. */
  found?: readonly FoundPerson[];
  onPickFound: (person: FoundPerson) => void;
  /** A search or an addition is on its way. */
  searching?: boolean;
  notice?: string | null;
  /** People can't be added by their name alone. */
  emailRequired: boolean;
  onAddNew: AddNew;
  emptyHint?: string;
};

/** Inside a sheet's scrolling body: chooses people to share money with, and adds new ones on the way. */
export function PersonPicker(props: PersonPickerProps) {
  const {
    people,
    recents,
    selected,
    query,
    onQuery,
    found = [],
    searching = false,
    notice,
    emptyHint,
  } = props;
  const { maxSelect, onToggle, onNext } = props;
  const [adding, setAdding] = useState(false);
  const single = maxSelect === 1;
  /** Large letters make the foot so high that it would hide the people. */
  const addsInList = useLargeLetters() && !single;
  const addRow = <AddRow onPress={() => setAdding(true)} />;

  function press(id: string): void {
    const picked = selected.includes(id);
    if (single) {
      if (!picked) onToggle(id);
      onNext();
    } else if (picked || maxSelect === undefined || selected.length < maxSelect) {
      onToggle(id);
    }
  }

  return (
    <View style={{ paddingHorizontal: PAGE_PAD, paddingBottom: space[4] }}>
      <Input
        placeholder="Name or @username"
        leading="search"
        value={query}
        onChangeText={onQuery}
        onClear={() => onQuery('')}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        containerStyle={{ marginBottom: space[5] }}
      />
      {notice && (
        <Text
          variant="caption"
          color={colors.textMuted}
          aria-live="polite"
          style={{ marginBottom: space[5] }}
        >
          {notice}
        </Text>
      )}
      {pickerGroups(people, recents, query).map((group) => (
        <People
          key={group.title}
          group={group}
          spokenOf={(person) => spokenPerson(person, people)}
          selected={single ? null : selected}
          onPress={press}
        />
      ))}
      {found.length > 0 && <Found people={found} onPress={props.onPickFound} />}
      {searching && <ActivityIndicator color={colors.textMuted} style={{ marginVertical: space[4] }} />}
      {emptyHint && !query.trim() && people.length === 0 && (
        <Text
          variant="caption"
          color={colors.textMuted}
          style={{ marginVertical: space[6], textAlign: 'center' }}
        >
          {emptyHint}
        </Text>
      )}
      {addsInList && addRow}
      <SheetFoot>
        {!addsInList && addRow}
        {!single && <Next count={selected.length} onPress={onNext} />}
      </SheetFoot>
      <AddSomeoneSheet
        visible={adding}
        query={query}
        emailRequired={props.emailRequired}
        onAddNew={props.onAddNew}
        onClose={() => setAdding(false)}
        onAdded={(id) => {
          setAdding(false);
          onQuery('');
          if (single || !selected.includes(id)) onToggle(id);
          if (single) onNext();
        }}
      />
    </View>
  );
}

type PeopleProps = {
  group: PickerGroup;
  spokenOf: (person: PickerPerson) => string;
  /** Null where a press goes on by itself. */
  selected: readonly string[] | null;
  onPress: (id: string) => void;
};

const People = ({ group: { title, people }, spokenOf, selected, onPress }: PeopleProps) => (
  <Group title={title}>
    {people.map((person, index) => {
      const { id, name, caption, ...face } = person;
      const spoken = spokenOf(person);
      const picked = selected?.includes(id) ?? false;
      return (
        <Entering key={id} index={index}>
          <ListRow
            title={name}
            caption={caption}
            avatar={{ id, name, size: 'sm', ...face }}
            singleLine
            first={index === 0}
            onPress={() => onPress(id)}
            right={selected && <CheckBadge on={picked} />}
            accessibilityLabel={picked ? `${spoken}, picked` : spoken}
          />
        </Entering>
      );
    })}
  </Group>
);

type FoundProps = { people: readonly FoundPerson[]; onPress: (person: FoundPerson) => void };

const Found = ({ people, onPress }: FoundProps) => (
  <Group title="On Hovi">
    {people.map((person, index) => {
      const { id, name, username, imageUrl } = person;
      return (
        <Entering key={id} index={index}>
          <ListRow
            title={name || `@${username}`}
            caption={name ? `@${username}` : undefined}
            avatar={{ id, name: name || username, imageUrl, size: 'sm' }}
            singleLine
            first={index === 0}
            onPress={() => onPress(person)}
            right={<Icon name="add" size={20} color={colors.textMuted} />}
          />
        </Entering>
      );
    })}
  </Group>
);

/** Rows come one after another, up to the eighth. */
const Entering = ({ index, children }: { index: number; children: ReactNode }) => (
  <FadeIn delay={Math.min(index, 7) * 30}>{children}</FadeIn>
);

const AddRow = ({ onPress }: { onPress: () => void }) => (
  <Press
    label="Add someone new"
    onPress={onPress}
    style={{ flexDirection: 'row', alignItems: 'center', gap: space[3], paddingBottom: space[3] }}
    pressedStyle={{ opacity: 0.6 }}
  >
    <IconTile icon="person-add-outline" />
    <Text variant="bodyMedium" style={{ flexShrink: 1 }}>
      Add someone new
    </Text>
  </Press>
);

const Next = ({ count, onPress }: { count: number; onPress: () => void }) => (
  <>
    <Button title={pickerNextLabel(count)} disabled={count === 0} onPress={onPress} />
    {count === 0 && (
      <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[2], textAlign: 'center' }}>
        Pick someone to continue
      </Text>
    )}
  </>
);
