/** Rows and fields that the split sheet and receipt lines are drawn with. They know nothing of the expense form. */
export { ChoiceRow } from './choice-row';
export { ListCard } from './list-card';
export { NameLine } from './name-line';
export { PersonLine, type SplitPerson } from './person-line';
export { PersonOption } from './person-option';
export { PriceField } from './price-field';
export { Stepper } from './stepper';
export { TickBox } from './tick-box';
