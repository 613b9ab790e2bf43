/*
 * Shows three sheets, of which at most one is visible, because a single `open` value names it.
 * Sheets are left through `close`, which first clears that value and then lets `afterSheets` run
 * the rest: it logs a step and, if there is one, opens the next sheet. The log is printed on the
 * page, so the order can be followed there.
 */
import { useState } from 'react';
import { Button, Screen, Sheet, SheetAction, SheetDivider, Text } from '@/ui';
import { afterSheets } from '../sheets/sheet-tracker';

const nothing = () => {};

export function SheetSection() {
  // Starts at 'menu', so the first sheet is up as soon as the section is drawn.
  const [open, setOpen] = useState<'menu' | 'terms' | 'confirm' | null>('menu');
  const [order, setOrder] = useState('Newest first');
  const [steps, setSteps] = useState<string[]>([]);

  // "Read the rules" calls this with 'terms': `open` goes to null, the log gains "terms", then the
  // rules open. "Got it" passes nothing, so the log gains "closed" and `open` stays null.
  const close = (next?: 'terms' | 'confirm') => {
    setOpen(null);
    // Setting `next` right after null would let React batch the two, and the state without a sheet
    // would never be drawn.
    afterSheets(() => {
      // Appends to the current list, as the callback may run after later renders.
      setSteps((all) => [...all, next ?? 'closed']);
      if (next) setOpen(next);
    });
  };

  return (
    <Screen topInset style={{ gap: 12 }}>
      <Button title="Open menu" onPress={() => setOpen('menu')} />
      <Button title="Open long sheet" variant="secondary" onPress={() => setOpen('terms')} />
      <Text>Steps after sheets: {steps.join(', ') || 'none'}</Text>

      <Sheet
        visible={open === 'menu'}
        onClose={() => close()}
        title="Sort expenses"
        subtitle="In every list of this house"
      >
        {['Newest first', 'Largest first'].map((title) => (
          <SheetAction
            key={title}
            icon={title === 'Newest first' ? 'time-outline' : 'cash-outline'}
            title={title}
            selected={title === order}
            last={title === 'Largest first'}
            onPress={() => setOrder(title)}
          />
        ))}
        <SheetDivider />
        <SheetAction
          icon="document-text-outline"
          title="Read the rules"
          subtitle="Opens the next sheet"
          onPress={() => close('terms')}
        />
        <SheetAction icon="lock-closed-outline" title="Only for admins" disabled onPress={nothing} />
        <SheetAction
          icon="trash-outline"
          tint="#B23A26"
          title="Delete all"
          last
          onPress={() => close('confirm')}
        />
      </Sheet>

      <Sheet
        visible={open === 'terms'}
        onClose={() => close()}
        size="medium"
        title="House rules that go on for longer than one line"
        footer={<Button title="Got it" onPress={() => close()} />}
      >
        {RULES.map((rule) => (
          <Text key={rule} style={{ marginBottom: 16 }}>
            {rule}
          </Text>
        ))}
      </Sheet>

      <Sheet
        visible={open === 'confirm'}
        onClose={() => close()}
        dismissible={false}
        title="Delete all?"
        subtitle="This can’t be undone."
        footer={<Button title="Keep them" variant="secondary" onPress={() => close()} />}
      >
        <Button title="Delete" variant="danger" onPress={() => close()} />
      </Sheet>
    </Screen>
  );
}

/**
 * Standing below the component is fine because it is read during render, after the module has
 * loaded. The numbers 1 to 14 make the otherwise equal lines distinct, which their use as React
 * keys needs.
 */
const RULES = Array.from(
  { length: 14 },
  (_, index) =>
    `${index + 1}. Whoever finishes the milk brings the next one, and whoever brings it may finish it, so that there is always somebody to thank.`,
);
