require('react-native-gesture-handler/jestSetup');
require('react-native-reanimated').setUpTests();
jest.mock('react-native-keyboard-controller', () =>
  require('react-native-keyboard-controller/jest'),
);

// The phone's own fetch needs a phone; tests over HTTP use Node's.
if (globalThis.originalfetch) globalThis.fetch = globalThis.originalfetch;
