/** Where a batch of contacts comes from. */
export type ContactImportKind = 'vcf' | 'csv' | 'xlsx' | 'device';

/** One contact as it was read, before anybody chose to keep it. */
export type ImportedContact = {
  /** Identifies the contact within its batch; never stored. */
  id: string;
  data: {
    /** The whole name where the source has no parts. */
    firstName?: string;
    lastName?: string;
    tel?: readonly string[];
    email?: readonly string[];
    /** An address may have several lines. */
    adr?: readonly string[];
    note?: string;
    /** "1990-03-05"; the day may be one that its month doesn't have. */
    dateOfBirth?: string;
    gender?: 'm' | 'f';
    /** The clinic's own file number. */
    orgLocalId?: string;
  };
};

/** Why a contact is probably no new patient. */
export type Duplicate =
  /** The same person stands further up in the import. */
  | { kind: 'repeated' }
  /** The clinic has this patient, or another one with the same file number. */
  | { kind: 'patient' | 'fileNumber'; name: string; isArchived: boolean };

/** What a source gave: `contacts` can become patients, `invalidContacts` lack a name or a number. */
export type ContactBatch = {
  contacts: readonly ImportedContact[];
  invalidContacts: readonly ImportedContact[];
};
