import { type Href, router } from 'expo-router';
import { afterClosing } from '@/shell/navigation/leave';

/** Leaves a sheet for another screen. */
export const leaveSheetFor = (path: Href, how: 'push' | 'navigate' = 'push') =>
  afterClosing(() => router[how](path), 260);
