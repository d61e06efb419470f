import type { DeviceContact, DeviceContacts } from './DeviceContacts';

export type { DeviceContact } from './DeviceContacts';

type Address = Record<'city' | 'region' | 'postalCode' | 'country', string> & { addressLine: readonly string[] };
type Chosen = { name?: string[]; tel?: string[]; email?: string[]; address?: Address[] };
/** What Chrome on Android has, and the types of the language do not. */
type ContactsManager = {
  getProperties: () => Promise<string[]>;
  select: (properties: string[], options: { multiple: boolean }) => Promise<Chosen[]>;
};

const WANTED = ['name', 'tel', 'email', 'address'];

const describe = ({ name, tel, email, address }: Chosen): DeviceContact => ({
  givenName: name?.[0],
  phones: tel,
  emails: email,
  addresses: address?.map(({ addressLine, postalCode, ...rest }) => ({
    ...rest,
    street: addressLine.join(' '),
    postcode: postalCode,
  })),
});

const { contacts } = navigator as { contacts?: ContactsManager };

export const deviceContacts: DeviceContacts | 'unsupported' = contacts
  ? {
      // Whoever chooses a contact allows just that.
      askForPermission: async () => true,
      pick: async () => {
        const known = await contacts.getProperties();
        const chosen = await contacts.select(
          WANTED.filter((property) => known.includes(property)),
          { multiple: true },
        );
        return chosen.map(describe);
      },
    }
  : 'unsupported';
