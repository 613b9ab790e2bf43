import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { useEffect } from 'react';
import { keepInApp } from '@/platform/layers';
import { useConfirm } from '@/shell/confirm';
import type { ConfirmId } from '@/ui/confirm';

/** Asks before anything takes the user away from a screen with unsaved input, but for a browser's closed tab. */
export function useLeaveGuard(blocked: boolean, question: ConfirmId): void {
  const navigation = useNavigation();
  const confirm = useConfirm();
  // Before anything is typed: the way back may come right after the first letter.
  useEffect(keepInApp, []);
  usePreventRemove(blocked, async ({ data }) => {
    if (await confirm(question)) navigation.dispatch(data.action);
  });
}
