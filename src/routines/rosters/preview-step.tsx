/*
 * Shows how the drafted roster would start, before anything is saved. Under the icon, name and
 * rhythm stands a card whose content follows the mode: the first turns with their dates, or a week
 * of seven columns with the people on each day. Everything is worked out from the draft, the
 * people and `today`, so the step changes nothing and needs no callback.
 */
import { useWindowDimensions, View } from 'react-native';
import { WEEKDAY_SHORT, WEEKDAYS, weekdayOf } from '@/money/dates';
import { Avatar, AvatarStack, Card, colors, IconTile, Label, Row, radius, space, Text } from '@/ui';
import { rosterIcon } from '@/ui/icons/roster-icons';
import { firstTurns, type RosterDraft } from './new-roster-rules';
import { cadenceLabel } from './roster-dates';
import type { TurnPerson } from './turn-row';

/** The width of a window whose days have room for two faces each. */
const TWO_FACES_FROM = 400;

type PreviewStepProps = {
  draft: RosterDraft;
  people: readonly TurnPerson[];
  firstNameOf: (userId: string) => string;
  /**
   * The day the preview counts from; the first turn and the highlighted weekday both depend on it.
   */
  today: string;
};

/** How the roster will begin. */
export function PreviewStep(props: PreviewStepProps) {
  const { draft } = props;
  // Decides both the caption and the card. The cadence is named only for a rotation, since fixed
  // days are saved as weekly whatever the draft says.
  const fixedDays = draft.mode === 'weekdays';
  return (
    <View style={{ gap: space[5] }}>
      <View style={{ alignItems: 'center', gap: space[2] }}>
        <IconTile
          icon={rosterIcon(draft.icon)}
          size={54}
          tint={colors.accentInk}
          background={colors.accentWash}
        />
        <Text variant="title2" accessibilityRole="header" style={{ textAlign: 'center' }}>
          {draft.name.trim()}
        </Text>
        <Text variant="caption" color={colors.textMuted}>
          {fixedDays ? 'Fixed days each week' : `${cadenceLabel(draft.cadence)} rotation`}
        </Text>
      </View>
      <Card>{fixedDays ? <WeekAhead {...props} /> : <FirstTurns {...props} />}</Card>
    </View>
  );
}

/**
 * Two people on a weekly rotation give three rows: the first person "This week", the second a week
 * later, then the first again. Five rows are the most, however many take part. As a person can
 * come up twice, the row's key is the label and not the id.
 */
function FirstTurns({ draft, people, firstNameOf, today }: PreviewStepProps) {
  return (
    <>
      <Label text="THE FIRST TURNS" />
      {firstTurns(draft, today).map(({ id, label }, turn) => (
        <Row key={label} style={{ gap: space[3], paddingVertical: space[2] }}>
          <SmallFace person={people.find((person) => person.id === id)} />
          <Text variant="bodyStrong" numberOfLines={1} style={{ flex: 1 }}>
            {firstNameOf(id)}
          </Text>
          <Text variant="caption" color={turn === 0 ? colors.accentInk : colors.textMuted}>
            {label}
          </Text>
        </Row>
      ))}
    </>
  );
}

/**
 * The columns answer who has a day, the list below which days a person has. Both read the same
 * assignments, and nobody's day depends on the date; `today` only picks the letter to highlight.
 */
function WeekAhead({ draft, people, firstNameOf, today }: PreviewStepProps) {
  const { width } = useWindowDimensions();
  // More would reach into the next day's column.
  const faces = width < TWO_FACES_FROM ? 1 : 2;
  // Somebody never given a day has no entry, and somebody whose last day was taken away keeps an
  // empty one. Both come out as an empty list, and the list below leaves them out by its length.
  const daysOf = ({ id }: TurnPerson) => draft.assignments[id] ?? [];
  return (
    <>
      <Label text="THE WEEK AHEAD" />
      <Row style={{ alignItems: 'flex-start', marginBottom: space[3] }}>
        {WEEKDAYS.map((weekday, day) => {
          // With three people on a day, a window 390 wide shows one face and "+2", one 400 wide
          // shows two faces and "+1". A day with nobody gets the ring instead.
          const onDay = people.filter((person) => daysOf(person).includes(day));
          return (
            <View key={weekday} style={{ flex: 1, alignItems: 'center', gap: space[2] }}>
              <Text
                variant="captionMedium"
                color={day === weekdayOf(today) ? colors.accentInk : colors.textFaint}
              >
                {weekday.charAt(0)}
              </Text>
              {onDay.length ? (
                <AvatarStack people={onDay.slice(0, faces)} size="xs" nameOnLongPress />
              ) : (
                <View style={ring} />
              )}
              {onDay.length > faces && (
                <Text variant="caption" color={colors.textMuted}>{`+${onDay.length - faces}`}</Text>
              )}
            </View>
          );
        })}
      </Row>
      {people
        .filter((person) => daysOf(person).length > 0)
        .map((person) => (
          <Row key={person.id} style={{ gap: space[3], paddingVertical: space[2] }}>
            <SmallFace person={person} />
            <Text variant="bodyStrong" numberOfLines={1} style={{ flex: 1 }}>
              {firstNameOf(person.id)}
            </Text>
            <Text variant="caption" color={colors.textMuted}>
              {daysOf(person)
                .map((day) => WEEKDAY_SHORT[day])
                .join(' · ')}
            </Text>
          </Row>
        ))}
    </>
  );
}

/**
 * The person is undefined when an id in the turn order is not among the people given; the face
 * then falls back to a general name.
 */
const SmallFace = ({ person }: { person: TurnPerson | undefined }) => (
  <Avatar id={person?.id} name={person?.name ?? 'Housemate'} imageUrl={person?.avatarUrl} size="sm" />
);

/**
 * Marks a day that nobody has, so that its column does not stay blank.
 */
const ring = {
  width: 22,
  height: 22,
  borderWidth: 1,
  borderColor: colors.border,
  borderRadius: radius.full,
};
