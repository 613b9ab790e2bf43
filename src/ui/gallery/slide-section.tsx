/*
 * Shows the slide control once with a working cycle and three times in fixed states. Committing
 * the first one starts a pretended save that ends by raising the counter above it.
 */
import { useState } from 'react';
import { Screen, Text } from '@/ui';
import { SlideCommit } from '../controls/slide';
import { Specimen } from './specimen';

const nothing = () => {};

export function SlideSection() {
  const [recorded, setRecorded] = useState(0);
  const [saving, setSaving] = useState(false);
  // Stands in for a request: `loading` is on for 1200 ms, then goes off in the same step that
  // counts the payment.
  const save = () => {
    setSaving(true);
    setTimeout(() => {
      setSaving(false);
      setRecorded((count) => count + 1);
    }, 1200);
  };
  return (
    <Screen topInset>
      <Specimen title="Money">
        <Text>Payments recorded: {recorded}</Text>
        <SlideCommit label="Slide to record $86.40" onCommit={save} loading={saving} />
      </Specimen>
      <Specimen title="States">
        <SlideCommit label="Slide to settle up" disabled onCommit={nothing} />
        <SlideCommit label="Recording $86.40" loading onCommit={nothing} />
        <SlideCommit label="Slide to record a payment of $12,345,678.90" onCommit={nothing} />
      </Specimen>
    </Screen>
  );
}
