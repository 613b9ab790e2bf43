import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { useConfirm } from '@/shell/confirm';
import type { ConfirmId } from '@/ui/interaction/confirm';

/**
 * Asks before anything takes the user away from a screen with unsaved input. A browser's own back button and a closed
 * tab can't be held off.
 */
export function useLeaveGuard(blocked: boolean, question: ConfirmId): void {
  const navigation = useNavigation();
  const confirm = useConfirm();
  usePreventRemove(blocked, async ({ data }) => {
    if (await confirm(question)) navigation.dispatch(data.action);
  });
}
