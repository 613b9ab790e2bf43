import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { useConfirm } from '@/shell/confirm';
import type { ConfirmId } from '@/ui/confirm';

/**
 * Asks before anything takes the user away from a screen with unsaved input. A browser's closed tab can't be held
 * off, nor its back button where a page was loaded anew.
 */
export function useLeaveGuard(blocked: boolean, question: ConfirmId): void {
  const navigation = useNavigation();
  const confirm = useConfirm();
  usePreventRemove(blocked, async ({ data }) => {
    if (await confirm(question)) navigation.dispatch(data.action);
  });
}
