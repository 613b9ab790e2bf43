import type { GroupMemberRecord } from '@/core/records';
import type { NameOf } from '@/money/person-labels';
import type { ReceiptLinesState } from '@/receipts';
import type { SplitPerson } from '@/ui/form';
import type { PersonFace } from '@/ui/people';
import type { StoredExpense } from '../stored-expense';

/** What a split depends on besides the user's choices about it. */
export type SplitContext = {
  /** The expense that is being changed. */
  original: StoredExpense | null;
  /** Its shares. */
  stored: ReadonlyMap<string, number> | null;
  /** Those of people who have left, which stay as they are. */
  kept: Split;
  /** Its amount or split has changed, so that its shares no longer hold. */
  resplit: boolean;
  members: readonly GroupMemberRecord[];
  memberIds: readonly string[];
  /** The same people in the form's order. */
  ordered: readonly string[];
  inOrder: (ids: readonly string[]) => string[];
  totalCents: number;
  currency: string;
  seed: string;
  isTrip: boolean;
  payerId: string;
  meId: string;
  lines: Pick<ReceiptLinesState, 'items' | 'editing'>;
  /** The lines are still being read. */
  itemsPending: boolean;
  faceOf: (userId: string) => PersonFace;
  labelOf: NameOf;
  firstName: NameOf;
};

/** Who pays how much, in cents. */
export type Split = ReadonlyMap<string, number>;
export type Presence = ReadonlyMap<string, number>;
/** Somebody with what they owe. */
export type OwesPerson = SplitPerson & { cents: number };
