module.exports = {
  preset: 'jest-expo/android',
  resolver: 'react-native-worklets/jest/resolver',
  roots: ['<rootDir>/src', '<rootDir>/sandbox'],
  testPathIgnorePatterns: ['/node_modules/'],
  // Only a failure takes this long; a busy machine must not look like one.
  testTimeout: 300_000,
  setupFiles: ['<rootDir>/tools/jestSetup.js'],
};
