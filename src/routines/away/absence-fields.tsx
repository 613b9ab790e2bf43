/*
 * Draws the fields for who is away and the first and last day. The parent owns the person and both
 * dates, and every change goes up through its callbacks. Kept here are only which date wheel is
 * open and the last end that was chosen, so that the "not sure" switch can be turned off again
 * without losing that date. A missing end means that nobody knows yet.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { faceMaker } from '@/core/groups/member-faces';
import type { GroupMemberRecord } from '@/core/records';
import { prettyDate, todayStr } from '@/money/dates';
import { colors, ErrorText, Row, radius, space, Text, Toggle } from '@/ui';
import { DateWheels, pickerDateLabel, untilAfter } from '@/ui/days';
import { FACE_MARGIN, PeoplePicker } from '@/ui/people';
import { DateTile } from './date-tile';

type AbsenceFieldsProps = {
  members: readonly GroupMemberRecord[];
  viewerId: string;
  /** Admins choose who is away; everybody else logs their own days. */
  isAdmin: boolean;
  personId: string;
  onPerson: (id: string) => void;
  awayStart: string;
  /** Null: nobody knows yet. */
  awayEnd: string | null;
  onStart: (day: string) => void;
  onEnd: (day: string | null) => void;
  /** The earliest first day. */
  minimumDate?: string;
  /** The last of the days that are settled and stay as they are. */
  lockedPrefixEnd?: string | null;
  untilError?: string | null;
};

/** Who is away, and from when until when. */
export function AbsenceFields(props: AbsenceFieldsProps) {
  const { members, viewerId, isAdmin, personId, awayStart, awayEnd, onStart, lockedPrefixEnd } = props;
  // One value for both wheels, so opening one closes the other.
  const [picking, setPicking] = useState<'from' | 'until' | null>(null);
  // Outlives `awayEnd`, which turns null once the switch is on.
  const [lastChosen, setLastChosen] = useState(awayEnd);
  const today = todayStr();
  const faceOf = faceMaker(members, viewerId, 'Housemate');
  // The end to propose when there is none: worked out from the start and the last chosen end, or
  // else the start day itself, which makes one day away.
  const defaultEnd = untilAfter(awayStart, lastChosen) ?? awayStart;
  const unsure = personId === viewerId ? 'Not sure when I’m back' : 'Not sure when they’re back';

  // Each change of the end goes through here. Null is passed on but not remembered, or there would
  // be no date to return to.
  function end(day: string | null): void {
    if (day !== null) setLastChosen(day);
    props.onEnd(day);
  }
  // A second tap on the open tile closes its wheel.
  const toggle = (which: 'from' | 'until') => setPicking(picking === which ? null : which);

  return (
    <View style={{ gap: space[3] }}>
      {lockedPrefixEnd && (
        <View style={{ padding: space[3], borderRadius: radius.md, backgroundColor: colors.sunk }}>
          <Text variant="caption" color={colors.textMuted}>
            {`Dates through ${prettyDate(lockedPrefixEnd)} are already settled and will stay unchanged. `}
            You’re editing only the remaining days.
          </Text>
        </View>
      )}
      <Text variant="caption" color={colors.textMuted}>
        Who’s away
      </Text>
      <View style={{ marginLeft: -FACE_MARGIN }}>
        <PeoplePicker
          people={isAdmin ? members.map(({ user_id }) => faceOf(user_id)) : [faceOf(personId)]}
          selected={[personId]}
          onToggle={(id) => isAdmin && props.onPerson(id)}
        />
      </View>
      <Row style={{ gap: space[3], alignItems: 'stretch' }}>
        <DateTile
          label="From"
          text={pickerDateLabel(awayStart, today)}
          open={picking === 'from'}
          onPress={() => toggle('from')}
        />
        <DateTile
          label="Until"
          text={awayEnd === null ? 'Not sure' : pickerDateLabel(awayEnd, today)}
          muted={awayEnd === null}
          invalid={Boolean(props.untilError)}
          open={picking === 'until'}
          onPress={() => toggle('until')}
        />
      </Row>
      {props.untilError && <ErrorText>{props.untilError}</ErrorText>}
      {picking === 'from' && (
        <DateWheels
          key="from"
          value={awayStart}
          minimumDate={props.minimumDate}
          onChange={(day) => {
            onStart(day);
            // The end is worked out again from `day`, because `awayStart` still holds the old
            // start until the next render. Without this step, moving the start from 3 to 10 March
            // could leave an end of 5 March before it.
            end(untilAfter(day, awayEnd));
          }}
          onDone={() => setPicking(null)}
        />
      )}
      {picking === 'until' && (
        <DateWheels
          key="until"
          value={awayEnd ?? defaultEnd}
          minimumDate={awayStart}
          onChange={end}
          onDone={() => setPicking(null)}
        />
      )}
      <Row style={{ gap: space[3], justifyContent: 'space-between' }}>
        <Text style={{ flex: 1 }}>{unsure}</Text>
        <Toggle
          label={unsure}
          value={awayEnd === null}
          onValueChange={(on) => {
            // Closes the wheels first, so that no "until" wheel stays open beside "Not sure".
            setPicking(null);
            // Off brings back a date: with 8 March chosen before, the proposal is worked out from
            // the 8th again.
            end(on ? null : defaultEnd);
          }}
        />
      </Row>
    </View>
  );
}
