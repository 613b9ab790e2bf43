import {
  type RenderedPush,
  renderAlertPosted,
  renderChecklistCommented,
  renderCommentPosted,
  renderDeleteApproved,
  renderEditRequested,
  renderEditResolved,
  renderExpenseCategory,
  renderExpenseChanged,
  renderExpenseCreated,
  renderExpenseResplit,
  renderFriendAccepted,
  renderFriendEntry,
  renderFriendRequested,
  renderFriendSplit,
  renderGroupInvited,
  renderLedgerAccepted,
  renderLedgerInvited,
  renderLedgerReminded,
  renderLedgerUnlinked,
  renderMealSet,
  renderMemberJoined,
  renderMemberLeft,
  renderMemberRemoved,
  renderNudgeSent,
  renderPlaceholderAbsorbed,
  renderPlaceholderClaimed,
  renderRequestClosed,
  renderSettlementClosed,
  renderSettlementReopened,
  renderTransferFlagged,
  renderTransferIou,
  renderTransferIouRefused,
  renderTransferNudge,
  renderTransferPaid,
  renderTransferReminder,
  renderTransferSent,
  renderTripEnded,
} from '../../../src/core/push-events/index.ts';
import { ask } from './backend.ts';
import { type Delivery, deliver } from './deliver.ts';

/** Something that happened, with what its notification needs to know. */
type TakenEvent = {
  id: number;
  event: string;
  renderer: string;
  actor: string | null;
  input: never;
};

type Renderer = (input: never, actor: string | null) => RenderedPush | RenderedPush[];

/** By the names that the database gives: "render" and the event, or its own word for an event that ended otherwise. */
export const RENDERERS: Record<string, Renderer | undefined> = {
  renderExpenseCreated,
  renderExpenseChanged,
  renderExpenseCategory,
  renderExpenseResplit,
  renderEditRequested,
  renderEditResolved,
  renderDeleteApproved,
  renderRequestClosed,
  renderTransferSent,
  renderTransferPaid,
  renderTransferFlagged,
  renderTransferIou,
  renderTransferIouRefused,
  renderTransferNudge,
  renderTransferReminder,
  renderSettlementClosed,
  renderSettlementReopened,
  renderTripEnded,
  renderAlertPosted,
  renderMealSet,
  renderMemberJoined,
  renderMemberLeft,
  renderMemberRemoved,
  renderCommentPosted,
  renderChecklistCommented,
  renderNudgeSent,
  renderGroupInvited,
  renderPlaceholderAbsorbed,
  renderPlaceholderClaimed,
  renderFriendEntry,
  renderFriendSplit,
  renderFriendRequested,
  renderFriendAccepted,
  renderLedgerInvited,
  renderLedgerAccepted,
  renderLedgerUnlinked,
  renderLedgerReminded,
};

/**
 * Tells people what the database has noted down: the events of one name and subject, or all that wait. An event that
 * fails stays noted and is taken up again by the next run.
 */
export async function tell(
  which: { event: string; id: string } | 'waiting',
  caller: string | null,
): Promise<void> {
  const events = await ask<TakenEvent[]>('svc_take_events', {
    p_event: which === 'waiting' ? null : which.event,
    p_id: which === 'waiting' ? null : which.id,
    p_caller: caller,
    p_drain: which === 'waiting',
  });
  for (const event of events) await tellOne(event).catch((error) => console.error(event.event, error));
}

async function tellOne({ id, renderer, input, actor }: TakenEvent): Promise<void> {
  const render = RENDERERS[renderer];
  if (!render) throw new Error(`There is no ${renderer}.`);
  const deliveries = await ask<Delivery[]>('svc_store_pushes', {
    p_event_id: id,
    p_pushes: [render(input, actor)].flat(),
  });
  await deliver(deliveries);
}
