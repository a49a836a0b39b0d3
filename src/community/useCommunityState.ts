import { useSyncExternalStore } from 'react';
import type { Community, CommunityState } from './communityState';

/** One part of what was chosen; its reader is drawn again for that part only. */
export function useCommunityState<Key extends keyof CommunityState>(
  community: Community,
  key: Key,
): CommunityState[Key] {
  const get = () => community.get()[key];
  return useSyncExternalStore(community.subscribe, get, get);
}
