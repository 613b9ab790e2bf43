/*
 * Connects the state of a new or edited split to the shared sheet for ways of splitting. Values
 * flow down from the form and its result, and the callbacks hand changes back to the form, so
 * nothing is kept here. The list of items is passed in as the sheet's body for that method.
 */
import { ExpenseSplitSheet, steppedWeights } from '@/expenses';
import { ItemsCard } from '@/receipts/parts';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { FRIEND_METHODS, type FriendMethod } from '../engine/friend-split';
import { detailOf } from './form-words';
import { ME } from './split-draft';
import type { NewSplitState } from './use-new-split';

/**
 * Goes to both the sheet and the stepping of weights, so the two keep the same upper limit.
 */
const MAX_WEIGHT = 9;

/** Where the user decides who pays how much of the bill. */
export function MethodSheet({ split }: { split: NewSplitState }) {
  const { form, people, sheet, setSheet } = split;
  const { table, weights, outIds, result, totalCents, amounts } = form;

  // The sheet is ready when there are cents and no problem. While the split waits for items the
  // problem isn't shown, but it still keeps the sheet from being ready.
  return (
    <ExpenseSplitSheet
      visible={sheet === 'split'}
      onClose={() => {
        // An amount still being typed is taken over before the sheet goes, so closing doesn't lose
        // it.
        amounts.commitTyping();
        form.lines.setToast(null);
        setSheet(null);
      }}
      totalCents={totalCents}
      currency="AUD"
      methods={FRIEND_METHODS}
      method={form.method}
      onMethod={(method) => form.chooseMethod(method as FriendMethod)}
      people={table.map((key) => ({ face: people.faceOf(key), label: people.shortNameOf(key) }))}
      cents={result.cents}
      cover={result.cover}
      payerId={ME}
      outIds={outIds}
      onToggle={form.toggleOut}
      weights={weights}
      maxWeight={MAX_WEIGHT}
      onStep={(key, by) => form.change({ weights: steppedWeights(table, weights, key, by, MAX_WEIGHT) })}
      amounts={amounts}
      leftCents={form.leftCents}
      itemsBody={<Items split={split} />}
      ready={result.problem === null && result.cents !== null}
      problem={split.waitsForItems ? null : result.problem}
      detail={detailOf(form, people.shortNameOf)}
      keptLine={form.keptLine}
    />
  );
}

function Items({ split: { form, people, photo, photoUri, setSheet } }: { split: NewSplitState }) {
  const { table, removed } = form;
  // Owners are listed in table order, with removed friends after them, since they can still own
  // items.
  return (
    <ItemsCard
      lines={form.lines}
      noDiscounts
      preview={form.result}
      currency="AUD"
      scannedLines={form.scannedLines}
      faces={table.map(people.faceOf)}
      faceOf={people.faceOf}
      firstName={people.shortNameOf}
      inOrder={(keys) => [...table, ...removed.map(({ key }) => key)].filter((key) => keys.includes(key))}
      isTrip={false}
      itemsPending={photo.itemsPending}
      cashOutCents={null}
      photoUri={photoUri}
      onScan={() => {
        // The photo sheet is asked for after this one has closed, so that the two are not open
        // together.
        setSheet(null);
        afterSheets(() => setSheet('photo'));
      }}
    />
  );
}
