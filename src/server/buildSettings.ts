/** Written out one by one: the bundler only replaces names that it can read literally. */
export const buildSettings = {
  target: process.env.EXPO_PUBLIC_MURN_RELEASE_TARGET,
  apiUrl: process.env.EXPO_PUBLIC_API_URL,
  serverPort: process.env.EXPO_PUBLIC_SERVER_PORT,
  privyAppId: process.env.EXPO_PUBLIC_PRIVY_APP_ID,
  privyClientId: process.env.EXPO_PUBLIC_PRIVY_CLIENT_ID,
};
