/** For every sheet route: on a phone it covers the app's toasts, and shows them itself. */
export { ToastHost as SheetToasts } from './toast-host';
