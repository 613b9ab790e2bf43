/*
 * Turns the facts of a settle-up, from a transfer being sent to a trip having ended, into pushes.
 * The functions keep no state and look nothing up: names, amounts in currency units, paths and
 * recipients come from the input, pass through called and money into a title and body, and end in
 * a call to notification. Who acted often decides who is told and in which words. pageFor picks a
 * path that the reader can still open. Locking a settlement is the one case that gives a list,
 * with a text for each person.
 */
import { listed } from '../../money/text.ts';
import { type Currency, type Id, notification, type RenderedPush, reachesSomebody } from './notification.ts';
import { called, money, type Name } from './words.ts';

type Transfer = Currency & {
  settlementPath: string;
  fromId: string;
  toId: string;
  /** Those of the two who have left the group. */
  leftIds: string[];
  /** It is in the ledgers of the two. */
  inLedger: boolean;
};

/** A group's pages are closed to whoever has left it: what is open there stands on Home, or on the other person's page. */
function pageFor(transfer: Omit<Transfer, 'currency'>, reader: string): string {
  const { settlementPath, fromId, toId, leftIds, inLedger } = transfer;
  // Whoever is still in the group gets its page, even if the other side has left. If Ann owes Ben
  // and has left, Ben gets settlementPath, while Ann gets Ben's /user/ page when the transfer is
  // in their ledgers and Home when it is not.
  if (!leftIds.includes(reader)) return settlementPath;
  return inLedger ? `/user/${reader === fromId ? toId : fromId}` : '/';
}

type TransferSent = Currency & { settlementPath: string; fromName: Name; amount: number; toUserId: string };

export function renderTransferSent(input: TransferSent, actor: Id): RenderedPush {
  const amount = money(input.amount, input.currency);
  const title = `${called(input.fromName, 'Someone')} says they've sent your ${amount}`;
  const body = 'Tick it off once it lands in your account.';
  return notification('transfer.sent', actor, title, body, input.settlementPath, [input.toUserId]);
}

type TransferPaid = Transfer & {
  fromName: Name;
  toName: Name;
  amount: number;
  /** Its settle-up was reopened. */
  inOpenPeriod: boolean;
};

/** The other side hears of it; both do when somebody else marked it. */
export function renderTransferPaid(input: TransferPaid, actor: Id): RenderedPush {
  const { fromId, toId } = input;
  const amount = money(input.amount, input.currency);
  const payer = called(input.fromName, 'Someone');
  if (actor === fromId) {
    // The advice and the path are chosen as a pair, so that the text describes the page which
    // opens. A reopened settle-up, or a receiver who has left, leads to Home.
    const [step, path] =
      input.inOpenPeriod || input.leftIds.includes(toId)
        ? ['Say so on Home', '/']
        : ['Open the settle-up and tap ?', input.settlementPath];
    const title = `${payer} paid you ${amount}`;
    return notification('transfer.paid', actor, title, `Not in your account yet? ${step}.`, path, [toId]);
  }
  if (actor === toId) {
    const title = `${called(input.toName, 'Someone')} got your ${amount}`;
    const body = 'Marked as received. That one’s square.';
    return notification('transfer.paid', actor, title, body, pageFor(input, fromId), [fromId]);
  }
  // Neither side marked it, or the actor is unknown, so both names are spelled out. The fallback
  // is in lower case because it stands inside the line.
  const body = `${payer} → ${called(input.toName, 'someone')}: ${amount}`;
  const title = 'A transfer was marked as paid';
  // Both people get the same push and so the same path. As soon as one of them has left it must be
  // Home, since pageFor answers for a single reader.
  const path = input.leftIds.length ? '/' : input.settlementPath;
  return notification('transfer.paid', actor, title, body, path, [fromId, toId]);
}

/**
 * The payer is the one who reads this, so the payer's own name is not needed.
 */
type TransferFlagged = Omit<TransferPaid, 'fromName'>;

