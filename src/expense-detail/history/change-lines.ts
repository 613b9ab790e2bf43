/*
 * Turns recorded edits of an expense into sentences for its history. A group is split into rows,
 * each row into the changes worth telling, and each change into sentences by its field; key, time
 * and money flag are added last. A request that isn't applied yet goes through the same path, so
 * it reads like the history it would become. Rows of the older form skip the wording by field and
 * print plain "from → to" text.
 */
import type { ExpenseEditRecord } from '@/core/expenses/change-requests';
import { andList } from '@/core/expenses/change-rules';
import { resplitReason } from '@/core/push-events/words';
import { categoryLabel } from '@/money/categories';
import { dateStr, prettyDate } from '@/money/dates';
import { formatCents } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import type { SplitMode } from '@/money/records';
import { SPLIT_MODES } from '@/money/split-modes';
import type { HistoryGroup } from './groups';
import { sharesOf } from './person-block';
import type { ExpenseHistoryRecord, ExpenseSnapshot, HistoryChange } from './records';

/** One sentence about one changed field. */
export type ChangeLine = {
  /** "row:field:number" */
  key: string;
  text: string;
  /** Whether the change moved money. */
  money: boolean;
  at: string;
  /** Who shares the expense now, and who no longer does. */
  people?: { userId: string; state: 'added' | 'kept' | 'removed' }[];
  /** A second sentence, shown below the first. */
  note?: string;
  /** A receipt line that changed hands. */
  moved?: { from: string[]; to: string[] };
  photo?: PhotoPair;
};

/** The receipt's photo before and after a change, by their storage paths. */
export type PhotoPair = {
  /**
   * Null when the expense had no photo on that side of the change.
   */
  before: string | null;
  after: string | null;
  beforeGone: boolean;
  afterGone: boolean;
  /** Why a photo is gone. */
  removed: string | null;
};

/** What the sentences are written with. */
export type Wording = {
  /**
   * Must give "You" for the viewer: the order of people and the note about days away compare
   * against that very word.
   */
  nameOf: NameOf;
  currency: string;
  /** The expense's present photo, which is never gone. */
  currentPhoto: string | null;
};

/**
 * Serves two ends: it marks the lines about money, and it tells changesOf whether a row already
 * explains why the shares moved.
 */
const MONEY_FIELDS = [
  'amount',
  'payer',
  'participants',
  'shares',
  'split_mode',
  'item_owner',
  'item_units',
  'item_added',
  'item_removed',
  'item_price',
  'billing_period',
  'resplit',
];

/** All sentences of an edit, those about money first. */
export function changeLines(group: HistoryGroup, wording: Wording): ChangeLine[] {
  const lines = group.entries.flatMap((row) => entryLines(row, wording));
  // Two passes keep the recorded order within each half: description, amount, date, payer becomes
  // amount, payer, description, date.
  return [...lines.filter(({ money }) => money), ...lines.filter(({ money }) => !money)];
}

export function entryLines(row: ExpenseHistoryRecord, wording: Wording): ChangeLine[] {
  // A change can give no sentence, one or two, so the index in the key counts sentences. Somebody
  // added and somebody taken off in one change end in "participants:0" and "participants:1", which
  // keeps the keys apart.
  return changesOf(row)
    .flatMap((change) => sentences(row, change, wording).map((sentence) => ({ change, sentence })))
    .map(({ change: { field }, sentence }, index) => ({
      key: `${row.id}:${field}:${index}`,
      money: MONEY_FIELDS.includes(field),
      at: row.created_at,
      ...sentence,
    }));
}

