import { toWesternDigits } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { changesSince } from '#/components/forms/changesSince';
import { saveLinks } from '#/library/data/saveLinks';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { storedText } from '#/utils/storedText';
import { tidyLine } from '#/utils/tidyLine';
import { savePatientPhoneNumbers } from '../phoneNumbers/savePatientPhoneNumbers';

const storedName = (name: string | null | undefined) => tidyLine(name ?? '');

/** The columns that the form edits. File numbers are stored in western digits, by which they are searched. */
export const PATIENT_COLUMNS = {
  first_name: storedName,
  last_name: storedName,
  address: (address: string | null | undefined) => storedName(address) || null,
  note: storedText,
  gender: storedText,
  /** "1990-03-05" */
  date_of_birth: storedText,
  org_local_id: (number: string | null | undefined) => toWesternDigits(storedName(number)) || null,
  agreed_to_reminders_at: storedText,
} satisfies EditedColumns<'patient_profiles'>;

/** The form's values, with those from other tables. */
export type PatientValues = ColumnValues<typeof PATIENT_COLUMNS> & {
  phone_numbers?: readonly (string | null | undefined)[] | null;
  label_ids?: readonly string[] | null;
};

type Options = {
  values: PatientValues;
  isNew: boolean;
  existingId?: string;
  organizationId: string;
  /** The labels that the form was opened with. */
  initialLabelIds: readonly string[];
  /** The country of phone numbers without a calling code. */
  defaultCountry: string;
  /**
   * The values that the form was opened with. Only what differs from them is written, so that changes of colleagues are
   * kept.
   */
  initialValues?: PatientValues;
};

const textsOf = ({ phone_numbers }: PatientValues) => (phone_numbers ?? []).map((number) => number ?? '');
/** The phone numbers both as they were shown and as they would be stored now. */
const numbersOf = (values: PatientValues, country: string) => [
  ...textsOf(values),
  ...normalizePhoneNumbersToE164(textsOf(values), country),
];

/** Saves a patient with phone numbers and labels in one database transaction. */
export const submitPatient = async (
  db: Kysely<ClinicDatabase>,
  { values, isNew, existingId, organizationId, initialLabelIds, defaultCountry, initialValues }: Options,
): Promise<{ patientId: string; phoneCount: number }> => {
  const now = new Date().toISOString();
  const columns = storedColumns(PATIENT_COLUMNS, values);
  const numbers = normalizePhoneNumbersToE164(textsOf(values), defaultCountry);
  const patientId = isNew || !existingId ? createId() : existingId;
  // What the form of a new patient is opened with, such as the number that was searched for, isn't stored yet.
  const opened = isNew ? undefined : initialValues;

  await db.transaction().execute(async (transaction) => {
    if (isNew) {
      await transaction
        .insertInto('patient_profiles')
        .values({
          ...columns,
          id: patientId,
          organization_id: organizationId,
          email: null,
          user_id: null,
          created_at: now,
          updated_at: now,
        } as ClinicDatabase['patient_profiles'])
        .execute();
    } else {
      await transaction
        .updateTable('patient_profiles')
        .set({
          ...(opened ? changesSince(storedColumns(PATIENT_COLUMNS, opened), columns) : columns),
          updated_at: now,
        })
        .where('id', '=', patientId)
        .execute();
    }
    await savePatientPhoneNumbers(transaction, patientId, numbers, {
      now,
      country: defaultCountry,
      opened: opened && numbersOf(opened, defaultCountry),
    });
    await saveLinks(
      transaction,
      { table: 'patient_profile_label_associations', owner: 'patient_profile_id', thing: 'patient_profile_label_id' },
      { ownerId: patientId, before: isNew ? [] : initialLabelIds, after: values.label_ids ?? [], now },
    );
  });
  return { patientId, phoneCount: numbers.length };
};
