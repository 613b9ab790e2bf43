/** What Home tells of the house's routines. Rosters and checklists have front modules of their own. */
export { isAwayToday } from './away/absence-data';
export { useShoppingItems } from './shopping/use-shopping-items';
