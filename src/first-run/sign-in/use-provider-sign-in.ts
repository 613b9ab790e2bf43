import { useRef, useState } from 'react';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { signInWithApple } from './apple';
import { signInWithGoogle } from './google';

export type Provider = 'google' | 'apple';

/** For a screen with sign-in buttons: which of them is at work, and how to start one. */
export function useProviderSignIn() {
  const [busy, setBusy] = useState<Provider | null>(null);
  const running = useRef(false);

  async function run(provider: Provider): Promise<void> {
    if (running.current) return;
    running.current = true;
    setBusy(provider);
    const result = await (provider === 'apple' ? signInWithApple() : signInWithGoogle());
    running.current = false;
    setBusy(null);
    if (result.ok) return hapticSuccess();
    if ('cancelled' in result) return;
    showProblem({
      title: 'Couldn’t sign you in',
      plain: 'message' in result ? result.message : undefined,
      error: 'error' in result ? result.error : undefined,
      ghost: 'person',
      evenSignedOut: true,
      retry: () => void run(provider),
    });
  }

  return { busy, run };
}
