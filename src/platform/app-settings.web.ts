import type * as phone from './app-settings';

// A page can't open the browser's settings.
export const openAppSettings: typeof phone.openAppSettings = null;
