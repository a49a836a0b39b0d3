/*
 * Keeps a short list of contacts to invite, and a flag for refused access, in one observable
 * state. syncContacts asks for permission, then reads and filters; recheck only clears the flag,
 * so the list appears after another syncContacts.
 */
import { createState } from '../../lib/state';
import type { AddressBookEntry } from '../../platform/contacts';

type Setup = {
  askForContacts: () => Promise<boolean>;
  contactsAllowed: () => Promise<boolean>;
  readContacts: (limit: number) => Promise<AddressBookEntry[]>;
};

export type ContactInvitee = AddressBookEntry;

const READ_SIZE = 100;
const MOST_SHOWN = 30;

/** Whom of the phone's contacts one could invite. */
export function createInvites({ askForContacts, contactsAllowed, readContacts }: Setup) {
  const state = createState<{ contacts: ContactInvitee[] | null; denied: boolean }>({
    contacts: null,
    denied: false,
  });
  return {
    get: state.get,
    subscribe: state.subscribe,

    async syncContacts(): Promise<void> {
      try {
        if (!(await askForContacts())) throw new Error('No access to contacts.');
        const found = await readContacts(READ_SIZE);
        // The cut comes after the filter, so contacts without a name or phone don't use up the 30
        // places. An entry with an empty id takes its name as id.
        const contacts = found
          .filter(({ name, phone }) => name && phone)
          .slice(0, MOST_SHOWN)
          .map((contact) => ({ ...contact, id: contact.id || contact.name }));
        state.set({ contacts, denied: false });
      } catch {
        // A failed read ends here as well as a refusal; contacts found earlier stay in the state.
        state.set({ denied: true });
      }
    },

    /** The user may have allowed it in the settings meanwhile. */
    async recheck(): Promise<void> {
      if (state.get().denied && (await contactsAllowed().catch(() => false))) {
        state.set({ denied: false });
      }
    },
  };
}
