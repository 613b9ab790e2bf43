import type { TextInput } from 'react-native';
import { isAndroid } from '../base/tokens';

/**
 * After a press beside the field that one goes on writing in. In a browser every press takes the cursor; a phone leaves
 * the keyboard as it is.
 */
export function backToField(field: TextInput | null): void {
  if (!isAndroid) field?.focus();
}

/** Follows the field that one writes in when what grows above it pushes it away; on a phone the page does. */
export function keepInSight(field: TextInput | null): void {
  if (isAndroid || !field?.isFocused()) return;
  (field as unknown as HTMLElement).scrollIntoView({ block: 'nearest' });
}

/** Where one writes, in a browser: there `onSelectionChange` comes only once a key is up, and Enter may be down by then. */
export const cursorIn = (field: TextInput | null): number | undefined =>
  isAndroid ? undefined : (field as unknown as HTMLTextAreaElement | null)?.selectionEnd;
