/*
 * Turns what the user picks in the device's contact list into contacts for the import. The
 * permission is asked for first, then the picker opens, and each result gets a new id and loses
 * its empty texts.
 */
import { type DeviceContact, deviceContacts } from '#/device/contacts';
import { createId } from '#/utils/createId';
import { UserFacingError } from '#/utils/UserFacingError';
import type { ImportedContact } from '../ImportedContact';

export const CONTACTS_REFUSED = 'لم يتم منح صلاحية الوصول إلى جهات الاتصال';

export const isDeviceContactPickerAvailable = () => deviceContacts !== 'unsupported';

/**
 * Drops null and blank texts but keeps the others untrimmed. A missing list stays undefined.
 */
const withoutEmpty = (texts: readonly (string | null | undefined)[] | undefined) =>
  texts?.filter((text): text is string => Boolean(text?.trim()));

/**
 * Cleans twice: within an address, whose remaining parts become lines, and then among the
 * addresses, as one with only blank parts joins to an empty text.
 */
const toAddressLines = (addresses: DeviceContact['addresses']) =>
  withoutEmpty(
    addresses?.map(({ street, city, region, postcode, country }) =>
      withoutEmpty([street, city, region, postcode, country])?.join('\n'),
    ),
  );

const toImportedContact = ({
  givenName,
  familyName,
  phones,
  emails,
  addresses,
  note,
}: DeviceContact): ImportedContact => ({
  id: createId(),
  data: {
    firstName: givenName || undefined,
    lastName: familyName || undefined,
    tel: withoutEmpty(phones),
    email: withoutEmpty(emails),
    adr: toAddressLines(addresses),
    note: note || undefined,
  },
});

/** The contacts that the user picks in the device's own list; none when they cancel. */
export const pickContactsFromDevice = async (): Promise<ImportedContact[]> => {
  // This check also narrows the type, so that the calls below are made on a real device module.
  if (deviceContacts === 'unsupported') return [];
  if (!(await deviceContacts.askForPermission())) throw new UserFacingError(CONTACTS_REFUSED);
  return (await deviceContacts.pick()).map(toImportedContact);
};
