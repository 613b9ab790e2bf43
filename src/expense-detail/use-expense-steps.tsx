/*
 * Carries out the steps on an expense's page: editing, deleting, asking for a deletion, and
 * answering or withdrawing requests. Deletions do their work inside the confirming question and
 * leave the page after a yes. Answers to edits and withdrawals ask first, then work under a shared
 * busy mark that lasts until the page has reloaded.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import {
  type ExpenseAnswer,
  type ExpenseEditRecord,
  requestExpenseDelete,
  resolveExpenseRequest,
  withdrawExpenseRequest,
} from '@/core/expenses/change-requests';
import { expenseApprovers, orList } from '@/core/expenses/change-rules';
import { deleteExpense, restoreExpenses } from '@/core/expenses/delete-expenses';
import { codeOf, WordedError } from '@/core/problems';
import { expenseItem } from '@/money/activity-item';
import { evenShareOf } from '@/money/even-share';
import { showHeadsUp, showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { afterClosing, useLeave } from '@/shell/navigation/leave';
import { colors, Row, space, Text } from '@/ui';
import { type ConfirmContext, resolveConfirm } from '@/ui/confirm';
import { FaceAvatar } from '@/ui/people';
import { undoStore } from '@/ui/toasts';
import type { ExpensePeople } from './people';
import type { LoadedExpense } from './use-expense-detail';

/** The expense has moved on, or somebody in it has left. */
const DOES_NOT_FIT = 'WE006';

type Request = ExpenseEditRecord;
export type ExpenseSteps = ReturnType<typeof useExpenseSteps>;

