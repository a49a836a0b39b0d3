require('react-native-gesture-handler/jestSetup');
require('react-native-reanimated').setUpTests();
jest.mock('react-native-keyboard-controller', () =>
  require('react-native-keyboard-controller/jest'),
);
jest.mock('react-native-webview', () => ({ __esModule: true, default: () => null }));
// Only the bundler can collect the routes.
jest.mock('expo-router/entry', () => ({}));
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
