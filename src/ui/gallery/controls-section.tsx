/*
 * Lays out buttons, fields, chips, people chips, switches and progress bars in their different
 * looks, grouped under titled specimens, so that they can be compared on one screen. Most of them
 * are fixed: their props are written in place and their handlers do nothing. Only the search field
 * and the first two switches answer, through the two pieces of state held here. To show a new
 * look, add it to the specimen of its kind.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Button, Chip, colors, Input, PersonChip, Row, radius, Screen, space, Toggle } from '@/ui';
import { ProgressBar } from '../states/progress-bar';
import { Specimen } from './specimen';

/**
 * Stands in wherever a control takes a handler but has nothing to do here. The controls still get
 * a function, so they are drawn as pressable ones and show their pressed look. A field with a
 * fixed `value` and this handler keeps its text, because what is typed is not stored.
 */
const nothing = () => {};

export function ControlsSection() {
  // Two switches share this one value, and the second shows its opposite. At the start it is true,
  // so the first is on and the second off. Turning the second on calls `setOn(false)`, which turns
  // the first off, so both positions are in view at any time.
  const [on, setOn] = useState(true);
  // Begins with a word in it, so the search field is seen filled and has something to clear from
  // the first render. Typing and clearing both go through `setSearch`.
  const [search, setSearch] = useState('electricity');
  // Several samples are extremes on purpose and should stay so: a chip label wider than a phone, a
  // note of two lines, a field with an error, and a bar given a progress of 1.7, more than a
  // whole, beside one at 0.62. The `onDeep` buttons stand on a deep ground because they are meant
  // to be seen against one. Two of the chips have a tone and no `onPress`, which shows a chip that
  // is only a label.
  return (
    <Screen topInset>
      <Specimen title="Buttons">
        <Button title="Lock in and settle up" onPress={nothing} />
        <Button title="Add expense" icon="add" variant="accent" onPress={nothing} />
        <Button title="Not now" variant="secondary" onPress={nothing} />
        <Button title="Skip this" variant="ghost" onPress={nothing} />
        <Button
          title="Delete this house for everyone"
          variant="danger"
          icon="trash-outline"
          onPress={nothing}
        />
        <Button title="Saving" loading onPress={nothing} />
        <Button title="Nothing to save" disabled onPress={nothing} />
      </Specimen>
      <Specimen title="Small ones" row>
        <Button title="Small" small onPress={nothing} />
        <Button title="Invite" small variant="secondary" icon="person-add-outline" onPress={nothing} />
        <Button title="Pill" pill variant="accent" onPress={nothing} />
        <Button title="Filter" pill iconSmall icon="options-outline" variant="secondary" onPress={nothing} />
        <Button title="Chosen" small variant="secondary" selected onPress={nothing} />
        <Button title="Search" icon="search" iconOnly variant="secondary" onPress={nothing} />
        <Button title="Send" icon="arrow-up" iconOnly pill onPress={nothing} />
      </Specimen>
      <Specimen title="On a deep band">
        <Row
          style={{
            flexWrap: 'wrap',
            gap: space[3],
            padding: space[4],
            borderRadius: radius.md,
            backgroundColor: colors.tripDeep,
          }}
        >
          <Button title="Settle up" small onDeep onPress={nothing} />
          <Button title="See why" small onDeep variant="secondary" onPress={nothing} />
        </Row>
      </Specimen>
      <Specimen title="Fields">
        <View>
          <Input label="House name" placeholder="Thornbury Terrace" />
          <Input label="Username" prefix="@" value="maximiliana" onChangeText={nothing} />
          <Input
            placeholder="Search expenses"
            leading="search"
            value={search}
            onChangeText={setSearch}
            onClear={() => setSearch('')}
          />
          <Input
            label="Password"
            secureTextEntry
            value="correct horse"
            onChangeText={nothing}
            error="That password doesn’t match this account."
          />
          <Input
            label="Note"
            multiline
            value={'Keys are under the blue pot.\nPlease water the fern on Fridays.'}
            onChangeText={nothing}
          />
        </View>
      </Specimen>
      <Specimen title="Chips" row>
        <Chip label="Everyone" selected onPress={nothing} />
        <Chip label="Groceries" icon="cart-outline" onPress={nothing} />
        <Chip label="Paid" tone={{ bg: colors.positiveWash, ink: colors.positive }} />
        <Chip label="Overdue" tone={{ bg: colors.negativeWash, ink: colors.negative }} icon="time-outline" />
        <Chip label="Closed" disabled onPress={nothing} />
        <Chip
          label="A label far longer than any phone is wide, which has to end somewhere"
          onPress={nothing}
        />
      </Specimen>
      <Specimen title="People to pick" row>
        <PersonChip name="Sam Okafor" shortName="Sam" selected you onPress={nothing} />
        <PersonChip name="Priya Raman" shortName="Priya" selected={false} onPress={nothing} />
        <PersonChip name="Jonas" shortName="Jonas" selected onPress={nothing} />
        <PersonChip name="Room 4" shortName="Room 4" placeholder selected={false} onPress={nothing} />
      </Specimen>
      <Specimen title="Switches and progress">
        <Row style={{ gap: space[4] }}>
          <Toggle label="Weekly summary" value={on} onValueChange={setOn} />
          <Toggle label="Quiet hours" value={!on} onValueChange={(value) => setOn(!value)} />
          <Toggle label="Not yours to change" value disabled onValueChange={nothing} />
        </Row>
        <ProgressBar label="Packed" progress={0.62} color={colors.positive} track={colors.positiveWash} />
        <ProgressBar
          label="Paid"
          progress={1.7}
          color={colors.accent}
          track={colors.accentWash}
          height={10}
        />
      </Specimen>
    </Screen>
  );
}