/** Other weights or amounts between the same people show in the shares alone. */
function changesOf({ changes, legacy, before, after }: ExpenseHistoryRecord): HistoryChange[] {
  const told = changes ?? [];
  // New piece counts don't count as telling the shares, so a row with only item_units still gets a
  // line with the amounts.
  const tellsShares = ({ field }: HistoryChange) => field !== 'item_units' && MONEY_FIELDS.includes(field);
  // Without both snapshots there is nothing to compare, and a row that already names a money
  // change needs no second explanation.
  if (legacy || !before || !after || told.some(tellsShares)) return told;
  const [from, to] = [sharesOf(before), sharesOf(after)];
  // Looks at the ids of both sides, so a person present on one side only counts as a difference.
  // From 500 and 500 to 750 and 250 a shares change is put in front of the others.
  const same = Object.keys({ ...from, ...to }).every((id) => from[id] === to[id]);
  return same ? told : [{ field: 'shares', from, to }, ...told];
}

/** What a request would change, in the words of the history. */
export const requestedChanges = (request: ExpenseEditRecord, wording: Wording): string[] =>
  entryLines({ ...NOT_YET, ...request, created_at: request.edited_at }, wording).map(({ text }) => text);

/**
 * Fills in what a history row has and a request may lack; the request is spread over it, so its
 * own values win. While the snapshots stay null, changesOf adds no shares line.
 */
const NOT_YET = {
  kind: 'edit',
  actor_id: null,
  approved_by: null,
  legacy: false,
  before: null,
  after: null,
  photo_removed_paths: null,
  photo_removed_reason: null,
} as const;

type Sentence = Pick<ChangeLine, 'text' | 'people' | 'note' | 'moved' | 'photo'>;

/** A field without a wording gives none. */
function sentences(row: ExpenseHistoryRecord, change: HistoryChange, wording: Wording): Sentence[] {
  const { field, from, to } = change;
  // The raw field name serves as the label here, so this has to come before the switch, whose
  // cases expect the newer shapes.
  if (row.legacy) return [{ text: `${field}: ${oldWord(change, from)} → ${oldWord(change, to)}` }];

  const { nameOf } = wording;
  const item = textOf(change.item);
  // Recorded values are untyped, and a missing price counts as zero.
  const price = (cents: unknown) => formatCents(Number(cents ?? 0), wording.currency);
  const names = (ids: string[]) => andList(ids.map(nameOf));

  switch (field) {
    case 'amount':
      return [{ text: `Amount ${price(from)} → ${price(to)}` }];
    case 'payer':
      return [{ text: `Paid by ${nameOf(textOf(to))}, not ${nameOf(textOf(from))}` }];
    case 'participants':
      return participantSentences(row, change, wording);
    case 'shares':
      return [{ text: shareSentence(change, nameOf, price) }];
    case 'split_mode':
      return [{ text: `Split ${splitLabel(from)} → ${splitLabel(to)}` }];
    case 'item_owner': {
      const moved = { from: idsOf(from), to: idsOf(to) };
      const line = `${item} · ${price(change.price_cents)} moved`;
      // No new owner means the line belongs to everybody again, so the sentence ends in "to
      // shared" and leaves out who had it.
      if (!moved.to.length) return [{ text: `${line} to shared`, moved }];
      // Empty when the line was shared before: "Milk · $3.00 moved to Ben", without a "from".
      const source = moved.from.length ? ` from ${names(moved.from)}` : '';
      return [{ text: `${line}${source} to ${names(moved.to)}`, moved }];
    }
    case 'item_units':
      return [{ text: `${item}: ${unitsSentence(change, nameOf)}` }];
    case 'item_added': {
      const owners = idsOf(change.owners);
      return [{ text: `Added ${item} · ${price(to)}${owners.length ? ` for ${names(owners)}` : ''}` }];
    }
    case 'item_removed':
      return [{ text: `Removed ${item} · ${price(from)}` }];
    case 'item_price':
      return [{ text: `${item} ${price(from)} → ${price(to)}` }];
    case 'billing_period': {
      // Empty if there was no period before, which drops the arrow as well: only the new period is
      // printed, or "none".
      const was = period(from);
      return [{ text: `Billing period ${was && `${was} → `}${period(to) || 'none'}` }];
    }
    case 'resplit':
      return [{ text: 'Re-split by days home', note: awayNote(change, nameOf) }];
    case 'description':
      return [{ text: `Renamed “${textOf(from)}” → “${textOf(to)}”` }];
    case 'vendor':
      return [{ text: `Shop ${textOf(from) || '—'} → ${textOf(to) || '—'}` }];
    case 'date': {
      // The bill's own days: a moment may be of another day where the phone is.
      const [old, now] = [dayText(change.from_date || from), dayText(change.to_date || to)];
      // Compares the days as printed, so two moments on one day are told as a change of time, not
      // as a date turning into itself.
      return [{ text: old === now ? 'Changed the time it was paid' : `Date ${old} → ${now}` }];
    }
    case 'category':
      return [{ text: `Category ${categoryLabel(textOf(from))} → ${categoryLabel(textOf(to))}` }];
    case 'photo':
      return [photoSentence(row, change, wording.currentPhoto)];
    default:
      return [];
  }
}

