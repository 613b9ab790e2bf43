/** For a sheet route that shows toasts of its own: on a phone it covers the app's. */
export { ToastHost as SheetToasts } from './toast-host';
