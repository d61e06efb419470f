type DeviceAddress = Partial<Record<'street' | 'city' | 'region' | 'postcode' | 'country', string | null>>;

export type DeviceContact = {
  givenName?: string | null;
  familyName?: string | null;
  phones?: readonly (string | null | undefined)[];
  emails?: readonly (string | null | undefined)[];
  addresses?: readonly DeviceAddress[];
  note?: string | null;
};

/** The contacts that the device's owner keeps on it. */
export type DeviceContacts = {
  askForPermission: () => Promise<boolean>;
  /** Lets the owner choose in the system's own list: phones hand over one, browsers as many as wanted. */
  pick: () => Promise<readonly DeviceContact[]>;
};