function participantSentences(
  row: ExpenseHistoryRecord,
  change: HistoryChange,
  wording: Wording,
): Sentence[] {
  const [old, now] = [idsOf(change.from), idsOf(change.to)];
  const added = now.filter((id) => !old.includes(id));
  const removed = old.filter((id) => !now.includes(id));
  const names = (ids: string[]) => andList(ids.map(wording.nameOf));
  // Goes with one sentence only, or the same people and note would show twice. From you and Ben to
  // you and Cara, "Added Cara" carries it and "Took Ben off" stays bare; with nobody added, the
  // second sentence takes it.
  const details: Omit<Sentence, 'text'> = {
    people: [
      ...now.map((userId) => ({ userId, state: added.includes(userId) ? 'added' : 'kept' }) as const),
      ...removed.map((userId) => ({ userId, state: 'removed' }) as const),
    ],
    note: cutNote(row, wording.currency),
  };

  // Stays empty when both lists hold the same people, such as in another order.
  const lines: Sentence[] = [];
  if (added.length) lines.push({ text: `Added ${names(added)} to the shared split`, ...details });
  if (removed.length) {
    lines.push({ text: `Took ${names(removed)} off the split`, ...(added.length === 0 && details) });
  }
  return lines;
}

/** "Shares: You $5.00 → $7.50, Ben $5.00 → $2.50" */
function shareSentence({ from, to }: HistoryChange, nameOf: NameOf, price: (cents: unknown) => string) {
  const [old, now] = [from ?? {}, to ?? {}] as [Values, Values];
  // A person missing on one side is priced at zero there, so joining reads "$0.00 → $5.00".
  const changed = changedPeople(old, now, nameOf);
  return `Shares: ${changed.map((id) => `${nameOf(id)} ${price(old[id])} → ${price(now[id])}`).join(', ')}`;
}

/** Who takes how many pieces of a line: "You 1 → 2, Ben 3 → 2" */
function unitsSentence({ from, to }: HistoryChange, nameOf: NameOf): string {
  const [old, now] = [from ?? {}, to ?? {}] as [Values, Values];
  // No count above zero on the new side means the line is no longer divided by pieces.
  if (!Object.values(now).some(Boolean)) return `equal parts for ${andList(Object.keys(now).map(nameOf))}`;
  // Old numbers are shown only if there were some: from no counts to 2 and 1 reads "You 2, Ben 1",
  // without "0 →".
  const counted = Object.values(old).some(Boolean);
  return changedPeople(old, now, nameOf)
    .map((id) => `${nameOf(id)} ${counted ? `${old[id] ?? 0} → ` : ''}${now[id] ?? 0}`)
    .join(', ');
}

type Values = Record<string, number | null | undefined>;

/** The people whose value is another one now, the viewer first. */
const changedPeople = (old: Values, now: Values, nameOf: NameOf): string[] =>
  Object.keys({ ...old, ...now })
    .filter((id) => old[id] !== now[id])
    .sort((a, b) => Number(nameOf(b) === 'You') - Number(nameOf(a) === 'You'));

