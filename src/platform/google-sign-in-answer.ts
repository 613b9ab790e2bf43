export type GoogleRequest = {
  /** OAuth client whose id tokens the backend accepts. */
  clientId: string | null;
  /** The backend's own account chooser, which serves as long as there is no client. */
  localChooser: string;
};

/** How the account chooser was left. `blocked` tells the user why it could not open at all. */
export type GoogleAnswer =
  { idToken: string | null; nonce?: string } | { cancelled: true } | { blocked: string };

/** What the chooser's page left in the address that it came back to. */
export function readReturn(address: string): { idToken: string | null } | { cancelled: true } {
  const result = new URLSearchParams(address.split('#')[1]);
  const error = result.get('error');
  if (error === 'access_denied') return { cancelled: true };
  if (error) throw new Error(`The sign-in page answered "${error}".`);
  return { idToken: result.get('id_token') };
}
