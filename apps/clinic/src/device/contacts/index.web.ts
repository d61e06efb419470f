/*
 * Offers the browser's contact picker as `deviceContacts`, or 'unsupported' where
 * `navigator.contacts` is missing. A pick first asks which properties the browser knows, lets the
 * owner choose, and then maps each choice to a `DeviceContact`.
 */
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

const describeAddress = ({ addressLine, city, region, postalCode, country }: Address) => {
  // With the lines "Main Street 1" and "1010 Vienna", the city "Vienna" becomes null, while the
  // country "Austria" stays. An empty part becomes null too, since every string includes it.
  const street = addressLine.join('\n');
  // Some browsers repeat there what stands in the other parts.
  const unlessRepeated = (part: string) => (street.includes(part) ? null : part);
  return {
    street,
    city: unlessRepeated(city),
    region: unlessRepeated(region),
    postcode: unlessRepeated(postalCode),
    country: unlessRepeated(country),
  };
};

/**
 * The picker gives a name as one string, so all of it goes into `givenName`.
 */
const describe = ({ name, tel, email, address }: Chosen): DeviceContact => ({
  givenName: name?.[0],
  phones: tel,
  emails: email,
  addresses: address?.map(describeAddress),
});

const { contacts } = navigator as { contacts?: ContactsManager };

export const deviceContacts: DeviceContacts | 'unsupported' = contacts
  ? {
      // Whoever chooses a contact allows just that.
      askForPermission: async () => true,
      pick: async () => {
        const known = await contacts.getProperties();
        // The picker rejects when asked for a property that it does not support, hence the filter.
        const chosen = await contacts.select(
          WANTED.filter((property) => known.includes(property)),
          { multiple: true },
        );
        return chosen.map(describe);
      },
    }
  : 'unsupported';