/** How the equal share of everybody changed, when it was equal before and after. */
function cutNote({ before, after }: ExpenseHistoryRecord, currency: string): string | undefined {
  const [old, now] = [before && sharedCut(before), after && sharedCut(after)];
  // Says nothing unless both sides were split equally and the cut differs.
  if (old === null || now === null || old === now) return undefined;
  const money = (cents: number) => formatCents(cents, currency);
  return `Everyone’s shared cut went from ${money(old)} to ${money(now)}.`;
}

/**
 * Equal allows for the odd cent: 1000 among three is 334, 333, 333, a spread of 1, and gives 334.
 * Shares of 500 and 300 give null, and so does a single person, who shares with nobody.
 */
function sharedCut(snapshot: ExpenseSnapshot): number | null {
  const shares = Object.values(sharesOf(snapshot));
  const largest = Math.max(...shares);
  return shares.length > 1 && largest - Math.min(...shares) <= 1 ? largest : null;
}

function awayNote({ subject, away_days }: HistoryChange, nameOf: NameOf): string | undefined {
  if (!subject) return undefined;
  const name = nameOf(subject);
  // The last argument tells whether the person away is the viewer. Null becomes undefined, as
  // `note` is optional.
  return resplitReason(name, away_days, name === 'You') ?? undefined;
}

function photoSentence(
  row: ExpenseHistoryRecord,
  change: HistoryChange,
  currentPhoto: string | null,
): Sentence {
  // Turns an empty path into null, the one value that the checks below take for "no photo".
  const [before, after] = [textOf(change.from) || null, textOf(change.to) || null];
  const paths = row.photo_removed_paths ?? [];
  const reason = row.photo_removed_reason;
  // Recorded paths decide when there are any. Without them a reason alone marks the photos of both
  // sides as gone, except the one the expense still shows.
  const isGone = (path: string | null) =>
    path !== null && path !== currentPhoto && (paths.length ? paths.includes(path) : Boolean(reason));
  const [beforeGone, afterGone] = [isGone(before), isGone(after)];
  // Set only if a photo is gone; one listed without a reason counts as removed by settlement.
  const removed = beforeGone || afterGone ? (reason ?? 'settlement') : null;
  // Nothing to a photo is "Added a", one photo to another "Replaced the", a photo to nothing
  // "Removed the".
  const step = !before ? 'Added a' : after ? 'Replaced the' : 'Removed the';
  return { text: `${step} receipt photo`, photo: { before, after, beforeGone, afterGone, removed } };
}

const textOf = (value: unknown) => String(value ?? '');
/** Once each: somebody who has claimed a spot may have shared an expense with it. */
const idsOf = (value: unknown) => (Array.isArray(value) ? [...new Set(value.map(textOf))] : []);
/** Rows of the older form hold words, but for these keys. */
function oldWord({ field }: HistoryChange, value: unknown): string {
  if (field === 'category') return categoryLabel(textOf(value));
  return field === 'split' ? splitLabel(value) : textOf(value);
}
/**
 * A mode not in the table is shown by its own word instead of failing.
 */
const splitLabel = (mode: unknown) => SPLIT_MODES[mode as SplitMode]?.inHistory ?? textOf(mode);

/** Only a bill by days has one. */
function period(value: unknown): string {
  // One end is enough for a period; dayText prints a dash for the other.
  const { start, end } = (value ?? {}) as { start?: string | null; end?: string | null };
  return start || end ? `${dayText(start)} – ${dayText(end)}` : '';
}

/** "5 Jan 2025", for a calendar day or for a moment, whose day is the phone's. */
function dayText(value: unknown): string {
  const text = textOf(value);
  if (!text) return '—';
  // Ten characters are a calendar day such as 2025-01-05 and must not pass through Date, which
  // reads it as midnight UTC: west of Greenwich that is still the day before.
  return prettyDate(text.length === 10 ? text : dateStr(new Date(text)));
}
