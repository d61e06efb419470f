import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { saveLinks } from '../../../library/data/saveLinks';
import { createId } from '../../../utils/createId';
import { savePatientPhoneNumbers } from '../phoneNumbers/savePatientPhoneNumbers';

type Text = string | null | undefined;

/** What the form edits of a patient. */
export type PatientValues = {
  first_name?: Text;
  last_name?: Text;
  phone_numbers?: readonly Text[] | null;
  label_ids?: readonly string[] | null;
  note?: Text;
  address?: Text;
  gender?: Text;
  /** "1990-03-05" */
  date_of_birth?: Text;
  org_local_id?: Text;
  agreed_to_reminders_at?: Text;
};

type Options = {
  values: PatientValues;
  isNew: boolean;
  existingId?: string;
  organizationId: string;
  /** The labels that the form was opened with. */
  initialLabelIds: readonly string[];
  /** In which phone numbers without a calling code are read. */
  defaultCountry: string;
  /** What the form was opened with. Only what differs from it is written, and colleagues keep their own changes. */
  initialValues?: PatientValues;
};

const columnsOf = (values: PatientValues) => ({
  first_name: values.first_name ?? null,
  last_name: values.last_name ?? null,
  address: values.address || null,
  note: values.note || null,
  gender: values.gender || null,
  date_of_birth: values.date_of_birth || null,
  org_local_id: values.org_local_id?.trim() || null,
  agreed_to_reminders_at: values.agreed_to_reminders_at ?? null,
});

type Columns = Partial<ReturnType<typeof columnsOf>>;

const changesSince = (opened: PatientValues | undefined, values: PatientValues): Columns => {
  const columns = columnsOf(values);
  if (!opened) return columns;
  const before = columnsOf(opened);
  const names = Object.keys(columns) as (keyof Columns)[];
  return Object.fromEntries(
    names.filter((name) => columns[name] !== before[name]).map((name) => [name, columns[name]]),
  );
};

const textsOf = ({ phone_numbers }: PatientValues) => (phone_numbers ?? []).map((number) => number ?? '');
/** Numbers as they were shown, and as they would be stored now. */
const numbersOf = (values: PatientValues, country: string) => [
  ...textsOf(values),
  ...normalizePhoneNumbersToE164(textsOf(values), country),
];

/** Saves a patient with phone numbers and labels: all of it, or nothing. */
export const submitPatient = async (
  db: Kysely<ClinicDatabase>,
  { values, isNew, existingId, organizationId, initialLabelIds, defaultCountry, initialValues }: Options,
): Promise<{ patientId: string; phoneCount: number }> => {
  const now = new Date().toISOString();
  const numbers = normalizePhoneNumbersToE164(textsOf(values), defaultCountry);
  const patientId = isNew || !existingId ? createId() : existingId;

  await db.transaction().execute(async (transaction) => {
    if (isNew) {
      await transaction
        .insertInto('patient_profiles')
        .values({
          ...columnsOf(values),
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
        .set({ ...changesSince(initialValues, values), updated_at: now } as Partial<ClinicDatabase['patient_profiles']>)
        .where('id', '=', patientId)
        .execute();
    }
    await savePatientPhoneNumbers(transaction, patientId, numbers, {
      now,
      country: defaultCountry,
      opened: initialValues && numbersOf(initialValues, defaultCountry),
    });
    await saveLinks(
      transaction,
      { table: 'patient_profile_label_associations', owner: 'patient_profile_id', thing: 'patient_profile_label_id' },
      { ownerId: patientId, before: initialLabelIds, after: values.label_ids ?? [], now },
    );
  });
  return { patientId, phoneCount: numbers.length };
};
