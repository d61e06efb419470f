import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';
import { storedTexts } from '../../../utils/storedTexts';

type Text = string | null | undefined;

/** What the form edits of a lab. */
export type LabValues = {
  name?: Text;
  phone_numbers?: readonly Text[] | null;
  email?: Text;
  address?: Text;
  notes?: Text;
};

/** A lab that was filled in on the way, and is stored with the record that uses it. */
export type PendingLab = { id: string; name: string; values: LabValues };

type Options = {
  /** What is missing is not written. */
  values: LabValues;
  /** None for a new lab, which may have got its id already. */
  labId?: string | null;
  newLabId?: string;
  organizationId: string;
  /** In which phone numbers without a calling code are read. */
  defaultCountry: string | null;
};

/** Stores one of the clinic's labs, within the transaction that it is given. */
export const submitAddOrEditLab = async (
  db: Kysely<ClinicDatabase>,
  { values, labId, newLabId, organizationId, defaultCountry }: Options,
): Promise<{ labId: string }> => {
  const now = new Date().toISOString();
  const phones = values.phone_numbers?.map((phone) => phone ?? '');
  const row = {
    ...storedTexts(values, ['name', 'email', 'address', 'notes']),
    ...(phones && { phone_numbers: JSON.stringify(normalizePhoneNumbersToE164(phones, defaultCountry)) }),
    updated_at: now,
  };
  if (labId) {
    await db.updateTable('labs').set(row).where('id', '=', labId).execute();
    return { labId };
  }
  const id = newLabId ?? createId();
  await db
    .insertInto('labs')
    .values({ phone_numbers: '[]', ...row, id, organization_id: organizationId, created_at: now } as StoredRow<'labs'>)
    .execute();
  return { labId: id };
};
