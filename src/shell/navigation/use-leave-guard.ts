import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { useCallback, useEffect, useRef } from 'react';
import { keepInApp } from '@/platform/layers';
import { useConfirm } from '@/shell/confirm';
import type { ConfirmId } from '@/ui/confirm';

/**
 * Asks before anything takes the user away from a screen with unsaved input, but for a browser's closed tab. What it
 * answers tells whether they stay, once they have said so where the question stands.
 */
export function useLeaveGuard(blocked: boolean, question: ConfirmId): () => Promise<boolean> {
  const navigation = useNavigation();
  const confirm = useConfirm();
  // Before anything is typed: the way back may come right after the first letter.
  useEffect(keepInApp, []);
  const leaving = useRef<Promise<boolean>>(null);
  usePreventRemove(blocked, async ({ data }) => {
    if (leaving.current) return;
    leaving.current = confirm(question);
    if (await leaving.current) navigation.dispatch(data.action);
    leaving.current = null;
  });
  return useCallback(async () => !(await leaving.current), []);
}
