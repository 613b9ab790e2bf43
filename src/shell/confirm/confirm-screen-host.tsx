/*
 * Gives a screen its own question desk, offers it to the children through context and draws the
 * desk's current question in a sheet. The desk is also noted among the hosts, again on each change
 * of focus, so that questions from outside any screen can find it.
 */
import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { ConfirmSheet, resolveConfirm } from '@/ui/confirm';
import { HostContext } from './confirm';
import { dropHost, noteHost } from './hosts';
import { createQuestionDesk, type Question } from './question-desk';

/** Around each screen of the app: draws the questions asked on it. */
export function ConfirmScreenHost({ children }: { children: ReactNode }) {
  const focused = useIsFocused();
  const [question, setQuestion] = useState<Question | null>(null);
  // Made once and kept for the life of the screen: the host list and the context know the desk by
  // identity.
  const [desk] = useState(() => createQuestionDesk(setQuestion));

  useEffect(() => noteHost(desk, focused), [desk, focused]);
  useEffect(() => {
    const leave = desk.attach();
    return () => {
      // Taken off the list first, then `leave` answers an open question with no.
      dropHost(desk);
      leave();
    };
  }, [desk]);

  const entry = question && resolveConfirm(question.id, question.ctx);
  return (
    <HostContext value={desk}>
      {children}
      <ConfirmSheet
        visible={question !== null}
        title={entry?.title}
        card={entry?.card}
        body={entry?.body}
        action={entry?.action ?? ''}
        dismiss={question?.alt?.label ?? entry?.dismiss ?? 'Cancel'}
        destructive={entry?.tone === 'destructive'}
        busy={question?.busy}
        failure={question?.failure}
        onAction={() => void desk.act()}
        onDismiss={desk.dismiss}
        onDismissButton={desk.pressDismissButton}
      />
    </HostContext>
  );
}
