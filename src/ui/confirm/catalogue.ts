import type { ConfirmCard, ConfirmContext, ConfirmEntry, ConfirmText, TextContext } from './entry';
import { sheetQuestions } from './sheet-questions';
import { typedQuestions } from './typed-questions';
import { undoableSteps } from './undoable-steps';

/** Every question that the app asks before a step that removes, discards, leaves or changes shared things. */
const CONFIRM = { ...typedQuestions, ...undoableSteps, ...sheetQuestions };

export type ConfirmId = keyof typeof CONFIRM;
export type UndoableId = keyof typeof undoableSteps;

/** A question with all its texts filled in. */
export type ResolvedConfirm = Pick<ConfirmEntry, 'tier' | 'tone'> & {
  title?: string;
  body?: string;
  action: string;
  dismiss: string;
  toast?: string;
  typedKey?: string;
  typedPrompt?: string;
  card?: ConfirmCard;
};

export const specOf = (id: ConfirmId): ConfirmEntry => CONFIRM[id];

export function resolveConfirm(id: ConfirmId, context: ConfirmContext = {}): ResolvedConfirm {
  const entry = specOf(id);
  const words = textContext(context);
  const text = (of: ConfirmText | undefined) => (typeof of === 'function' ? of(words) : of);
  return {
    tier: entry.tier,
    tone: entry.tone,
    title: text(entry.title),
    body: text(entry.body),
    action: text(entry.action) ?? '',
    dismiss: entry.dismiss ?? 'Cancel',
    toast: text(entry.toast),
    typedKey: text(entry.typedKey),
    typedPrompt: text(entry.typedPrompt),
    card: entry.card && context.card,
  };
}

/** Whether the user has typed the key; capitals, the width of spaces and the shape of quotation marks don't count. */
export function typedMatches(typed: string, key: string | undefined): boolean {
  const wanted = plainWords(key ?? '');
  return wanted !== '' && plainWords(typed) === wanted;
}

/** What looks the same is the same, whichever keyboard wrote it: nobody can type what they cannot see. */
const plainWords = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/[\u00AD\u200B-\u200F\u2060\uFEFF]|\uFE0E|\uFE0F/g, '')
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/[‘’]/g, "'")
    .replace(/[“”]/g, '"')
    .replace(/\p{Pd}|\u2212/gu, '-')
    .toLocaleLowerCase();

const textContext = ({
  groupName = '',
  detail = '',
  amount = '',
  flag = false,
  owed = '',
  toCome = '',
  inLedger = false,
  later,
  name = '',
  count = 0,
  groupType = 'house',
  approvers = '',
  manyApprovers = false,
}: ConfirmContext): TextContext => ({
  groupName,
  detail,
  amount,
  flag,
  owed,
  toCome,
  inLedger,
  later,
  name,
  count,
  groupType,
  approvers,
  manyApprovers,
});
