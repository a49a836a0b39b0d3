import * as browser from 'expo-web-browser';

export * from 'expo-web-browser';

/**
 * What the sign-in kit opens its pages with. It asks for them on top of the app's own activity,
 * which closes them when somebody comes back by the app's icon, in the midst of a payment.
 */
export const openBrowserAsync: typeof browser.openBrowserAsync = (url, options) =>
  browser.openBrowserAsync(url, { ...options, createTask: true });
