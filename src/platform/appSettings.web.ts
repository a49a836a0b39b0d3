/**
 * Resolves at once without doing anything in the browser.
 */
export const openAppSettings = async (): Promise<void> => {};
