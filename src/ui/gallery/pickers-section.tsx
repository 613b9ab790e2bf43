/*
 * Tries the pickers for days, payers, people and owners with live state. Each picker is
 * controlled: it gets its value from this component and reports a change through a callback that
 * stores the next one. The people come from the shared FACES samples, and the state holds their
 * ids rather than the people themselves.
 */
import { useState } from 'react';
import { addDays, todayStr } from '@/money/dates';
import { toggleIn } from '@/money/expense-filter';
import { Card, colors, PAGE_PAD, Row, Screen, Text } from '@/ui';
import { DatePicker } from '../days';
import { ItemActions, joinNames, OwnerFaces, OwnerPicker, PayerPicker, PeoplePicker } from '../people';
import { FACES } from './samples';
import { Specimen } from './specimen';

/**
 * Read once when the module loads, so the starting day and the limits of the pickers agree with
 * one another through every render.
 */
const TODAY = todayStr();

export function PickersSection() {
  // Shared by the "Paid on" picker and the icon-only one at the end of that specimen, so a choice
  // in either shows in both.
  const [day, setDay] = useState(TODAY);
  const [farDay, setFarDay] = useState('2024-10-06');
  // Null means that no day is settled, which the "Not sure" choice shows as selected. The picker
  // still needs a day, so it is given today until one is chosen, while the earliest day it offers
  // is tomorrow.
  const [until, setUntil] = useState<string | null>(null);
  const [payer, setPayer] = useState('sue');
  const [people, setPeople] = useState(['sam', 'li']);
  // An empty list is the shared state: onShared returns to it, and so does removing the item.
  const [owners, setOwners] = useState<string[]>([]);

  // The last owner picker has a fixed owner and empty handlers, so it keeps one look on the sunk
  // ground however it is pressed.
  return (
    <Screen topInset>
      <Specimen title="A day">
        <DatePicker label="Paid on" value={day} onChange={setDay} maximumDate={TODAY} />
        <DatePicker label="Moved in" value={farDay} onChange={setFarDay} maximumDate={TODAY} />
        <DatePicker
          label="Back home"
          chips="future"
          value={until ?? TODAY}
          onChange={setUntil}
          minimumDate={addDays(TODAY, 1)}
          none={{ label: 'Not sure', selected: until === null, onSelect: () => setUntil(null) }}
        />
        <DatePicker accessibilityLabel="Date" trigger="icon" value={day} onChange={setDay} />
      </Specimen>
      <Specimen title="Who paid">
        <PayerPicker people={FACES} payerId={payer} onChange={setPayer} inset={PAGE_PAD} />
      </Specimen>
      <Specimen title="Who was there">
        <PeoplePicker
          people={FACES}
          selected={people}
          onToggle={(id) => setPeople(toggleIn(people, id))}
          inset={PAGE_PAD}
        />
      </Specimen>
      <Specimen title="Whose line it is">
        <Card>
          <Row style={{ justifyContent: 'space-between' }}>
            <Text>Oat milk</Text>
            <OwnerFaces people={FACES} names={joinNames(FACES.map(({ name }) => name))} />
          </Row>
          <OwnerPicker
            people={FACES.slice(0, 5)}
            owners={owners}
            onShared={() => setOwners([])}
            onToggle={(id) => setOwners(toggleIn(owners, id))}
          />
          <ItemActions onEdit={() => {}} onRemove={() => setOwners([])} removeLabel="Not on receipt" />
        </Card>
        <Card style={{ backgroundColor: colors.sunk }}>
          <OwnerPicker
            people={FACES.slice(0, 5)}
            owners={['jonas']}
            onShared={() => {}}
            onToggle={() => {}}
            onSunk
          />
        </Card>
      </Specimen>
    </Screen>
  );
}
