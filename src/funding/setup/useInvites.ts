/*
 * Binds one invites store, created at the first render, to React and rechecks refused access when
 * the app becomes active. Contacts aren't loaded on mount: the caller has to call syncContacts.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { onAppActive } from '../../platform/appState';
import { askForContacts, contactsAllowed, readContacts } from '../../platform/contacts';
import { createInvites } from './invites';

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
