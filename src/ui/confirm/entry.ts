import type { ActivityItem } from '@/money/activity-item';
import type { IconName } from '../icons/icon';
import type { AvatarProps } from '../people/avatar';

/** What a step acts on, shown above its question. */
export type ConfirmCard =
  | {
      kind: 'item';
      item: ActivityItem;
      /** How many further items the step acts on. */
      more?: number;
    }
  | ({ kind: 'line'; title: string; caption?: string } & (
      | { person: Pick<AvatarProps, 'id' | 'name' | 'imageUrl' | 'placeholder'>; icon?: undefined }
      | { icon: IconName; person?: undefined }
    ))
  | { kind: 'photo'; uri: string; label: string };

/** Names, amounts and counts for the texts of a question; each question reads those that it names. */
export type ConfirmContext = {
  /** The user's present house. */
  groupName?: string;
  /** A second name or text: the house being joined, an expense's description, a friend. */
  detail?: string;
  /** Formatted money, possibly with a date behind it. */
  amount?: string;
  /** What the user is owed besides an amount that they owe, as formatted money. */
  owed?: string;
  /** What others still have to pay the user in settle-ups, as formatted money. */
  toCome?: string;
  /** Their ledger takes it when they leave. */
  inLedger?: boolean;
  /** How much of the amounts it takes only with the next settle-up. */
  later?: 'part' | 'all';
  /** Chooses between the two forms of a text; the question says which is which. */
  flag?: boolean;
  name?: string;
  count?: number;
  groupType?: 'house' | 'trip';
  /** Who must agree, as one text. */
  approvers?: string;
  manyApprovers?: boolean;
  card?: ConfirmCard;
};

/** The context as texts read it: what the caller left out is blank. */
export type TextContext = Required<Omit<ConfirmContext, 'card' | 'later'>> & Pick<ConfirmContext, 'later'>;
export type ConfirmText = string | ((context: TextContext) => string | undefined);

export type ConfirmEntry = {
  /** Typed on a screen of its own, asked in a sheet, or done at once with a toast that takes it back. */
  tier: 'typed' | 'sheet' | 'undo';
  tone: 'destructive' | 'neutral';
  title?: ConfirmText;
  body?: ConfirmText;
  action: ConfirmText;
  dismiss?: string;
  toast?: ConfirmText;
  /** What the user types to confirm. */
  typedKey?: ConfirmText;
  typedPrompt?: ConfirmText;
  /** The question shows the card of its context. */
  card?: true;
};

type Wording = Omit<ConfirmEntry, 'tier' | 'tone'>;

export const typed = (wording: Wording): ConfirmEntry => ({
  tier: 'typed',
  tone: 'destructive',
  ...wording,
});
export const undoable = (wording: Wording): ConfirmEntry => ({
  tier: 'undo',
  tone: 'destructive',
  ...wording,
});
export const destructive = (wording: Wording): ConfirmEntry => ({
  tier: 'sheet',
  tone: 'destructive',
  ...wording,
});
export const neutral = (wording: Wording): ConfirmEntry => ({ tier: 'sheet', tone: 'neutral', ...wording });
