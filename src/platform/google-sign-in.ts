import { openAuthSessionAsync } from 'expo-web-browser';
import { type GoogleAnswer, type GoogleRequest, readReturn } from './google-sign-in-answer';
import { randomUuid, sha256 } from './random';

/** The router follows this address too, so it names the screen where the user is about to be. */
const RETURN = 'hovi://sign-in';

/** Lets the user choose a Google account. */
export const askGoogle = ({ clientId, localChooser }: GoogleRequest): Promise<GoogleAnswer> =>
  clientId ? askGoogleService(clientId) : askLocalChooser(localChooser);

type Kit = typeof import('@react-native-google-signin/google-signin');
let kit: Kit | null = null;

async function askGoogleService(webClientId: string): Promise<GoogleAnswer> {
  if (!kit) {
    const loaded: Kit = await import('@react-native-google-signin/google-signin');
    loaded.GoogleSignin.configure({ webClientId });
    kit = loaded;
  }
  const { GoogleSignin, statusCodes } = kit;
  try {
    await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
    // Google would silently take the last account again, and nobody could ever change it.
    await GoogleSignin.signOut().catch(() => {});
    const answer = await GoogleSignin.signIn();
    return answer.type === 'success' ? { idToken: answer.data.idToken } : { cancelled: true };
  } catch (error) {
    const code = (error as { code?: unknown } | null)?.code;
    if (code === statusCodes.SIGN_IN_CANCELLED) return { cancelled: true };
    if (code === statusCodes.PLAY_SERVICES_NOT_AVAILABLE) {
      return { blocked: 'Google Play services are not available on this device.' };
    }
    throw error;
  }
}

async function askLocalChooser(chooser: string): Promise<GoogleAnswer> {
  const nonce = randomUuid();
  const query = new URLSearchParams({ redirect_to: RETURN, nonce: await sha256(nonce) });
  const answer = await openAuthSessionAsync(`${chooser}?${query}`, RETURN);
  return answer.type === 'success' ? { ...readReturn(answer.url), nonce } : { cancelled: true };
}
