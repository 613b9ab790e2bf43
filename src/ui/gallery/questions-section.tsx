/*
 * Draws confirmation questions with fixed sample data, both as panels inside cards and as an open
 * sheet. `resolveConfirm` turns a question's key and its values into an entry, and the entry's
 * fields are spread as props into `ConfirmPanel` or `ConfirmSheet`. The handlers do nothing, so
 * the busy, failed and open states stay as they are drawn.
 */
import { Card, Screen } from '@/ui';
import { ConfirmPanel, ConfirmSheet, resolveConfirm } from '../confirm';
import { PHOTO } from './photo';
import { EXPENSE } from './samples';
import { Specimen } from './specimen';

/**
 * Spread last on the panels and the sheet, so these handlers win over fields of the same name in
 * an entry.
 */
const handlers = { onAction: () => {}, onDismiss: () => {} };

export function QuestionsSection() {
  const block = resolveConfirm('user.block', { name: 'Jonas' });
  // One item is shown and `more: 2` stands for the rest, which together make the `count` of 3;
  // change them together.
  const expense = resolveConfirm('expense.deleteMany', {
    count: 3,
    card: { kind: 'item', item: EXPENSE, more: 2 },
  });
  const member = resolveConfirm('member.remove', {
    name: 'Priya',
    card: {
      kind: 'line',
      title: 'Priya Raman',
      caption: 'Joined 3 Feb 2025',
      person: { name: 'Priya Raman' },
    },
  });
  const photo = resolveConfirm('photo.remove', { card: { kind: 'photo', uri: PHOTO, label: 'The receipt' } });
  return (
    <Screen topInset>
      <Specimen title="Plain, running and failed">
        <Card>
          <ConfirmPanel {...block} destructive {...handlers} />
        </Card>
        <Card>
          <ConfirmPanel {...block} destructive busy {...handlers} />
        </Card>
        <Card>
          <ConfirmPanel {...block} destructive failure="That didn’t work. Try again." {...handlers} />
        </Card>
      </Specimen>
      <Specimen title="With what the step acts on">
        {[expense, member, photo].map((entry) => (
          <Card key={entry.title}>
            <ConfirmPanel {...entry} destructive {...handlers} />
          </Card>
        ))}
      </Specimen>
    </Screen>
  );
}

export function QuestionSheetSection() {
  // The amount goes in as finished text and isn't worked out from the item, which carries its own
  // 9360 cents.
  const entry = resolveConfirm('expense.delete', {
    amount: '$31.20',
    card: { kind: 'item', item: EXPENSE },
  });
  return (
    <Screen topInset>
      <ConfirmSheet visible {...entry} destructive {...handlers} />
    </Screen>
  );
}
