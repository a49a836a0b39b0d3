/*
 * Keeps follower lists in memory under viewer and handle, so that a page can show one before
 * anything is read.
 */
import { dropOldest } from '../lib/boundedCache';
import type { Person } from '../server/records/people';

export type FollowersSnapshot = {
  followers: readonly Person[];
  /** The list holds only the newest ones. */
  hasMore: boolean;
};

const MOST = 20;
const held = new Map<string, FollowersSnapshot>();

export const followersKey = (identity: string | null, handle: string) =>
  `${identity ?? ''}\n${handle.toLowerCase()}`;

export const readFollowers = (key: string): FollowersSnapshot | null => held.get(key) ?? null;

export function saveFollowers(key: string, snapshot: FollowersSnapshot): void {
  // A Map leaves a key that is set again in its old place, so it is deleted first to count as the
  // newest.
  held.delete(key);
  held.set(key, snapshot);
  dropOldest(held, MOST);
}

export const dropFollowers = (key: string): void => void held.delete(key);
