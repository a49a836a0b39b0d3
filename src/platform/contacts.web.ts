/*
 * Serves the address book calls from a fixed list in the browser.
 */
import type { AddressBookEntry } from './contacts';

// Development only: a small address book, closed while "murn.dev.contacts" says "denied".
const NAMES = ['Ada Moss', 'Ben Okafor', 'Chloé Laurent', 'Dev Patel', 'Eva Lindqvist'];

export const contactsAllowed = async (): Promise<boolean> =>
  localStorage.getItem('murn.dev.contacts') !== 'denied';

export const askForContacts = contactsAllowed;

/**
 * The place in the list makes both id and number: the third name has place 2, so id '2' and a
 * number ending in 0112.
 */
export const readContacts = async (limit: number): Promise<AddressBookEntry[]> =>
  NAMES.slice(0, limit).map((name, place) => ({
    id: String(place),
    name,
    phone: `+1 202 555 01${10 + place}`,
  }));
