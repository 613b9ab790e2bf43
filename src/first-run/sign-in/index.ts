/** Signing in, and what other first-run screens share with it. */
export { useAppleName } from './apple';
export { SIGN_IN_GROUND, SignInBackdrop } from './backdrop';
export { useKenBurns } from './drift';
export { PendingInviteBanner } from './pending-invite-banner';
export { ReturningSignIn } from './returning-sign-in';
export { RETURNING_PAD, SignIn } from './sign-in';
export { SignInStep } from './sign-in-step';
