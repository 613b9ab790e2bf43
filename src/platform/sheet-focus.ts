/** For what opens over a page, as long as it is drawn. Phones move the focus themselves. */
export const useSheetFocus = (_name?: string): void => {};

/** For a sheet over the whole app, as long as it is drawn: nobody gets behind it. Phones see to that themselves. */
export const useSheetHold = (): void => {};
