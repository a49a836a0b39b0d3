import { useEffect, useState, useSyncExternalStore } from 'react';
import { onAppActive } from '../../platform/appState';
import { askForContacts, contactsAllowed, readContacts } from '../../platform/contacts';
import { followUser, getSuggestedFollows, unfollowUser } from '../../server/endpoints/accounts';
import { createFollows } from './follows';
import { createInvites } from './invites';
import type { SetupAccount } from './setupAccount';

export function useFollows(account: SetupAccount, userId: string | null) {
  const [follows] = useState(() =>
    createFollows({ getSuggestedFollows, followUser, unfollowUser }),
  );
  const state = useSyncExternalStore(follows.subscribe, follows.get);
  useEffect(() => {
    if (userId) void follows.read(userId);
  }, [follows, userId]);
  return {
    ...state,
    toggleFollow: (traderId: string) => void follows.toggleFollow(userId, traderId),
    readAgain: () => (userId ? void follows.read(userId) : account.retryMe()),
  };
}

export function useInvites() {
  const [invites] = useState(() =>
    createInvites({ askForContacts, contactsAllowed, readContacts }),
  );
  const state = useSyncExternalStore(invites.subscribe, invites.get);
  useEffect(
    () =>
      onAppActive((active) => {
        if (active) void invites.recheck();
      }),
    [invites],
  );
  return { ...state, syncContacts: invites.syncContacts };
}
