/**
 * Offers the haptics calls in the browser, where each does nothing.
 */
const nothing = () => undefined;

export const haptics = {
  tap: nothing,
  selection: nothing,
  confirm: nothing,
  success: nothing,
  warning: nothing,
  error: nothing,
};
