require('react-native-gesture-handler/jestSetup');
require('react-native-reanimated').setUpTests();
jest.mock('react-native-keyboard-controller', () =>
  require('react-native-keyboard-controller/jest'),
);
// The router's test kit puts this stand-in in the place of what works here as it is.
jest.mock('react-native-reanimated/mock', () => jest.requireActual('react-native-reanimated'));
jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('react-native-webview', () => ({ __esModule: true, default: () => null }));
// Only the bundler can collect the routes.
jest.mock('expo-router/entry', () => ({}));
// What stands outside a navigator is the screen in front, with nothing behind it.
jest.mock('expo-router', () => {
  const { use, useEffect } = require('react');
  const actual = jest.requireActual('expo-router');
  const contexts = jest.requireActual('expo-router/react-navigation');
  const alone = {
    current: null,
    isFocused: () => true,
    canGoBack: () => false,
    getParent: () => undefined,
    getState: () => undefined,
    addListener: () => () => undefined,
    setParams: () => undefined,
  };
  const within = (hook, outside) =>
    function useWithin(...given) {
      const container = use(contexts.NavigationContainerRefContext);
      const isWithin = container !== undefined || use(contexts.NavigationContext) !== undefined;
      return (isWithin ? hook : outside)(...given);
    };
  const { canGoBack } = actual.router;
  actual.router.canGoBack = () => {
    try {
      return canGoBack();
    } catch {
      return false;
    }
  };
  return {
    ...actual,
    useNavigation: within(actual.useNavigation, () => alone),
    useIsFocused: within(actual.useIsFocused, () => true),
    useFocusEffect: within(actual.useFocusEffect, (effect) => useEffect(effect, [effect])),
    useScrollToTop: within(actual.useScrollToTop, () => undefined),
    useRootNavigationState: within(actual.useRootNavigationState, () => undefined),
    useNavigationContainerRef: () => actual.useNavigationContainerRef() ?? alone,
  };
});
// These need a phone as soon as they are loaded.
jest.mock('expo-media-library', () => ({ getPermissionsAsync: async () => ({ granted: false }) }));
jest.mock('expo-contacts', () => ({ getPermissionsAsync: async () => ({ granted: false }) }));
jest.mock('@stripe/stripe-react-native', () => require('@stripe/stripe-react-native/jest/mock.js'));
jest.mock('expo-crypto', () => {
  const { createHash, randomBytes, randomUUID } = require('node:crypto');
  return {
    CryptoDigestAlgorithm: { SHA256: 'sha256' },
    randomUUID,
    getRandomBytes: (count) => new Uint8Array(randomBytes(count)),
    digest: async (algorithm, bytes) => createHash(algorithm).update(bytes).digest().buffer,
    digestStringAsync: async (algorithm, text) => createHash(algorithm).update(text).digest('hex'),
  };
});
// A phone that nobody has asked for notifications yet, and that gets none.
jest.mock('expo-notifications', () => {
  const unasked = async () => ({ status: 'undetermined', granted: false, canAskAgain: true });
  const listen = () => ({ remove: () => undefined });
  return {
    DEFAULT_ACTION_IDENTIFIER: 'expo.modules.notifications.actions.DEFAULT',
    AndroidImportance: { HIGH: 6 },
    setNotificationHandler: () => undefined,
    setNotificationChannelAsync: async () => null,
    getPermissionsAsync: unasked,
    requestPermissionsAsync: unasked,
    getExpoPushTokenAsync: async () => ({ data: null }),
    dismissAllNotificationsAsync: async () => undefined,
    getLastNotificationResponse: () => null,
    clearLastNotificationResponse: () => undefined,
    addNotificationResponseReceivedListener: listen,
    addPushTokenListener: listen,
  };
});

// Dates read as on a phone set to US English, whatever the language of this machine.
Intl.DateTimeFormat = new Proxy(Intl.DateTimeFormat, {
  construct: (Format, [locales = 'en-US', options]) => new Format(locales, options),
});

// The phone's own fetch needs a phone; tests over HTTP use Node's.
if (globalThis.originalfetch) globalThis.fetch = globalThis.originalfetch;

// Node 20 has none. No server is there to answer.
globalThis.WebSocket = class {
  static OPEN = 1;
  readyState = 0;
  close() {}
  send() {}
};