export function renderTransferFlagged(input: TransferFlagged, actor: Id): RenderedPush {
  const amount = money(input.amount, input.currency);
  const title = `${called(input.toName, 'Someone')} hasn’t got your ${amount} yet`;
  // In a reopened settle-up there is nothing to tap again, so the text points to the next one and
  // skips the advice below.
  if (input.inOpenPeriod) {
    const body = 'They marked it as not paid, so the next settle-up asks for it again.';
    return notification('transfer.flagged', actor, title, body, pageFor(input, input.fromId), [input.fromId]);
  }
  // A transfer in the ledgers leads to the receiver's page, whether or not the payer has left.
  // Otherwise pageFor gives the settle-up, or Home for a payer who has left.
  const [next, path] = input.inLedger
    ? ['and let them know', `/user/${input.toId}`]
    : ['then tap Paid again', pageFor(input, input.fromId)];
  const body = `They marked it as not paid. Check it went through, ${next}.`;
  return notification('transfer.flagged', actor, title, body, path, [input.fromId]);
}

/**
 * now is the part paid at once and iou the part put off; both are in currency units.
 */
type TransferIou = Transfer & { fromName: Name; toName: Name; iou: number; now: number };

/** The payer hears of it where the receiver took back what had arrived, after one of them had left. */
export function renderTransferIou(input: TransferIou, actor: Id): RenderedPush {
  const payer = called(input.fromName, 'Someone');
  const later = money(input.iou, input.currency);
  if (actor === input.toId) {
    const title = `You still owe ${called(input.toName, 'someone')} ${later}`;
    const body = 'It’s in your ledger with them now.';
    return notification('transfer.iou', actor, title, body, `/user/${input.toId}`, [input.fromId]);
  }
  // With now 3 and iou 2 this reads "Ann paid $3.00 and owes you $2.00"; with now 0 and iou 5,
  // "Ann will pay you $5.00 later".
  const title =
    input.now > 0
      ? `${payer} paid ${money(input.now, input.currency)} and owes you ${later}`
      : `${payer} will pay you ${later} later`;
  // Refusing takes the settle-up's page, so the hint goes as soon as one of the two has left. Its
  // leading space joins it to the sentence before.
  const refusal = input.leftIds.length ? '' : ' Not okay? Open the settle-up and tap •••.';
  const body = `It’s an IOU on your ledger with them now.${refusal}`;
  return notification('transfer.iou', actor, title, body, pageFor(input, input.toId), [input.toId]);
}

/**
 * left is the amount still to pay, not to be confused with leftIds, the people who have left the
 * group.
 */
type TransferLeft = Transfer & { toName: Name; left: number };

export function renderTransferIouRefused(input: TransferLeft, actor: Id): RenderedPush {
  const title = `${called(input.toName, 'Someone')} isn’t okay with an IOU`;
  const body = `The ${money(input.left, input.currency)} is back to pay now. Open the settle-up to pay it.`;
  return notification('transfer.iou_refused', actor, title, body, input.settlementPath, [input.fromId]);
}

export function renderTransferNudge(input: TransferLeft, actor: Id): RenderedPush {
  const left = money(input.left, input.currency);
  const title = `${called(input.toName, 'Someone')} sent a reminder about ${left}`;
  const body = 'Open the settle-up to pay it, or tap Paid if you already have.';
  return notification('transfer.nudge', actor, title, body, input.settlementPath, [input.fromId]);
}

type TransferReminder = TransferLeft & { tripName?: Name; period?: Name };

/**
 * Nobody in particular sends this one, so it takes no actor and passes null.
 */
export function renderTransferReminder(input: TransferReminder): RenderedPush {
  const { tripName, period } = input;
  const owed = `${called(input.toName, 'Someone')} ${money(input.left, input.currency)}`;
  const title = tripName ? `You still owe ${owed} for ${tripName}` : `You still owe ${owed}`;
  // The period is named when there is no trip, as a trip already stands in the title. The trailing
  // space parts it from the next sentence.
  const origin = !tripName && period ? `From the ${period} settle-up. ` : '';
  const body = `${origin}Tap Paid if you’ve already sent it.`;
  // A transfer with nothing left to pay still gives a push, but one without recipients, so a
  // caller need not check the amount first.
  const recipients = input.left > 0 ? [input.fromId] : [];
  return notification('transfer.reminder', null, title, body, pageFor(input, input.fromId), recipients);
}

