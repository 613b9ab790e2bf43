import { errorWords } from '@/core/error-words';
import { JOIN_ORIGIN } from './join-codes';

/** How many days a friend's invitation code works. */
const FRIEND_INVITE_TTL_DAYS = 7;
/** How many days the e-mailed invitation to a shared ledger lasts. */
const LEDGER_INVITE_TTL_DAYS = 14;

/** Refusals around shared ledgers, and invitations to them. */
export const FRIEND_JOIN_ERROR = {
  NOT_FOUND: 'WF001',
  EXPIRED: 'WF002',
  USED: 'WF003',
  OWN: 'WF004',
  ALREADY_LINKED: 'WF005',
  NOT_HOUSEMATE: 'WF006',
  NO_SUCH_PERSON: 'WF007',
  NOT_YOURS: 'WF008',
  NOT_LINKED: 'WF009',
  TOO_SOON: 'WF010',
  UNLINK_FIRST: 'WF011',
  CARRY_FIXED: 'WF012',
  INVALID_EMAIL: 'WF013',
  NAME_REQUIRED: 'WF014',
} as const;

/** The code in capitals, when the text is one. */
export function normaliseFriendCode(text: string | null | undefined): string | null {
  const code = (text ?? '').trim().toUpperCase();
  return /^[0-9A-F]{8}$/.test(code) ? code : null;
}

export const friendInviteUrl = (code: string) =>
  `${JOIN_ORIGIN}/friend-invite/${encodeURIComponent(code.trim().toUpperCase())}`;

const TOO_MANY = 'Too many tries — give it an hour.';
const expired = (days: number) =>
  `That invitation has expired. Ask them to send a new one — they last ${days} days.`;

const joinSentences = {
  [FRIEND_JOIN_ERROR.NOT_FOUND]: 'We could not find that invitation. Check the link and try again.',
  [FRIEND_JOIN_ERROR.EXPIRED]: expired(FRIEND_INVITE_TTL_DAYS),
  [FRIEND_JOIN_ERROR.USED]:
    'That invitation has already been used. If you accepted it, they are already in your Ledger.',
  WR001: TOO_MANY,
};
const JOIN_FAILED = 'Could not accept that invitation.';

/** For accepting a friend's invitation. */
export const friendJoinErrorMessage = errorWords(joinSentences, JOIN_FAILED);

/** For adding somebody to one's ledger, who may have to accept. */
export const friendAddErrorMessage = errorWords(
  joinSentences,
  'Could not add them.',
  'That may not have worked.',
);

/** For the answer to an e-mailed invitation to a shared ledger. */
export const ledgerInviteErrorMessage = errorWords(
  { [FRIEND_JOIN_ERROR.EXPIRED]: expired(LEDGER_INVITE_TTL_DAYS), WR001: TOO_MANY },
  JOIN_FAILED,
);

/** For unlinking and deleting a shared ledger. */
export const unlinkErrorMessage = errorWords({ WR001: TOO_MANY }, 'Could not unlink this ledger.');
