import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { storedText } from '#/utils/storedText';

/** What the form edits of a lab's row, but for its numbers. */
const LAB_COLUMNS = {
  name: storedText,
  email: storedText,
  address: storedText,
  notes: storedText,
} satisfies EditedColumns<'labs'>;

export type LabValues = ColumnValues<typeof LAB_COLUMNS> & {
  phone_numbers?: readonly (string | null | undefined)[] | null;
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
    ...storedColumns(LAB_COLUMNS, values),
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
