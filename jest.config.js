module.exports = {
  preset: 'jest-expo/android',
  resolver: 'react-native-worklets/jest/resolver',
  roots: ['<rootDir>/src', '<rootDir>/sandbox'],
  testPathIgnorePatterns: ['/node_modules/'],
  setupFiles: ['<rootDir>/tools/jestSetup.js'],
};
