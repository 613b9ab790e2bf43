/** Where somebody without a house may be who has not chosen to go without one. */
const HOUSELESS_ROUTES = [
  'onboarding',
  'join',
  'friend-invite',
  'scan-house-qr',
  'house-invites',
  'new-account',
  'claim-spot',
  'trip',
  'trip-joined',
];
export const AUTH_ROUTES = ['welcome', 'sign-in'];
/** Where a house is set up or joined. */
const HOUSE_SETUP_ROUTES = ['onboarding', 'add-housemates', 'new-account', 'join'];
export const HOUSE_TABS = ['activity', 'house'];
const HOUSELESS_HOME = '/';
/** Whoever loses their house while they are here has no need to leave. */
const TRIP_ROUTES = [
  'trip',
  'trip-comms',
  'trip-settle',
  'trip-settings',
  'trip-invite',
  'new-trip',
  'travel',
  'add-expense',
  'scan-receipt',
];

const HOUSE_TAP_PATHS = ['/house', '/settle', '/meal', '/roster'];
/** Where invitations lead: a link that is pressed opens, also before a username is chosen and the tour is over. */
const INVITATION_ROUTES = ['join', 'claim-spot', 'friend-invite', 'house-invites'];

export type GateState = {
  /** First segment of the current route: "(tabs)" for the top tabs. */
  root?: string;
  /** Second segment, on the top tabs only. */
  tab?: string;
  signedIn: boolean;
  accountLoaded: boolean;
  /** The account load ended without anybody knowing the profile or the house. */
  loadUnknown: boolean;
  /** The house-setup flow holds the gate. */
  houseSetup: boolean;
  usernameOwed: boolean;
  hasHouse: boolean;
  /** Had a house earlier in this run and has none now. */
  lostHouse: boolean;
  /** Goes without a house; null while not known. */
  houseless: boolean | null;
  onboardingSeen: boolean;
  /** The app has been opened on this route, or a browser has loaded it again. */
  opening?: boolean;
};

const among = (routes: readonly string[], route?: string) => route !== undefined && routes.includes(route);

/** The path that must replace the current route, or null to stay. The first rule that applies answers. */
export function gateRedirect(state: GateState): string | null {
  const { root, tab, signedIn, hasHouse, houseless } = state;
  const onTabs = root === '(tabs)';

  if (among(['app-alert', 'gallery'], root)) return null;
  if (signedIn && (!state.accountLoaded || state.loadUnknown)) return null;
  if (signedIn && state.houseSetup && among(HOUSE_SETUP_ROUTES, root)) return null;
  if (signedIn && state.usernameOwed) {
    if (root === 'new-account') return null;
    if (!among(INVITATION_ROUTES, root)) return '/new-account';
  }
  if (signedIn && !hasHouse && state.lostHouse) {
    if (among(TRIP_ROUTES, root)) return null;
    return onTabs && (tab === undefined || among(['index', 'friends'], tab)) ? null : '/';
  }
  if (signedIn && !hasHouse && houseless === null) return null;
  if (!signedIn) return among(AUTH_ROUTES, root) ? null : '/welcome';
  // A new account's steps lead on by themselves; a page that is loaded again after the last one leads nowhere.
  if (state.opening && root === 'new-account' && (hasHouse || houseless)) return '/';
  if (hasHouse) {
    if (!state.onboardingSeen && !among(['app-tour', ...INVITATION_ROUTES], root)) return '/app-tour';
    return among([...AUTH_ROUTES, 'onboarding'], root) ? '/' : null;
  }
  if (!houseless) return among(HOUSELESS_ROUTES, root) ? null : '/onboarding';
  if (root === undefined || among(AUTH_ROUTES, root)) return HOUSELESS_HOME;
  return onTabs && among(HOUSE_TABS, tab) ? HOUSELESS_HOME : null;
}

/** What the sign-in trace keeps of a redirect. */
export function gateTrace(state: GateState, to: string | null) {
  const { root, tab, signedIn, accountLoaded, loadUnknown, usernameOwed, hasHouse, houseless } = state;
  return {
    from: [root, tab].filter(Boolean).join('/') || null,
    to,
    signedIn,
    accountLoaded,
    loadUnknown: Boolean(loadUnknown),
    usernameOwed,
    hasHouse,
    houseless,
    onboardingSeen: state.onboardingSeen,
    lostHouse: state.lostHouse,
  };
}
export type GateTrace = ReturnType<typeof gateTrace>;

export const signedInOnAuthScreen = ({
  signedIn,
  accountLoaded,
  root,
}: Pick<GateState, 'signedIn' | 'accountLoaded' | 'root'>) =>
  signedIn && accountLoaded && among(AUTH_ROUTES, root);

/** The path that a notification tap opens; without a house, house screens give way to Home. */
export function tapDestination(path: string, hasHouse: boolean): string {
  const needsHouse = HOUSE_TAP_PATHS.includes(path.split('?')[0]!) || path.startsWith('/alert/');
  return needsHouse && !hasHouse ? HOUSELESS_HOME : path;
}

/** Whether the user goes without a house; null while the phone's own flag is still being read. */
export function resolveHouseless({
  override,
  profileFlag,
  deviceFlag,
}: {
  /** Chosen on this phone during this run. */
  override: boolean | null;
  profileFlag: boolean | null;
  deviceFlag: boolean | null;
}): boolean | null {
  if (override !== null) return override;
  return profileFlag === true ? true : deviceFlag;
}
