import type * as phone from './google-sign-in';
import { type GoogleAnswer, type GoogleRequest, readReturn } from './google-sign-in-answer';
import { randomUuid, sha256 } from './random';

const LOOK_EVERY_MS = 100;

export const askGoogle: typeof phone.askGoogle = async (request) => {
  needNetwork();
  // Browsers open a window only straight from a tap: nothing may be awaited before.
  const chooser = window.open('', 'hovi-sign-in', 'popup,width=480,height=720');
  if (!chooser) {
    return { blocked: 'Your browser blocked the sign-in window. Allow pop-ups for this page.' };
  }
  try {
    const nonce = randomUuid();
    const back = `${window.location.origin}/signed-in.html`;
    chooser.location.replace(chooserAddress(request, back, await sha256(nonce)));
    return await answerOf(chooser, back, nonce);
  } finally {
    chooser.close();
  }
};

/** Without a network the window shows the browser's own error page, and closing that is no change of mind. */
function needNetwork(): void {
  if (!navigator.onLine) throw new Error('Network error: the browser is offline.');
}

function chooserAddress({ clientId, localChooser }: GoogleRequest, back: string, nonce: string): string {
  if (!clientId) return `${localChooser}?${new URLSearchParams({ redirect_to: back, nonce })}`;
  return `https://accounts.google.com/o/oauth2/v2/auth?${new URLSearchParams({
    client_id: clientId,
    redirect_uri: back,
    response_type: 'id_token',
    scope: 'openid email profile',
    prompt: 'select_account',
    nonce,
  })}`;
}

/** Waits until the window is back on our own page, or closed. */
function answerOf(chooser: Window, back: string, nonce: string): Promise<GoogleAnswer> {
  // Some hosts send the browser on to the same page without the ending.
  const page = back.replace('.html', '');
  return new Promise((resolve, reject) => {
    const timer = setInterval(() => {
      try {
        const address = chooser.closed ? null : addressOf(chooser);
        if (address === undefined || (address && !address.startsWith(page))) return;
        clearInterval(timer);
        if (!address) needNetwork();
        resolve(address ? { ...readReturn(address), nonce } : { cancelled: true });
      } catch (error) {
        clearInterval(timer);
        reject(error);
      }
    }, LOOK_EVERY_MS);
  });
}

/** Undefined while another site's page stands in the window. */
function addressOf(other: Window): string | undefined {
  try {
    return other.location.href;
  } catch {
    return undefined;
  }
}
