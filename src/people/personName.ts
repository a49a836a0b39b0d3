/*
 * Picks a handle, then a display name, then the caller's fallback; empty strings count as missing.
 */
import type { PersonName } from '../server/records/people';

export const nameOf = (profile: PersonName | null | undefined, otherwise: string): string =>
  profile?.handle || profile?.displayName || otherwise;
