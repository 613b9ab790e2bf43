import { firstNameOr } from '../../money/person-labels.ts';
import { sentence } from '../../money/text.ts';
import { type Currency, type Id, notification, type RenderedPush, reachesSomebody } from './notification.ts';
import { called, groupNoun, groupPath, money, type Name, nameForStrangers } from './words.ts';

type AlertPosted = { senderName: Name; body: string; alertId: string; houseMemberIds: string[] };

export function renderAlertPosted(input: AlertPosted, actor: Id): RenderedPush {
  const title = `${called(input.senderName)} sent a house alert`;
  return notification(
    'alert.posted',
    actor,
    title,
    input.body,
    `/alert/${input.alertId}`,
    input.houseMemberIds,
  );
}

type MealSet = { actorName: Name; replaced: boolean; description: string; houseMemberIds: string[] };

export function renderMealSet(input: MealSet, actor: Id): RenderedPush {
  const title = `${called(input.actorName)} ${input.replaced ? "updated tonight's meal" : 'is cooking'}`;
  return notification('meal.set', actor, title, input.description, '/meal', input.houseMemberIds);
}

type MemberMoved = {
  actorName: Name;
  groupType: Name;
  groupId?: Id;
  houseName: string;
  houseMemberIds: string[];
};

const memberPath = ({ groupType, groupId }: MemberMoved) =>
  groupId ? groupPath(groupType, groupId) : '/house';

export function renderMemberJoined(input: MemberMoved, actor: Id): RenderedPush {
  const title = `${called(input.actorName, 'Someone')} joined the ${groupNoun(input.groupType)}`;
  const body = `Say hi — they're in ${input.houseName} now.`;
  return notification('member.joined', actor, title, body, memberPath(input), input.houseMemberIds);
}

type MemberLeft = MemberMoved & {
  leaverId: string;
  /** What others owe them in the ledgers into which payments have just moved; below zero what they owe. */
  debts: { userId: string; amount: number }[];
};

export function renderMemberLeft(input: MemberLeft, actor: Id): RenderedPush[] {
  const { debts } = input;
  const title = `${called(input.actorName, 'Someone')} left the ${groupNoun(input.groupType)}`;
  const body = `${sentence(`They are no longer in ${input.houseName}`)} What they paid for stays in the books, so nobody else's balance changes.`;
  const others = input.houseMemberIds.filter((id) => !debts.some(({ userId }) => userId === id));
  return [
    notification('member.left', actor, title, body, memberPath(input), others),
    // News of money, whoever wants to hear of people who come and go.
    ...debts.map(({ userId, amount }) => {
      const owed =
        amount > 0 ? `You still owe them ${money(amount)}` : `They still owe you ${money(-amount)}`;
      const where = `${owed}. It’s in your ledger with them now.`;
      return notification('transfer.iou', actor, title, where, `/user/${input.leaverId}`, [userId]);
    }),
  ].filter(reachesSomebody);
}

type MemberRemoved = { removerName: Name; groupName: string; groupType: Name; removedUserId: string };

export function renderMemberRemoved(input: MemberRemoved, actor: Id): RenderedPush {
  const title = `${called(input.removerName, 'Someone')} removed you from ${input.groupName}`;
  const body = `You’re no longer in the ${groupNoun(input.groupType)}. What you paid for stays in the books.`;
  return notification('member.removed', actor, title, body, '/', [input.removedUserId]);
}

type CommentPosted = {
  authorName: Name;
  body: string;
  expenseId?: Id;
  expenseDescription?: Name;
  payerId?: Id;
  groupType: Name;
  groupId: string;
  groupName: string;
  parentAuthorId?: Id;
  mentionedUserIds: string[];
  activeMemberIds: string[];
};

