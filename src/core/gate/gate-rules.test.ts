/*
 * Pins the gate's rules as tables: where a state leads, what a tap opens without a house, and
 * which source decides that somebody is houseless. The functions work on their arguments alone, so
 * a row needs no setup beyond its values.
 */
import { type GateState, gateRedirect, resolveHouseless, tapDestination } from './gate-rules';

/**
 * A state in which no rule moves the user. Rows change just what they are about, so a new field
 * needs a value here that keeps the gate quiet.
 */
const atHome: GateState = {
  root: '(tabs)',
  tab: 'index',
  signedIn: true,
  accountLoaded: true,
  loadUnknown: false,
  houseSetup: false,
  usernameOwed: false,
  hasHouse: true,
  lostHouse: false,
  houseless: false,
  onboardingSeen: true,
};
/**
 * The tab is cleared explicitly, because the spread would otherwise keep "index" from the state
 * above.
 */
const noHouse = { hasHouse: false, root: 'onboarding', tab: undefined };

// Name, changes and expected path, where null means stay. The first matching rule answers, so rows
// that meet several rules fix their order: with a username owed and no house, "join" passes the
// username rule as an invitation, then stays as a route allowed without a house.
test.each<[string, Partial<GateState>, string | null]>([
  ['stays at home', {}, null],
  ['is sent to sign in', { signedIn: false }, '/welcome'],
  ['may sign in', { signedIn: false, root: 'sign-in' }, null],
  ['sees an alert in any state', { signedIn: false, root: 'app-alert' }, null],
  ['waits for the account', { accountLoaded: false, root: 'welcome' }, null],
  ['waits where nothing is known', { loadUnknown: true, hasHouse: false, root: 'welcome' }, null],
  ['leaves the sign-in screen', { root: 'welcome' }, '/'],
  ['sees the tour first', { onboardingSeen: false }, '/app-tour'],
  ['takes the tour', { onboardingSeen: false, root: 'app-tour' }, null],
  ['opens an invitation before it', { onboardingSeen: false, root: 'friend-invite' }, null],
  ['chooses a username first', { usernameOwed: true }, '/new-account'],
  ['may join before choosing one', { ...noHouse, usernameOwed: true, root: 'join' }, null],
  ['and may take over a spot', { ...noHouse, usernameOwed: true, root: 'claim-spot' }, null],
  [
    'finishes a house that is being set up',
    { usernameOwed: true, houseSetup: true, root: 'add-housemates' },
    null,
  ],
  [
    'finishes joining a house before the tour',
    { houseSetup: true, onboardingSeen: false, root: 'join' },
    null,
  ],
  ['is sent to find a house', { ...noHouse, root: 'settings' }, '/onboarding'],
  ['may claim a spot without a house', { ...noHouse, root: 'claim-spot' }, null],
  ['may see a trip without a house', { ...noHouse, root: 'trip' }, null],
  [
    'waits until it is known whether a house is wanted',
    { ...noHouse, houseless: null, root: 'settings' },
    null,
  ],
  ['goes without a house', { hasHouse: false, houseless: true, tab: 'friends' }, null],
  ['has no house tab without a house', { hasHouse: false, houseless: true, tab: 'house' }, '/'],
  ['starts at home without a house', { hasHouse: false, houseless: true, root: undefined }, '/'],
  ['goes home when the house is lost', { ...noHouse, lostHouse: true }, '/'],
  [
    'keeps a tab that needs no house when it is lost',
    { hasHouse: false, lostHouse: true, tab: 'friends' },
    null,
  ],
  ['stays on a trip when the house is lost', { hasHouse: false, lostHouse: true, root: 'trip' }, null],
  [
    'has nothing left to set up after loading the page again',
    { hasHouse: false, houseless: true, root: 'new-account', opening: true },
    '/',
  ],
  [
    'goes on setting up an account after loading the page again',
    { ...noHouse, root: 'new-account', opening: true },
    null,
  ],
  ['leaves a house tab when it is lost', { hasHouse: false, lostHouse: true, tab: 'activity' }, '/'],
])('somebody %s', (_, state, path) => {
  expect(gateRedirect({ ...atHome, ...state })).toBe(path);
});

// "/house" matches as a whole path, so "/house/rules" is left alone, while anything below
// "/alert/" needs a house.
test.each([
  ['/alert/1', '/'],
  ['/house', '/'],
  ['/house/rules', '/house/rules'],
  ['/trip/1', '/trip/1'],
])('without a house a tap on %s opens %s', (path, opened) => {
  expect([tapDestination(path, false), tapDestination(path, true)]).toEqual([opened, path]);
});

// A choice made in this run wins even when it is false. A profile flag of true does not wait for
// the phone, but false settles nothing: the phone's flag then answers, and null stays null until
// it is read.
test.each([
  [false, true, true, false],
  [null, true, null, true],
  [null, false, true, true],
  [null, false, null, null],
])('choice %s, profile %s and phone %s make %s', (override, profileFlag, deviceFlag, houseless) => {
  expect(resolveHouseless({ override, profileFlag, deviceFlag })).toBe(houseless);
});
