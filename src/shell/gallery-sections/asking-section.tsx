import { useState } from 'react';
import { WordedError } from '@/core/problems';
import { type Confirm, runUndoable, useConfirm } from '@/shell/confirm';
import { Button, Screen, Text } from '@/ui';

const wait = (time: number) => new Promise((done) => setTimeout(done, time));

/** Questions as screens ask them: in a sheet, on a screen of their own, and not at all but with an undo. */
export function AskingSection() {
  const confirm = useConfirm();
  const [answers, setAnswers] = useState<string[]>([]);
  const note = (answer: string) => setAnswers((all) => [...all, answer]);
  const ask = async (...question: Parameters<Confirm>) => note((await confirm(...question)) ? 'yes' : 'no');

  // Fails the first time.
  const [signOut] = useState(() => {
    let tries = 0;
    return async () => {
      await wait(600);
      tries += 1;
      if (tries === 1) throw new WordedError('No signal just now.');
    };
  });

  return (
    <Screen topInset style={{ gap: 12 }}>
      <Button title="Sign out" onPress={() => ask('auth.signOut', {}, { run: signOut })} />
      <Button
        title="Add it twice"
        onPress={() =>
          ask(
            'expense.duplicate',
            { detail: 'Oat milk', amount: '$3.00', name: 'Jonas' },
            { alt: { onPress: () => note('see it') } },
          )
        }
      />
      <Button
        title="Leave the house"
        onPress={() =>
          ask(
            'house.leave',
            { groupName: 'The Old Mill', amount: '$12.00', flag: true },
            { run: () => wait(600) },
          )
        }
      />
      <Button
        title="Clear the ticked"
        onPress={() =>
          runUndoable('shopping.clearChecked', {
            do: () => wait(0),
            undo: async () => note('undone'),
            ctx: { count: 2 },
          })
        }
      />
      <Text>Answers: {answers.join(', ') || 'none'}</Text>
    </Screen>
  );
}
