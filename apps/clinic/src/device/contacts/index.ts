/*
 * Lets the owner pick one contact in the system's picker and reshapes its details into a
 * `DeviceContact`.
 */
import { Contact, ContactField, requestPermissionsAsync } from 'expo-contacts';
import { aboveLayers } from '../systemSheets';
import type { DeviceContacts } from './DeviceContacts';

export type { DeviceContact } from './DeviceContacts';

const FIELDS = [
  ContactField.GIVEN_NAME,
  ContactField.FAMILY_NAME,
  ContactField.PHONES,
  ContactField.EMAILS,
  ContactField.ADDRESSES,
  ContactField.NOTE,
] as const;

export const deviceContacts: DeviceContacts | 'unsupported' = {
  askForPermission: async () => (await requestPermissionsAsync()).granted,
  pick: async () => {
    const contact = await aboveLayers(() => Contact.presentPicker());
    // Without a chosen contact the result is an empty list, not an error.
    if (!contact) return [];
    const { phones, emails, ...details } = await contact.getDetails(FIELDS);
    // Phones and emails arrive as objects, of which just the number and the address are kept.
    return [{ ...details, phones: phones?.map(({ number }) => number), emails: emails?.map(({ address }) => address) }];
  },
};
