import * as browser from 'expo-web-browser';

export * from 'expo-web-browser';

/**
 * What the sign-in kit opens its pages with. It asks for them on top of the app's own activity,
 * which closes them when somebody comes back by the app's icon, in the midst of a payment. In a
 * task of their own, Android tells pages apart by the intent's address, which the proxy hides: it
 * would bring an older checkout back, with its old amount. Without an entry among the recent apps
 * a page ends when its owner leaves for the bank's app.
 */
export const openBrowserAsync: typeof browser.openBrowserAsync = (url, options) =>
  browser.openBrowserAsync(url, {
    ...options,
    createTask: true,
    useProxyActivity: false,
    showInRecents: true,
  });
