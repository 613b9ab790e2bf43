/** An open invitation to share a ledger with the account that sent it. */
export type LedgerInvite = {
  id: string;
  from_user: string;
  name: string | null;
  username: string | null;
  avatar_url: string | null;
  created_at: string;
};

/** Somebody in the user's ledger; linked when they share it from an account of their own. */
export type LedgerFriend = {
  id: string;
  name: string;
  linked_user_id: string | null;
  avatar_path: string | null;
};

/** What this page needs of the user's ledgers, in one place until the ledgers themselves offer it. */
export const sharedLedgers = {
  fetchInvites: async (): Promise<LedgerInvite[]> => [],
  fetchFriends: async (_userId: string): Promise<LedgerFriend[]> => [],
  /** Answers the id of the user's ledger with the inviter, once accepted. */
  respond: async (_invite: LedgerInvite, _accept: boolean, _userId: string): Promise<string | null> => null,
};

export const useSignedPhotos = (_paths: string[]): ReadonlyMap<string, string> => NONE;
const NONE: ReadonlyMap<string, string> = new Map();
