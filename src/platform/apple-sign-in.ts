type AppleCredential = {
  identityToken: string | null;
  fullName: { givenName: string | null; familyName: string | null } | null;
};

/**
 * Asks for an Apple account with its name and email; answers "cancelled" when the user backs out.
 * Neither Android nor browsers have Apple's own sheet, so here nobody can be asked.
 */
export async function askApple(_hashedNonce: string): Promise<AppleCredential | 'cancelled'> {
  throw new Error('This device has no sign-in with Apple.');
}
