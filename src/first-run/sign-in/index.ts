/** Signing in, and what other first-run screens share with it. */
export { useAppleName } from './apple';
export { SIGN_IN_GROUND, SignInBackdrop } from './backdrop';
export { PendingInviteBanner } from './pending-invite-banner';
export { SignInStep } from './sign-in-step';
