import { router } from 'expo-router';
import { useEffect } from 'react';
import { onLoggedTwice } from '@/core/expenses/create-waiting';
import { showToast } from '@/ui/toasts';

/** Tells whoever has logged an expense without a network that somebody else may have logged it too. */
export function useLoggedTwice(): void {
  useEffect(
    () =>
      onLoggedTwice(({ id, description }) => {
        const message = `“${description}” may be logged twice: somebody else has the same amount for that day.`;
        const seeIt = () => router.push({ pathname: '/expense-view/[id]', params: { id } });
        showToast(message, { label: 'See it', onPress: seeIt });
      }),
    [],
  );
}
