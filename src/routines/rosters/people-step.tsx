/*
 * Lets the user choose who shares the chore, in one of two forms that follow the draft's mode:
 * seven day circles for each person, or a list that sets the turn order. Nothing is stored here.
 * Each tap makes a new draft with the helpers from the rules and passes it to `onChange`, and the
 * selection shown comes back in through the `draft` prop.
 */
import { View } from 'react-native';
import { WEEKDAYS } from '@/money/dates';
import { Avatar, avatarColor, Card, colors, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { type RosterDraft, withDayToggled, withPersonToggled } from './new-roster-rules';
import { turnLabel } from './roster-dates';
import { TurnOrderList } from './turn-order-list';
import type { TurnPerson } from './turn-row';

type PeopleStepProps = {
  draft: RosterDraft;
  people: readonly TurnPerson[];
  firstNameOf: (userId: string) => string;
  /**
   * Takes the whole draft, not the changed part, so a caller can put it in place of the old one.
   */
  onChange: (draft: RosterDraft) => void;
};

/** Who does the chore: in which order, or on which days. */
export function PeopleStep({ draft, people, firstNameOf, onChange }: PeopleStepProps) {
  // Only `assignments` is edited in this branch and only `order` in the other, so what was chosen
  // in one mode is still there after switching to the other and back. Somebody without an entry
  // yet starts from an empty list.
  if (draft.mode === 'weekdays') {
    return (
      <View style={{ gap: space[4] }}>
        <Text variant="title2" accessibilityRole="header">
          Assign fixed days
        </Text>
        <Card style={{ gap: space[5] }}>
          {people.map((person) => (
            <PersonDays
              key={person.id}
              person={person}
              name={firstNameOf(person.id)}
              days={draft.assignments[person.id] ?? []}
              onToggle={(day) => onChange(withDayToggled(draft, person.id, day))}
            />
          ))}
        </Card>
      </View>
    );
  }
  // Undefined while nobody has been picked, and then the sentence about the first turn is left
  // out.
  const [first] = draft.order;
  return (
    <View style={{ gap: space[4] }}>
      <Text variant="title2" accessibilityRole="header">
        Set the turn order
      </Text>
      <TurnOrderList
        people={people}
        order={draft.order}
        onToggle={(id) => onChange(withPersonToggled(draft, id))}
        onReorder={(order) => onChange({ ...draft, order })}
      />
      {first && (
        <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
          {`${firstNameOf(first)} takes the first turn — ${turnLabel('rotation', draft.cadence)}.`}
        </Text>
      )}
    </View>
  );
}

type PersonDaysProps = {
  /**
   * Its full `name` is what the row shows and what the colour is drawn from.
   */
  person: TurnPerson;
  /** What tells them apart from the others, in short. */
  name: string;
  /**
   * Places in `WEEKDAYS`, counted from Monday as 0: [0, 2] is Monday and Wednesday.
   */
  days: readonly number[];
  onToggle: (day: number) => void;
};

/**
 * Holds no state of its own: a tap reports the day's number, and the circle fills once the new
 * `days` arrive.
 */
function PersonDays({ person, name, days, onToggle }: PersonDaysProps) {
  const pair = avatarColor(person.name);
  return (
    <View style={{ gap: space[3] }}>
      <Row style={{ gap: space[3] }}>
        <Avatar id={person.id} name={person.name} imageUrl={person.avatarUrl} size="sm" />
        <Text variant="bodyStrong" numberOfLines={1} style={{ flex: 1 }}>
          {person.name}
        </Text>
      </Row>
      <Row style={{ justifyContent: 'space-between' }}>
        {WEEKDAYS.map((weekday, day) => {
          // The circle shows one letter, which Tuesday and Thursday share, so the label spells out
          // the day and the person, as in "Tuesday, Ada".
          const selected = days.includes(day);
          return (
            <Press
              key={weekday}
              role="checkbox"
              label={`${weekday}, ${name}`}
              selected={selected}
              onPress={() => onToggle(day)}
              reach={4}
              style={{
                width: 34,
                height: 34,
                borderRadius: radius.full,
                borderWidth: selected ? 0 : 1,
                borderColor: colors.border,
                backgroundColor: selected ? pair.bg : colors.card,
                alignItems: 'center',
                justifyContent: 'center',
              }}
              pressedStyle={{ opacity: 0.6 }}
            >
              <Text variant="captionMedium" color={selected ? pair.fg : colors.textMuted}>
                {weekday.charAt(0)}
              </Text>
            </Press>
          );
        })}
      </Row>
    </View>
  );
}
