import type { FlowMode } from './effects';

/** The pages of the welcome flow, by their place. */
export const PAGE = { welcome: 0, showcase: 1, signIn: 2 } as const;
/** Signing in is reached by buttons only. */
export const SWIPE_MAX_PAGE = PAGE.showcase;

export type FlowPage = 'welcome' | 'showcase' | 'sign-in';

/** A replay has nobody to sign in. */
export const flowPages = (mode: FlowMode): FlowPage[] =>
  mode === 'replay' ? ['welcome', 'showcase'] : ['welcome', 'showcase', 'sign-in'];

/** Where the welcome flow starts: who has seen it on this phone goes straight to signing in. */
export const flowEntry = (preAuthTourSeen: boolean): FlowPage => (preAuthTourSeen ? 'sign-in' : 'welcome');