/** Nobody is told twice: a mention comes before a reply, and that before what the payer or the others hear. */
export function renderCommentPosted(input: CommentPosted, actor: Id): RenderedPush[] {
  const { expenseId, activeMemberIds, groupName } = input;
  const author = called(input.authorName);
  const expense = `“${input.expenseDescription ?? 'an expense'}”`;
  const chat = input.groupType === 'trip' ? `/trip/${input.groupId}?tab=comms` : '/house';
  const path = expenseId ? `/expense-view/${expenseId}` : chat;

  const told = new Set<Id>();
  const tell = (title: string, people: Id[]) => {
    const reached = people.filter((id) => id && activeMemberIds.includes(id) && !told.has(id));
    for (const id of reached) told.add(id);
    return notification('comment.posted', actor, title, input.body, path, reached);
  };
  const rest = expenseId
    ? { title: `${author} commented on ${expense}`, people: [input.payerId] }
    : { title: `${author} in ${groupName}`, people: input.parentAuthorId ? [] : activeMemberIds };
  return [
    tell(
      `${author} mentioned you ${expenseId ? `on ${expense}` : `in ${groupName}`}`,
      input.mentionedUserIds,
    ),
    tell(`${author} replied to you`, [input.parentAuthorId]),
    tell(rest.title, rest.people),
  ].filter(reachesSomebody);
}

type ChecklistCommented = {
  authorName: Name;
  body: string;
  itemTitle: string;
  itemId: string;
  groupId: string;
  mentionedUserIds: string[];
  activeMemberIds: string[];
};

export function renderChecklistCommented(input: ChecklistCommented, actor: Id): RenderedPush[] {
  if (!input.body) return [];
  const title = `${called(input.authorName)} mentioned you on “${input.itemTitle}”`;
  const path = `/trip/${input.groupId}?tab=checklist&item=${input.itemId}`;
  const people = input.mentionedUserIds.filter((id) => input.activeMemberIds.includes(id));
  return [notification('checklist.commented', actor, title, input.body, path, people)].filter(
    reachesSomebody,
  );
}

type NudgeSent = Currency & {
  fromName: Name;
  amountCents: number;
  groupName: string;
  groupType: Name;
  groupId: string;
  toUserId: string;
};

export function renderNudgeSent(input: NudgeSent, actor: Id): RenderedPush {
  const owed = money(input.amountCents / 100, input.currency);
  const title = `${called(input.fromName)} reminded you: you owe ${owed}`;
  const body = `${sentence(`In ${input.groupName}`)} Open Settle up to sort it.`;
  const path = input.groupType === 'trip' ? `/trip/${input.groupId}` : '/settle';
  return notification('nudge.sent', actor, title, body, path, [input.toUserId]);
}

type GroupInvited = {
  inviterName: Name;
  groupName: string;
  groupType: Name;
  destination?: Name;
  inviteeId: string;
};

export function renderGroupInvited(input: GroupInvited, actor: Id): RenderedPush {
  const inviter = firstNameOr(nameForStrangers(input.inviterName, ''), 'Someone');
  const group = nameForStrangers(input.groupName, `their ${groupNoun(input.groupType)}`);
  const destination = nameForStrangers(input.destination, '');
  const title = `${inviter} invited you to ${group}`;
  const trip = `${sentence(`A trip${destination ? ` to ${destination}` : ''}`)} Accept or decline in Hovi.`;
  const body = input.groupType === 'trip' ? trip : 'Open Hovi to accept the invite.';
  return notification('group.invited', actor, title, body, '/house-invites', [input.inviteeId]);
}

type PlaceholderMoved = { groupType: Name; groupId: string; activeMemberIds: string[] };

export function renderPlaceholderAbsorbed(
  input: PlaceholderMoved & { absorberName: Name; placeholderName: Name },
  actor: Id,
): RenderedPush {
  const absorber = called(input.absorberName, 'Someone');
  const guest = called(input.placeholderName, 'A guest');
  const body = `${guest} isn't joining on Hovi, so what was logged against them is ${absorber}'s now.`;
  const path = groupPath(input.groupType, input.groupId);
  const title = `${absorber} is covering ${guest}`;
  return notification('placeholder.absorbed', actor, title, body, path, input.activeMemberIds);
}

export function renderPlaceholderClaimed(
  input: PlaceholderMoved & { claimantName: Name },
  actor: Id,
): RenderedPush {
  const title = `${called(input.claimantName, 'Someone')} is here`;
  const body = "They claimed a placeholder's spot. What was logged against it is theirs now.";
  const path = groupPath(input.groupType, input.groupId);
  return notification('placeholder.claimed', actor, title, body, path, input.activeMemberIds);
}
