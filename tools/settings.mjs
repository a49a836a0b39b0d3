/** What a development build in the browser carries; the sandbox server stands in for the services. */
export const developmentEnv = {
  EXPO_PUBLIC_PRIVY_APP_ID: 'sandbox',
  EXPO_PUBLIC_PRIVY_CLIENT_ID: 'sandbox',
};
