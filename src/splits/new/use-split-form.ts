import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { useKeepDraft, type useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { useSplitAmounts } from '@/expenses';
import { toggleIn } from '@/money/expense-filter';
import { sumOf } from '@/money/kept-shares';
import { amountsSplit, typedCents } from '@/money/per-person-amounts';
import { amountsTies } from '@/money/rounding';
import { useReceiptLines } from '@/receipts';
import { type FriendMethod, friendSplit } from '../engine/friend-split';
import type { HeldRounding } from '../engine/rounding';
import { keptLineOf } from './form-words';
import { ME, type SplitDraft, startingPeople } from './split-draft';
import { splitPhotoKey } from './split-photo';
import type { SplitPeople } from './use-split-people';

type Fields = Omit<SplitDraft, 'lines'>;

/** Which fields show what a photo filled in. */
export type PhotoMarks = { total?: boolean; description?: boolean };

type Options = {
  people: SplitPeople;
  start: SplitDraft;
  /** It begins with a saved split or a draft, whose way of splitting no photo changes. */
  resumed: boolean;
  /** It is a saved one. */
  isStored: boolean;
  held: HeldRounding | null;
  /** Lines are still being read from a photo. */
  itemsPending: boolean;
};

export type SplitForm = ReturnType<typeof useSplitForm>;

/** All that the form of a split holds, and what it comes to. */
export function useSplitForm({ people, start, resumed, isStored, held, itemsPending }: Options) {
  const [fields, setFields] = useState<Fields>(start);
  const change = (changed: Partial<Fields>) => setFields((before) => ({ ...before, ...changed }));
  const [fromPhoto, setFromPhoto] = useState<PhotoMarks>({});
  /** Saving was tried: what is missing may now show. */
  const [tried, setTried] = useState(false);
  const [error, setError] = useState('');
  /** The user has chosen how to split, so that no photo does. */
  const methodChosen = useRef(resumed);
  const dateChosen = useRef(false);
  const amountRef = useRef<TextInput>(null);
  const descriptionRef = useRef<TextInput>(null);

  const lines = useReceiptLines({
    initial: () => [...start.lines],
    table: [...fields.people, ...fields.removed.map(({ key }) => key)],
    sortName: (key) => (key === ME ? '' : people.faceOf(key).name),
    meId: ME,
  });

  const table = people.tableOf(fields.people);
  const totalCents = typedCents(fields.total);
  const kept = new Map(fields.removed.map(({ key, cents }) => [key, cents]));
  const restCents = Math.max(0, totalCents - sumOf(kept));
  const amounts = useSplitAmounts({
    state: fields.exactState,
    setState: (exactState) => change({ exactState }),
    table,
    totalCents: restCents,
    isStored,
    ties: amountsTies(fields.seed),
  });
  const exact = Object.fromEntries(table.map((key, index) => [key, amounts.cents[index] ?? 0]));
  const keptLine = keptLineOf(fields, people.shortNameOf);
  const result = friendSplit({
    method: fields.method,
    totalCents,
    table,
    kept,
    keptLine,
    meKey: ME,
    seed: fields.seed,
    held,
    weights: fields.weights,
    amounts: exact,
    outIds: fields.outIds,
    lines: lines.items,
    itemsPending,
    editingLine: lines.editing,
  });

  /** All that decides what everybody owes. */
  const moneyKey = JSON.stringify([
    fields.total,
    [...fields.people].sort(),
    fields.method,
    fields.outIds,
    table.map((key) => fields.weights[key] ?? 1),
    amounts.cents,
    lines.items.map(({ name, price, state }) => [name, price, state]),
  ]);

  return {
    ...fields,
    change,
    changePeople: (next: (people: readonly string[]) => readonly string[]) =>
      setFields((before) => ({ ...before, people: next(before.people) })),
    moneyKey,
    lines,
    table,
    totalCents,
    amounts,
    leftCents: totalCents > 0 ? amountsSplit(restCents, table, exact).leftCents : 0,
    keptLine,
    result,
    fromPhoto,
    setFromPhoto,
    tried,
    setTried,
    error,
    setError,
    methodChosen,
    dateChosen,
    amountRef,
    descriptionRef,
    chooseMethod(method: FriendMethod): void {
      methodChosen.current = true;
      amounts.commitTyping();
      change({ method });
    },
    toggleOut(key: string): void {
      change({ outIds: toggleIn(fields.outIds, key) });
    },
    /** Tells whether a saved split is still as it was. */
    fingerprint: JSON.stringify([
      fields.description,
      fields.spentOn,
      moneyKey,
      amounts.locked,
      splitPhotoKey(fields.photo),
    ]),
    /** There is work in a new split that leaving would lose. */
    begun:
      fields.description.trim() !== '' ||
      totalCents > 0 ||
      lines.items.length > 0 ||
      table.length > 1 ||
      fields.photo !== null,
    reset(to: SplitDraft): void {
      setFields(to);
      lines.closeRows();
      lines.setItems([...to.lines]);
      lines.setToast(null);
      setFromPhoto({});
      setTried(false);
      setError('');
      methodChosen.current = false;
      dateChosen.current = false;
    },
    focusSoon(field: 'amount' | 'description'): void {
      const ref = field === 'amount' ? amountRef : descriptionRef;
      requestAnimationFrame(() => ref.current?.focus());
    },
  };
}

/** Keeps a new split for a while after its screen has gone. */
export function useKeptSplit(
  form: SplitForm,
  draft: ReturnType<typeof useSheetDraft<SplitDraft>>,
  friendId: string | null,
) {
  const { description, total, spentOn, people, removed, seed, key, method, outIds, weights, exactState } =
    form;
  const { scannedLines, photo, lines, totalCents } = form;
  const isUntouched = people.join() === startingPeople(friendId).join();
  useKeepDraft(
    draft,
    {
      description,
      total,
      spentOn,
      people,
      removed,
      seed,
      key,
      method,
      outIds,
      weights,
      exactState,
      scannedLines,
      photo,
      lines: lines.items,
    },
    !description.trim() && totalCents === 0 && !lines.items.length && !photo && isUntouched,
  );
}
