import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { storedText } from '#/utils/storedText';

/** The columns that the form edits, without the phone numbers. */
const LAB_COLUMNS = {
  name: storedText,
  email: storedText,
  address: storedText,
  notes: storedText,
} satisfies EditedColumns<'labs'>;

export type LabValues = ColumnValues<typeof LAB_COLUMNS> & {
  phone_numbers?: readonly (string | null | undefined)[] | null;
};

/** A lab that was filled in from another form, and is stored with that form's record. */
export type PendingLab = { id: string; name: string; values: LabValues };

type Options = {
  /** Missing values are not written. */
  values: LabValues;
  /** The lab to edit; none for a new one, whose id may be given as `newLabId`. */
  labId?: string | null;
  newLabId?: string;
  organizationId: string;
  /** The country of phone numbers without a calling code. */
  defaultCountry: string | null;
};

/** Stores a lab. Call it within a database transaction. */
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
