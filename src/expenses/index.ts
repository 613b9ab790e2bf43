/** Parts of the expense form that other forms are made of. They read no session and know no house. */

export { AmountWell } from './form/amount-well';
export { CategoryChip, CategoryCircle } from './form/category-marks';
export { FormRow, FormRows, RowValue } from './form/form-rows';
export { OwesStrip } from './form/owes-strip';
export { WhatField } from './form/what-field';
export { steppedWeights } from './split/share-weights';
export { ExpenseSplitSheet } from './split/split-sheet';
export { useSplitAmounts } from './split/use-split-amounts';
