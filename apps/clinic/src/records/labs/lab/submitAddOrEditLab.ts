import { mergeTexts } from '@quorvelane/domain/mergeLists';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { parseJsonArray } from '#/library/data/dbHelpers';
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
  /** The numbers that the form was opened with. Those that colleagues have added or deleted since stay so. */
  openedNumbers?: LabValues['phone_numbers'];
  organizationId: string;
  /** The country of phone numbers without a calling code. */
  defaultCountry: string | null;
};

const readNumbers = async (db: Kysely<ClinicDatabase>, labId: string): Promise<string[]> => {
  const lab = await db.selectFrom('labs').select('phone_numbers').where('id', '=', labId).executeTakeFirst();
  return parseJsonArray(lab?.phone_numbers);
};

/** Stores a lab. Call it within a database transaction. */
export const submitAddOrEditLab = async (
  db: Kysely<ClinicDatabase>,
  { values, labId, newLabId, openedNumbers, organizationId, defaultCountry }: Options,
): Promise<{ labId: string }> => {
  const now = new Date().toISOString();
  const toNumbers = (typed: NonNullable<LabValues['phone_numbers']>) =>
    normalizePhoneNumbersToE164(
      typed.map((phone) => phone ?? ''),
      defaultCountry,
    );
  const typed = values.phone_numbers && toNumbers(values.phone_numbers);
  const stored = typed && labId ? await readNumbers(db, labId) : [];
  const numbers =
    typed && mergeTexts({ before: toNumbers(openedNumbers ?? []), mine: typed, theirs: toNumbers(stored) });
  const row = {
    ...storedColumns(LAB_COLUMNS, values),
    ...(numbers && { phone_numbers: JSON.stringify(numbers) }),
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
