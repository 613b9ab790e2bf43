// Native modules that cannot load outside a phone, in the form their makers provide for tests.
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
require('react-native-gesture-handler/jestSetup');
// Only a failure waits that long: a busy machine takes its time.
jest.mock('@testing-library/react-native', () => {
  const library = jest.requireActual('@testing-library/react-native');
  library.configure({ asyncUtilTimeout: 30_000 });
  return library;
});
// A row that is drawn aside already: what a swipe uncovers can be pressed.
jest.mock('react-native-gesture-handler/ReanimatedSwipeable', () => ({
  __esModule: true,
  default: ({ children, renderRightActions }) => {
    const { createElement, Fragment } = require('react');
    return createElement(Fragment, null, children, renderRightActions?.());
  },
}));
jest.mock('react-native-keyboard-controller', () => require('react-native-keyboard-controller/jest'));
// Ripples are drawn by native code, which a press in a test would call.
jest.mock('react-native/Libraries/Components/Pressable/useAndroidRippleForView', () => ({
  __esModule: true,
  default: () => null,
}));
// A sheet that is up as long as it is drawn; its maker's mock is no plain script.
jest.mock('@lodev09/react-native-true-sheet', () => {
  const { Component, createElement } = require('react');
  const { View } = require('react-native');
  class TrueSheet extends Component {
    dismiss = () => Promise.resolve();
    render() {
      return createElement(
        View,
        { testID: 'sheet', onDidDismiss: this.props.onDidDismiss },
        this.props.children,
      );
    }
  }
  return { TrueSheet };
});
// Without a phone it throws as soon as it is loaded.
jest.mock('expo-notifications', () => ({
  AndroidImportance: { DEFAULT: 3 },
  setNotificationHandler: jest.fn(),
  setNotificationChannelAsync: jest.fn(async () => null),
  getPermissionsAsync: jest.fn(async () => ({ granted: false, canAskAgain: false })),
  requestPermissionsAsync: jest.fn(async () => ({ granted: false, canAskAgain: false })),
  getExpoPushTokenAsync: jest.fn(async () => ({ data: 'push token' })),
  setBadgeCountAsync: jest.fn(async () => true),
  dismissAllNotificationsAsync: jest.fn(async () => {}),
  addNotificationResponseReceivedListener: jest.fn(() => ({ remove: jest.fn() })),
  addNotificationReceivedListener: jest.fn(() => ({ remove: jest.fn() })),
  addNotificationsDroppedListener: jest.fn(() => ({ remove: jest.fn() })),
  addPushTokenListener: jest.fn(() => ({ remove: jest.fn() })),
  getLastNotificationResponse: jest.fn(() => null),
  clearLastNotificationResponseAsync: jest.fn(async () => {}),
}));
jest.mock('react-native-worklets', () => require('react-native-worklets/src/mock'));
// Loading the router costs each test file a second; those that test routing itself unmock it.
jest.mock('expo-router', () => ({
  useRouter: jest.fn(() => require('expo-router').router),
  router: {
    push: jest.fn(),
    replace: jest.fn(),
    navigate: jest.fn(),
    back: jest.fn(),
    dismiss: jest.fn(),
    dismissTo: jest.fn(),
    dismissAll: jest.fn(),
    setParams: jest.fn(),
    canGoBack: jest.fn(() => true),
    canDismiss: jest.fn(() => true),
  },
  useLocalSearchParams: jest.fn(() => ({})),
  useGlobalSearchParams: jest.fn(() => ({})),
  usePathname: jest.fn(() => '/'),
  useSegments: jest.fn(() => []),
  useRootNavigationState: jest.fn(() => ({ key: 'root' })),
  useNavigation: jest.fn(() => ({
    setOptions: jest.fn(),
    addListener: jest.fn(() => () => {}),
    canGoBack: jest.fn(() => true),
    isFocused: jest.fn(() => true),
    getState: jest.fn(() => undefined),
  })),
  useIsFocused: jest.fn(() => true),
  useFocusEffect: jest.fn((effect) => require('react').useEffect(effect, [effect])),
  Link: ({ children }) => children,
  Redirect: () => null,
}));
// Nothing is reported from tests, and the kit's own timer would hold their process open.
jest.mock('@sentry/react-native', () => ({
  init: jest.fn(),
  setUser: jest.fn(),
  captureException: jest.fn(),
  captureMessage: jest.fn(),
  addBreadcrumb: jest.fn(),
  nativeCrash: jest.fn(),
  reactNavigationIntegration: jest.fn(),
}));
