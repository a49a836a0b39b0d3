import {
  Contact,
  ContactField,
  ContactsSortOrder,
  getPermissionsAsync,
  requestPermissionsAsync,
} from 'expo-contacts';

/** One entry of the phone's address book; what it lacks is empty. */
export type AddressBookEntry = { id: string; name: string; phone: string };

export const contactsAllowed = async (): Promise<boolean> => (await getPermissionsAsync()).granted;

export const askForContacts = async (): Promise<boolean> =>
  (await requestPermissionsAsync()).granted;

/** The first entries by first name. */
export async function readContacts(limit: number): Promise<AddressBookEntry[]> {
  const found = await Contact.getAllDetails([ContactField.FULL_NAME, ContactField.PHONES], {
    limit,
    sortOrder: ContactsSortOrder.GivenName,
  });
  return found.map(({ id, fullName, phones }) => ({
    id: id ?? '',
    name: fullName ?? '',
    phone: phones?.[0]?.number ?? '',
  }));
}
