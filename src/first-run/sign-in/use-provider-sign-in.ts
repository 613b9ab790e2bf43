/*
 * Gives a screen one function that turns a provider into its button's props. A press runs that
 * provider's sign-in, one at a time, and ends in a haptic, in silence when cancelled, or in a
 * problem alert.
 */
import { useState } from 'react';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { signInWithApple } from './apple';
import { signInWithGoogle } from './google';

type Provider = 'google' | 'apple';

/** What each sign-in button of a screen does and shows. A replay only pretends. */
export function useProviderSignIn(onPretend?: () => void) {
  const [busy, setBusy] = useState<Provider | null>(null);
  const { oneAtATime } = useOneAtATime();

  const run = (provider: Provider): Promise<void> =>
    oneAtATime(async () => {
      setBusy(provider);
      const result = await (provider === 'apple' ? signInWithApple() : signInWithGoogle());
      setBusy(null);
      if (result.ok) return hapticSuccess();
      if ('cancelled' in result) return;
      showProblem({
        title: 'Couldn’t sign you in',
        plain: 'message' in result ? result.message : undefined,
        error: 'error' in result ? result.error : undefined,
        ghost: 'person',
        evenSignedOut: true,
        // A retry takes the whole path again, including the one-at-a-time guard and the busy
        // state.
        retry: () => void run(provider),
      });
    });

  // While Google runs, both buttons are disabled but only Google's shows as busy.
  return (provider: Provider) => ({
    busy: busy === provider,
    disabled: busy !== null,
    onPress: () => {
      if (!onPretend) return void run(provider);
      hapticSuccess();
      onPretend();
    },
  });
}
