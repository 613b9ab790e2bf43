import { unlinkErrorMessage } from '@/core/invitations/friend-codes';
import { removeFriend } from '@/core/people/friendships';
import { codeOf, failureWords } from '@/core/problems';
import type { LedgerFriendRecord } from '@/money/records';
import { fetchDirectLedgerBalance, fetchWholeDirectLedger } from '../ledger/direct-ledger-data';
import { deleteFriend, unlinkLedger } from '../ledger/ledger-friends';

type Ties = {
  /** The ledger is shared. */
  linked: boolean;
  /** Their account, where the two are friends. */
  friendId: string | null;
};

/**
 * Deletes a friend's row with its ledger, and ends the friendship. Each call is a try, which goes on from where the one
 * before failed. `notSquare` throws: the other person may have written something since the page was opened, and even
 * since the step before.
 */
export function removalSteps(row: LedgerFriendRecord, { linked, friendId }: Ties, notSquare: () => never) {
  let shared = linked;
  return async (): Promise<void> => {
    if (shared) {
      if ((await fetchDirectLedgerBalance(row.id)).balanceCents !== 0) notSquare();
      await unlinkLedger(row.id);
      shared = false;
    }
    const rows = await fetchWholeDirectLedger(row.id);
    if (rows.reduce((sum, { signed_cents }) => sum + signed_cents, 0) !== 0) notSquare();
    await deleteFriend(
      row,
      rows.filter(({ mine }) => mine),
    );
    if (friendId) await removeFriend(friendId).catch(() => {});
  };
}

export const removalFailure = (error: unknown): string =>
  codeOf(error).startsWith('WF') ? unlinkErrorMessage(error) : failureWords(error, 'Could not remove them.');
