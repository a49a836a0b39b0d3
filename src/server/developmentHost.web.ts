/**
 * Gives the page's host with its port, or null where no location exists.
 */
export function developmentHost(): string | null {
  return typeof location === 'undefined' ? null : location.host;
}
