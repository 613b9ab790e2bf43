/** Whether the app offers trips. */
export const TRAVEL_LAUNCHED = true;
/** Whether the app offers splitting bills with friends. */
export const SPLIT_BILLS_LAUNCHED = true;
