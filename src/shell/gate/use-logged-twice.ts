import { router } from 'expo-router';
import { useEffect } from 'react';
import { onLoggedTwice } from '@/core/expenses/create-waiting';
import { showToast } from '@/ui/toasts';

/** Tells whoever has logged an expense without a network that it may have been there already. */
export function useLoggedTwice(): void {
  useEffect(
    () =>
      onLoggedTwice(({ id, description }) => {
        const message = `“${description}” may be logged twice: the same amount was there already for that day.`;
        const seeIt = () => router.push({ pathname: '/expense-view/[id]', params: { id } });
        showToast(message, { label: 'See it', onPress: seeIt });
      }),
    [],
  );
}
