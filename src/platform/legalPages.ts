/*
 * Opens the site's terms or privacy page by its key, dropping a failure to open it.
 */
import { openLink } from './links';
import { SITE_HOST } from './site';

const LEGAL_PAGES = {
  terms: `https://www.${SITE_HOST}/terms`,
  privacy: `https://www.${SITE_HOST}/privacy`,
};

export function openLegalLink(page: keyof typeof LEGAL_PAGES): void {
  openLink(LEGAL_PAGES[page]).catch(() => undefined);
}
