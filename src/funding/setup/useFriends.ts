/*
 * Ties stores to React for two parts of the setup: follows and contact invites. Each hook creates
 * its store once per mounted component through useState, so the store's methods stay the same over
 * renders, and subscribes to it with useSyncExternalStore.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { follows } from '../../people/useFollows';
import { onAppActive } from '../../platform/appState';
import { askForContacts, contactsAllowed, readContacts } from '../../platform/contacts';
import { getSuggestedFollows } from '../../server/endpoints/accounts';
import { useShown } from '../../ui/useShown';
import { createInvites } from './invites';
import type { SetupAccount } from './setupAccount';
import { createSuggestions } from './suggestions';

export function useFollows(account: SetupAccount, userId: string | null) {
  const [suggestions] = useState(() =>
    createSuggestions({ getSuggestedFollows, follows, now: Date.now }),
  );
  const state = useSyncExternalStore(suggestions.subscribe, suggestions.get);
  const followed = useShown(follows.subscribe, () =>
    (state.traders ?? []).map(({ id }) => id).filter(suggestions.isFollowed),
  );
  // Waits for a user id, and reads anew when it changes.
  useEffect(() => {
    if (userId) void suggestions.read(userId);
  }, [suggestions, userId]);
  return {
    ...state,
    followed,
    toggleFollow: (traderId: string) => void suggestions.toggleFollow(userId, traderId),
    // With no id there is nobody to read for, so this retries the account; the effect above reads
    // once the id arrives.
    readAgain: () => (userId ? void suggestions.read(userId) : account.retryMe()),
  };
}

export function useInvites() {
  const [invites] = useState(() =>
    createInvites({ askForContacts, contactsAllowed, readContacts }),
  );
  const state = useSyncExternalStore(invites.subscribe, invites.get);
  // What onAppActive returns becomes the cleanup of the effect.
  useEffect(
    () =>
      onAppActive((active) => {
        if (active) void invites.recheck();
      }),
    [invites],
  );
  return { ...state, syncContacts: invites.syncContacts };
}