type SettlementLocked = Currency & {
  actorName: Name;
  tripName?: Name;
  /** The trip was settled before; this is with what came later. */
  anew: boolean;
  settlementPath: string;
  leftIds: string[];
  payments: {
    fromId: string;
    fromName: Name;
    toId: string;
    toName: Name;
    amount: number;
    /** One of the two had left before. */
    inLedger: boolean;
  }[];
  toldIds: string[];
};

/** Everybody hears what they pay or get. */
export function renderSettlementLocked(input: SettlementLocked, actor: Id): RenderedPush[] {
  const { payments, settlementPath, leftIds, currency } = input;
  const step = input.anew ? 'recalculated' : 'settled up';
  const title = `${called(input.actorName, 'Someone')} ${step} ${input.tripName ?? 'the house'}`;
  const sum = (name: Name, amount: number) => `${called(name, 'someone')} ${money(amount, currency)}`;
  // Builds one person's push from the payments they are part of, on either side.
  const tell = (person: string) => {
    const own = payments.filter(({ fromId, toId }) => fromId === person || toId === person);
    // Payments to make now and debts already in the ledger need different advice, so they are
    // listed apart. What comes in is not split this way.
    const paid = (inLedger: boolean) =>
      own
        .filter((payment) => payment.fromId === person && payment.inLedger === inLedger)
        .map(({ toName, amount }) => sum(toName, amount));
    const gets = own
      .filter(({ toId }) => toId === person)
      .map(({ fromName, amount }) => sum(fromName, amount));
    const [pays, owes] = [paid(false), paid(true)];
    // An empty list gives 0 here instead of a text, and the filter takes it out before the lines
    // are joined.
    const lines = [
      pays.length && `You pay ${listed(pays, 'and')}. Tap Paid once you’ve sent it.`,
      owes.length && `You owe ${listed(owes, 'and')}, which is in your ledger now.`,
      gets.length && `Coming to you: ${listed(gets, 'and')}.`,
    ].filter(Boolean);
    const body = lines.join(' ') || 'You have nothing to pay or to get.';
    // There is room for one link, so for somebody who has left, their first payment decides it:
    // the other person's page if it is in the ledger, Home if not. Without payments the settle-up
    // is the path.
    const path = own[0] ? pageFor({ ...own[0], settlementPath, leftIds }, person) : settlementPath;
    return notification('settlement.locked', actor, title, body, path, [person]);
  };
  return input.toldIds.map(tell).filter(reachesSomebody);
}

type SettlementClosed = { trip?: { id: string; name: string } | null; houseMemberIds: string[] };

export function renderSettlementClosed({ trip, houseMemberIds }: SettlementClosed, actor: Id): RenderedPush {
  // A missing trip and a null one both mean the house, which has its own words and page.
  if (trip) {
    const title = `${trip.name} is settled ✓`;
    const body = 'Every transfer is done. Nice trip.';
    return notification('settlement.closed', actor, title, body, `/trip/${trip.id}`, houseMemberIds);
  }
  const body = 'A settlement period closed. Balances start fresh from today.';
  return notification('settlement.closed', actor, 'The house is all square', body, '/settle', houseMemberIds);
}

type SettlementReopened = {
  adminName: Name;
  /** How many payments it had that are done. */
  paidCleared: number;
  houseMemberIds: string[];
};

export function renderSettlementReopened(input: SettlementReopened, actor: Id): RenderedPush {
  const { paidCleared: paid } = input;
  const title = `${called(input.adminName)} reopened the settle-up`;
  // For 0 this holds the plural wording, which the check on the next statement leaves out. 1 needs
  // its own sentence because the verb changes too: "1 payment … counts", "3 payments … count".
  const kept =
    paid === 1 ? '1 payment marked paid still counts. ' : `${paid} payments marked paid still count. `;
  const body = `${paid > 0 ? kept : ''}Its expenses are open again — settle again to work out who pays whom.`;
  return notification('settlement.reopened', actor, title, body, '/settle', input.houseMemberIds);
}

type TripEnded = { tripName: string; tripId: string; houseMemberIds: string[] };

export function renderTripEnded(input: TripEnded, actor: Id): RenderedPush {
  const body = 'Time to settle up — open the trip to see who pays whom.';
  const path = `/trip/${input.tripId}`;
  return notification('trip.ended', actor, `${input.tripName} has ended`, body, path, input.houseMemberIds);
}
