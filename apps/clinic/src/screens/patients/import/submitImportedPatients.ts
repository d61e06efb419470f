import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import { type Kysely, sql } from 'kysely';
import { PATIENT_COLUMNS } from '#/records/patients/form/submitPatient';
import { findLabel } from '#/records/patients/labels/createSubmitLabel';
import { newPatientPhoneRows } from '#/records/patients/phoneNumbers/newPatientPhoneRows';
import { createId } from '#/utils/createId';
import { inSteps, stage } from '#/utils/inSteps';
import { generateStableHexColor } from '#/utils/labelColorUtils';
import type { ImportedContact } from './ImportedContact';
import { joinNote } from './joinNote';

type Db = Kysely<ClinicDatabase>;
type Value = string | null;

const NAMELESS = '(بلا اسم)';
export const firstNameOf = ({ firstName }: ImportedContact['data']) => firstName || NAMELESS;

/** How many rows one statement inserts. The progress is reported after each. */
const ROWS_AT_ONCE = 2000;

/** How far the import is when all phone numbers are read, and when all rows are written; the rest is the commit. */
const READ = 0.25;
const WRITTEN = 0.8;

const GENDERS: readonly unknown[] = ['m', 'f'];

type Options = {
  organizationId: string;
  /** The country by which phone numbers without a calling code are read. */
  defaultCountry: string;
  /** The label that all imported patients get. */
  label: string;
  /** `done` goes from 0 to 1. */
  onProgress: (done: number) => void;
};

const patientRowOf = ({ data }: ImportedContact, organizationId: string, now: string) => ({
  id: createId(),
  first_name: firstNameOf(data),
  last_name: data.lastName || null,
  address: data.adr?.[0] || null,
  email: data.email?.[0] || null,
  // A patient has a single address and a single e-mail address: further ones go into the note.
  note:
    joinNote([data.note ?? ''], {
      العنوان: data.adr?.slice(1) ?? [],
      'البريد الإلكتروني': data.email?.slice(1) ?? [],
    }) ?? null,
  date_of_birth: data.dateOfBirth || null,
  // A contacts file may say "M", or something that is no text at all.
  gender: GENDERS.includes(data.gender) ? (data.gender ?? null) : null,
  org_local_id: PATIENT_COLUMNS.org_local_id(data.orgLocalId),
  user_id: null,
  organization_id: organizationId,
  created_at: now,
  updated_at: now,
});

/** Rows are passed as one JSON text: SQLite allows only some thousand bound parameters in a statement. */
const insertRows = async (
  db: Db,
  table: keyof ClinicDatabase,
  rows: readonly Record<string, Value>[],
  onWritten: (count: number) => void,
) => {
  const columns = Object.keys(rows[0] ?? {});
  const names = sql.join(columns.map((column) => sql.ref(column)));
  const values = sql.join(columns.map((_, index) => sql`value ->> ${sql.lit(index)}`));
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    const part = rows.slice(start, start + ROWS_AT_ONCE);
    const text = JSON.stringify(part.map((row) => columns.map((column) => row[column])));
    await sql`INSERT INTO ${sql.table(table)} (${names}) SELECT ${values} FROM json_each(${text})`.execute(db);
    onWritten(part.length);
  }
};

/** Returns the id of the label. The first import of a day adds it, later ones find it. */
const submitImportLabel = async (db: Db, label: string, organizationId: string, now: string) => {
  const found = await findLabel(db, 'patient', { label, organizationId });
  if (found) return found.id;
  const id = createId();
  await db
    .insertInto('patient_profile_labels')
    .values({
      id,
      label,
      hex_color: generateStableHexColor(label),
      created_by_system_for_purpose: 'contact_import',
      organization_id: organizationId,
      created_at: now,
      updated_at: now,
    })
    .execute();
  return id;
};

/**
 * Stores each contact as a new patient with phone numbers and the import's label: all of them, or none. 20,000 patients
 * are one transaction of some 80,000 rows, and stay one on their way:
 * - `packTransactions` makes it one request, whose time limit grows with its size. Where that doesn't pass, it goes in
 *   pieces (`makePieceSender`).
 * - The server refuses all of it for a single row. So it takes whatever other systems know of people: see `isLong` and
 *   `isFromPapers` in `tables.ts`.
 * - The clinic's other devices get it in steps, between which they can save (`stepTowards`). This one passes over the
 *   rows that come back unchanged (`keepUnchangedRows`).
 */
export const submitImportedPatients = async (
  db: Db,
  contacts: readonly ImportedContact[],
  { organizationId, defaultCountry, label, onProgress }: Options,
) => {
  const now = new Date().toISOString();
  const patients: ReturnType<typeof patientRowOf>[] = [];
  const phones: ReturnType<typeof newPatientPhoneRows> = [];
  const readContact = (contact: ImportedContact) => {
    const patient = patientRowOf(contact, organizationId, now);
    const numbers = normalizePhoneNumbersToE164(contact.data.tel ?? [], defaultCountry);
    patients.push(patient);
    phones.push(...newPatientPhoneRows(patient.id, numbers, now));
  };
  await inSteps(contacts, readContact, stage({ onProgress }, 0, READ));

  const rowCount = patients.length * 2 + phones.length;
  const writing = stage({ onProgress }, READ, WRITTEN);
  let writtenCount = 0;
  const onWritten = (count: number) => {
    writtenCount += count;
    writing.onProgress?.(writtenCount / rowCount);
  };
  await db.transaction().execute(async (transaction) => {
    const labelId = await submitImportLabel(transaction, label, organizationId, now);
    const links = patients.map(({ id }) => ({
      id: createId(),
      patient_profile_id: id,
      patient_profile_label_id: labelId,
      created_at: now,
      updated_at: now,
    }));
    await insertRows(transaction, 'patient_profiles', patients, onWritten);
    await insertRows(transaction, 'patient_phone_numbers', phones, onWritten);
    await insertRows(transaction, 'patient_profile_label_associations', links, onWritten);
  });
};
