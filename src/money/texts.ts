/*
 * Holds a support address built from the site's host and a notice about paused operations.
 */
import { SITE_HOST } from '../platform/site';

export const SUPPORT_EMAIL = `support@${SITE_HOST}`;

export const OPERATION_PENDING_MESSAGE =
  'An earlier claim, order or withdrawal is still open or being checked. New trades, claims and withdrawals are paused until it finishes.';
