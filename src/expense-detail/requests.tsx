/*
 * Shows the change requests of an expense: what became of one in particular, and a panel with
 * those that still wait. The panel works out once who may decide, then gives each request its own
 * line and controls. The controls change nothing themselves but hand the request to the steps,
 * whose busyRequest comes back to disable them.
 */
import { View } from 'react-native';
import type { ExpenseEditRecord } from '@/core/expenses/change-requests';
import { expenseApprovers, orList } from '@/core/expenses/change-rules';
import { Button, colors, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { requestedChanges, type Wording } from './history/change-lines';
import { Panel } from './panel';
import type { ExpensePeople } from './people';
import type { LoadedExpense } from './use-expense-detail';
import type { ExpenseSteps } from './use-expense-steps';

/**
 * The null for a pending request makes RequestOutcome render nothing, since PendingRequests
 * already lists it.
 */
const OUTCOMES: Readonly<Record<ExpenseEditRecord['status'], string | null>> = {
  approved: 'That change has already been approved — the expense below includes it.',
  denied: 'That request was declined, so nothing here moved.',
  expired: 'That request expired when the expense was settled up.',
  pending: null,
};

type RequestOutcomeProps = { requests: readonly ExpenseEditRecord[]; requestId: string };

/** What became of the request that brought the user here; one that still waits shows below by itself. */
export function RequestOutcome({ requests, requestId }: RequestOutcomeProps) {
  // A request that is no longer among the expense's own is taken as withdrawn, so the list must be
  // loaded before this renders.
  const request = requests.find(({ id }) => id === requestId);
  const outcome = request ? OUTCOMES[request.status] : 'That change request has been withdrawn.';
  if (!outcome) return null;
  return (
    <Panel>
      <Text variant="caption">{outcome}</Text>
    </Panel>
  );
}

type PendingRequestsProps = { detail: LoadedExpense; steps: ExpenseSteps };

/** The requests that nobody has answered yet, with whatever the viewer can do about them. */
export function PendingRequests({ detail, steps }: PendingRequestsProps) {
  const { expense, members, people, group } = detail;
  const wording = {
    nameOf: people.labelOf,
    currency: group.currency,
    currentPhoto: expense.receipt_path ?? null,
  };
  // The filter makes a new array before the sort, so the expense's own list keeps its order.
  const waiting = pendingRequests(expense.expense_edits);
  if (!waiting.length) return null;

  const approvers = expenseApprovers(expense, members);
  // Without a known viewer nobody decides, and the heading then names the approvers instead.
  // Whether the expense is settled is checked separately, for the controls.
  const decides = people.viewerId !== null && approvers.includes(people.viewerId);
  return (
    <Panel style={{ gap: space[3], borderColor: colors.accent, backgroundColor: colors.accentWash }}>
      <Text variant="bodyStrong" color={colors.accentInk} accessibilityRole="header">
        {heading(approvers, decides, people)}
      </Text>
      {waiting.map((request) => (
        <View key={request.id} style={{ gap: space[2] }}>
          <Text variant="caption">{requestLine(request, wording)}</Text>
          <Controls
            request={request}
            decides={decides && !expense.settlement_id}
            isMine={request.edited_by === people.viewerId}
            steps={steps}
          />
        </View>
      ))}
    </Panel>
  );
}

type ControlsProps = { request: ExpenseEditRecord; decides: boolean; isMine: boolean; steps: ExpenseSteps };

/**
 * Deciding goes before withdrawing: a viewer who may decide gets the two answers even on their own
 * request. Once the expense has a settlement, decides arrives as false, and what is left is the
 * asker's way to withdraw.
 */
function Controls({ request, decides, isMine, steps }: ControlsProps) {
  // Compares ids, so while one request is being answered the buttons of the others stay usable.
  const disabled = steps.busyRequest === request.id;
  const stacked = useLargeLetters();
  if (decides) {
    // Side by side the two buttons share the width equally. With large letters this is false,
    // which React Native ignores as a style, and the buttons stand below each other.
    const share = !stacked && { flex: 1 };
    return (
      <View style={[{ gap: space[2] }, !stacked && { flexDirection: 'row' }]}>
        {request.deletes ? (
          <Button
            title="Delete it"
            variant="danger"
            small
            disabled={disabled}
            onPress={() => steps.approveDelete(request)}
            style={share}
          />
        ) : (
          <Button
            title="Approve"
            variant="accent"
            small
            disabled={disabled}
            onPress={() => steps.askResolve(request, true)}
            style={share}
          />
        )}
        <Button
          title="Decline"
          variant="secondary"
          small
          disabled={disabled}
          onPress={() => steps.askResolve(request, false)}
          style={share}
        />
      </View>
    );
  }
  if (!isMine) return null;
  return (
    <Press
      label="Withdraw this request"
      disabled={disabled}
      onPress={() => steps.askWithdraw(request)}
      reach={8}
      style={{ alignSelf: 'flex-start', opacity: disabled ? 0.4 : 1 }}
    >
      <Text variant="captionMedium" color={colors.accentInk}>
        Withdraw this request
      </Text>
    </Press>
  );
}

/** The oldest first. */
export const pendingRequests = (requests: readonly ExpenseEditRecord[]) =>
  requests
    .filter(({ status }) => status === 'pending')
    .sort((a, b) => (a.edited_at < b.edited_at ? -1 : a.edited_at > b.edited_at ? 1 : 0));

function heading(approvers: string[], decides: boolean, people: ExpensePeople): string {
  // The viewer comes first: among three approvers of whom one is the viewer, the heading speaks
  // only of "you". The empty list has to be caught before the names are joined, or the sentence
  // would end without anybody in it.
  if (decides) return 'Requests waiting on you';
  if (!approvers.length) return 'Nobody left to decide this';
  return `Requests waiting on ${orList(approvers.map(people.inSentence))}`;
}

function requestLine(request: ExpenseEditRecord, wording: Wording): string {
  const who = wording.nameOf(request.edited_by);
  // A deletion has no changes to list, so it returns before they are worked out.
  if (request.deletes) return `${who} asked to delete this expense`;
  const changes = requestedChanges(request, wording);
  // A request may differ in nothing that can be worded. It still gets a line, such as "Ana · No
  // visible change", so that its buttons don't stand under a bare name.
  return [who, ...(changes.length ? changes : ['No visible change'])].join(' · ');
}
