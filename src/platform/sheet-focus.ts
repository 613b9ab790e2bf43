/** For a sheet as long as it is drawn. Phones move the focus themselves. */
export const useSheetFocus = (): void => {};