/** What each press on an expense's page does, and what it says when that fails. */
export function useExpenseSteps(detail: LoadedExpense) {
  const { expense, group, members, people, isTrip, reloadAll, keepShown } = detail;
  const { viewerId, firstNameOf, faceOf, inSentence } = people;
  const confirm = useConfirm();
  const leave = useLeave('/');
  const [busyRequest, setBusyRequest] = useState<string | null>(null);

  const groupType = isTrip ? 'trip' : 'house';
  // A function, so the card is only built when a question is asked.
  const context = (): ConfirmContext => ({ groupType, card: { kind: 'item', item: cardItem() } });
  const cardItem = () =>
    expenseItem(expense, {
      currency: group.currency,
      me: viewerId,
      nameOf: firstNameOf,
      photoOf: (id) => faceOf(id).imageUrl,
      fullNameOf: (id) => faceOf(id).name,
      placeholderOf: (id) => faceOf(id).placeholder,
      groupType,
    });

  function openForm(): void {
    afterClosing(() =>
      router.push({ pathname: '/add-expense', params: { edit: expense.id, group: expense.house_id } }),
    );
  }

  /** Without a yes the page loads anew: the step may have been refused because of what somebody else has done. */
  async function agreed(question: Promise<boolean>): Promise<boolean> {
    // A false answer reloads without being waited for, so the caller goes on at once.
    const yes = await question;
    if (!yes) void reloadAll();
    return yes;
  }

  /** Asks, and leaves the page when the expense is gone. */
  async function leaveWithout(question: Promise<boolean>): Promise<void> {
    // The record is held from before the question, since the deletion happens while the question
    // is open. A yes leaves the page with the hold still on; only a no lets go of it.
    keepShown(true);
    if (await agreed(question)) leave();
    else keepShown(false);
  }

  async function remove(): Promise<void> {
    // A settled expense can't be deleted, so there is no question either.
    if (expense.settlement_id) return;
    const amount = evenShareOf(expense.expense_splits, group.currency) ?? undefined;
    // The undo is offered only after the deletion has succeeded: if it throws, the toast is never
    // reached.
    const run = async () => {
      await deleteExpense(expense);
      // Offered from here, since the page may have been left meanwhile, and its question with it.
      undoStore.show(resolveConfirm('expense.delete').toast ?? 'Expense deleted', () =>
        restoreExpenses([expense.id]),
      );
    };
    await leaveWithout(confirm('expense.delete', { ...context(), amount }, { run }));
  }

  async function askDelete(): Promise<void> {
    // The request is sent in the viewer's name, so it needs a viewer.
    if (expense.settlement_id || !viewerId) return;
    // These are names worded for a sentence, no longer ids. Two of them set manyApprovers, one or
    // none doesn't.
    const approvers = expenseApprovers(expense, members).map(inSentence);
    await agreed(
      confirm(
        'expense.askDelete',
        { ...context(), approvers: orList(approvers), manyApprovers: approvers.length > 1 },
        { run: () => requestExpenseDelete(expense.id, viewerId) },
      ),
    );
  }

  async function approveDelete(request: Request): Promise<void> {
    const run = async () => {
      const answer = await resolveExpenseRequest(request, true);
      // Somebody else was faster. Throwing keeps this from passing as a deletion that the viewer
      // has just approved.
      if (answer.already) throw new WordedError(tooLate(answer));
    };
    await leaveWithout(
      confirm('expense.approveDelete', { ...context(), name: firstNameOf(request.edited_by) }, { run }),
    );
  }

  /** One request at a time is being answered or taken back; the page then shows how things stand. */
  async function whileBusy({ id }: Request, step: () => Promise<void>): Promise<void> {
    // The id marks which request's buttons are disabled.
    setBusyRequest(id);
    try {
      await step();
    } finally {
      // Runs after a failure too. The mark is cleared only after the reload, so the buttons don't
      // come back to life above a request that has just been answered.
      await reloadAll();
      setBusyRequest(null);
    }
  }

  const resolveEdit = (request: Request, approve: boolean): Promise<void> =>
    whileBusy(request, async () => {
      // Caught inside the step, so the problem is shown before the reload begins and whileBusy
      // sees no error.
      try {
        const answer = await resolveExpenseRequest(request, approve);
        // An earlier answer stands, whichever way the viewer decided now, so they are told what it
        // was.
        if (answer.already) showAnswered(answer, request.edited_by, people, expense.description);
        else if (answer.status === 'pending') {
          // A request that still waits after the answer was not approved. The viewer has to read
          // it again and decide anew.
          showHeadsUp({
            title: 'The expense has changed',
            message: `It isn’t as it was when ${firstNameOf(request.edited_by)} asked. The request now says what approving would change.`,
          });
        }
      } catch (error) {
        // Only the DOES_NOT_FIT code gets an explanation of its own; other errors pass null there.
        showProblem({
          title: 'Couldn’t answer the request',
          plain: codeOf(error) === DOES_NOT_FIT ? doesNotFit(request) : null,
          nothingChanged: 'It’s still waiting.',
          error,
          ghost: 'rows',
          // A retry repeats the same decision without asking again, and marks the request as busy
          // anew.
          retry: () => void resolveEdit(request, approve),
        });
      }
    });

  // Declared below resolveEdit, which works because it is only read when an answer fails, long
  // after both exist.
  const doesNotFit = ({ edited_by }: Request) =>
    `It doesn’t fit the expense as it is now. Decline it, and ${firstNameOf(edited_by)} can ask again.`;

  async function askResolve(request: Request, approve: boolean): Promise<void> {
    const question = approve ? 'edit.approve' : 'request.reject';
    // No work is handed to this question, unlike with the deletions: it closes with a plain yes or
    // no, and failures are shown by resolveEdit.
    const yes = await confirm(question, { groupType, name: firstNameOf(request.edited_by) });
    if (yes) await resolveEdit(request, approve);
  }

  // Shares the busy mark with the answers, so a request's own button is disabled while it is being
  // taken back.
  const withdrawEdit = (request: Request): Promise<void> =>
    whileBusy(request, async () => {
      try {
        await withdrawExpenseRequest(request.id);
      } catch (error) {
        showProblem({
          title: 'Couldn’t withdraw the request',
          nothingChanged: 'It’s still waiting.',
          error,
          ghost: 'rows',
          retry: () => void withdrawEdit(request),
        });
      }
    });

  async function askWithdraw(request: Request): Promise<void> {
    // A no ends here without a reload, unlike the questions that go through agreed.
    if (await confirm('request.withdraw')) await withdrawEdit(request);
  }

  return { busyRequest, openForm, remove, askDelete, approveDelete, askResolve, askWithdraw };
}

/**
 * One constant for both places that say it, so the refused deletion and the notice can't drift
 * apart.
 */
const EXPIRED = 'That request expired when the expense was settled up.';

/**
 * Approved and denied read the same here, as for a deletion that came too late it is enough that
 * an answer exists.
 */
const tooLate = ({ status }: ExpenseAnswer) =>
  status === 'expired' ? EXPIRED : 'That request has already been answered.';

const ANSWERED = {
  approved: { word: 'Approved', message: 'That request had already been approved.' },
  expired: { word: 'Expired', message: EXPIRED },
  denied: { word: 'Declined', message: 'That request had already been declined.' },
};

function showAnswered(
  { status }: ExpenseAnswer,
  askerId: string,
  { faceOf, firstNameOf }: ExpensePeople,
  description: string,
): void {
  // Any status but approved and expired falls back to the words for a declined request, so there
  // is always an entry to take apart.
  const { word, message } =
    status === 'approved' || status === 'expired' ? ANSWERED[status] : ANSWERED.denied;
  showHeadsUp({
    title: 'Already handled',
    message,
    content: (
      <Row style={{ gap: space[3] }}>
        <FaceAvatar face={faceOf(askerId)} size={32} />
        <View style={{ flex: 1 }}>
          <Text variant="bodyStrong">{firstNameOf(askerId)}’s request</Text>
          <Text variant="caption" color={colors.textMuted}>
            {description}
          </Text>
        </View>
        <Text variant="captionMedium">{word}</Text>
      </Row>
    ),
  });
}
