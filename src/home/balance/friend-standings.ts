import type { LedgerLine } from '@/money/friend-ledger';
import type { LedgerEntryRecord } from '@/money/records';

/** How it stands with one friend: above 0 when they owe the user, and from which day on it has had that sign. */
type Standing = { cents: number; since: string | null };

type Line = Pick<LedgerLine, 'friendId' | 'cents'> & {
  entry: Pick<LedgerEntryRecord, 'id' | 'occurred_on' | 'created_at'>;
};

/** One per friend, worked out on the phone as the backend's summary does it. */
export function friendStandings(lines: readonly Line[]): Standing[] {
  const byFriend = new Map<string, Line[]>();
  for (const line of lines) byFriend.set(line.friendId, [...(byFriend.get(line.friendId) ?? []), line]);
  return [...byFriend.values()].map(standingOf);
}

function standingOf(lines: readonly Line[]): Standing {
  const standing: Standing = { cents: 0, since: null };
  for (const { cents, entry } of [...lines].sort(inTime)) {
    const before = standing.cents;
    standing.cents += cents;
    if (standing.cents === 0) standing.since = null;
    else if (Math.sign(standing.cents) !== Math.sign(before)) standing.since = entry.occurred_on;
  }
  return standing;
}

const moment = ({ entry }: Line) => `${entry.occurred_on}|${entry.created_at}|${entry.id}`;
const inTime = (a: Line, b: Line) => (moment(a) < moment(b) ? -1 : 1);
