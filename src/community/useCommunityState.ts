import { useSyncExternalStore } from 'react';
import type { CommunityState } from './communityState';
import type { Community } from './createCommunity';

/** One part of what the tab knows; its reader is drawn again for that part only. */
export function useCommunityState<Key extends keyof CommunityState>(
  community: Community,
  key: Key,
): CommunityState[Key] {
  const get = () => community.get()[key];
  return useSyncExternalStore(community.subscribe, get, get);
}
