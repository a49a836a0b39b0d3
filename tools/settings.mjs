/** What a development build in the browser carries; the sandbox server stands in for the services. */
export const developmentEnv = {
  EXPO_PUBLIC_PRIVY_APP_ID: 'sandbox',
  EXPO_PUBLIC_PRIVY_CLIENT_ID: 'sandbox',
  EXPO_NO_TELEMETRY: '1',
  // The tool would otherwise write its own tsconfig.json over ours.
  EXPO_NO_TYPESCRIPT_SETUP: '1',
};
