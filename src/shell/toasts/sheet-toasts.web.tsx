/** In a browser the app's toasts stand above every sheet. */
export const SheetToasts = () => null;
