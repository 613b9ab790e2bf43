/** A trip's checklist, as the trip's page shows it. */
export { fetchChecklistItem } from './checklist-data';
export { ChecklistTab } from './checklist-tab';
