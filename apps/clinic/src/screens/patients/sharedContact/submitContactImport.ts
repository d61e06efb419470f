/*
 * Writes a shared contact to the database, either as a new patient or into an existing one, as the
 * action string says. The entry point opens one transaction, takes a single timestamp for all rows
 * and hands both to the branch it picks. Each branch writes the profile first and then the phone
 * numbers under its id, and returns that id. An error in either step rolls back everything.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely, Transaction } from 'kysely';
import { savePatientPhoneNumbers } from '#/records/patients/phoneNumbers/savePatientPhoneNumbers';
import { createId } from '#/utils/createId';
import { tidyLine } from '#/utils/tidyLine';
import type { SharedContact } from '../import/contactFiles/parseVCardString';

export const IMPORT_NEW = 'import_new';
const MERGE = 'merge_';
/** The action that merges the contact into a patient. */
export const mergeWith = (patientId: string) => `${MERGE}${patientId}`;

const NO_NAME = '—';
const BETWEEN_NOTES = '\n\n---\n';

type Contact = Omit<SharedContact, 'id'>;
type Options = {
  action: string;
  contact: Contact;
  organizationId: string;
  /** The country by which phone numbers without a calling code are read. */
  defaultCountry: string;
};
type Write = Omit<Options, 'action'> & { now: string };

const addPatient = async (
  db: Transaction<ClinicDatabase>,
  { contact, organizationId, defaultCountry, now }: Write,
): Promise<string> => {
  const { phoneNumbers, addresses, emails, note } = contact;
  const [firstName, lastName] = [tidyLine(contact.firstName ?? ''), tidyLine(contact.lastName ?? '')];
  const id = createId();
  // The first name falls back to the last name, then to the first phone number as it was shared,
  // then to a dash. The last name is stored only beside a first name: with "الخطيب" as the only
  // name, it becomes first_name and last_name stays null.
  await db
    .insertInto('patient_profiles')
    .values({
      id,
      first_name: firstName || lastName || phoneNumbers[0] || NO_NAME,
      last_name: (firstName && lastName) || null,
      address: addresses[0] || null,
      email: emails[0] || null,
      note: note || null,
      organization_id: organizationId,
      user_id: null,
      created_at: now,
      updated_at: now,
    } as ClinicDatabase['patient_profiles'])
    .execute();
  const numbers = normalizePhoneNumbersToE164(phoneNumbers, defaultCountry);
  await savePatientPhoneNumbers(db, id, numbers, { now, country: defaultCountry });
  return id;
};

const joinNotes = (stored: string | null, added: string | undefined) => {
  // The note is there already when a contact is shared a second time.
  if (!added || stored?.includes(added)) return stored;
  // "سكري" and "ضغط" become "سكري", a blank line, "---" and "ضغط". Without a stored note, the
  // added one stands alone.
  return stored ? stored + BETWEEN_NOTES + added : added;
};

/** Writes only what the contact adds: colleagues may have changed the patient since the contact was shown. */
const mergeInto = async (
  db: Transaction<ClinicDatabase>,
  id: string,
  { contact, organizationId, defaultCountry, now }: Write,
): Promise<string> => {
  // The id comes out of the action string, so the clinic and the archived state are checked here,
  // within the transaction, before anything is written.
  const patient = await db
    .selectFrom('patient_profiles')
    .select(['note', 'address', 'email'])
    .where('id', '=', id)
    .where('organization_id', '=', organizationId)
    .where('archived_at', 'is', null)
    .executeTakeFirst();
  if (!patient) throw new Error('Patient not found');
  const note = joinNotes(patient.note, contact.note);
  // Spreading false adds no column, so a field that needs no change stays out of the update. Only
  // updated_at is written in every case.
  await db
    .updateTable('patient_profiles')
    .set({
      ...(note !== patient.note && { note }),
      ...(!patient.address && contact.addresses[0] && { address: contact.addresses[0] }),
      ...(!patient.email && contact.emails[0] && { email: contact.emails[0] }),
      updated_at: now,
    })
    .where('id', '=', id)
    .execute();

  const rows = await db
    .selectFrom('patient_phone_numbers')
    .select('value')
    .where('patient_profile_id', '=', id)
    .orderBy('order_key')
    .orderBy('id')
    .execute();
  // Drops null and empty values and exact repeats, but keeps the order and the spelling of what is
  // stored.
  const stored = [...new Set(rows.flatMap(({ value }) => value || []))];
  // Normalized only for the comparison: a stored 0944 123 456 must match a shared +963944123456,
  // or the number would be added twice.
  const known = normalizePhoneNumbersToE164(stored, defaultCountry);
  const added = normalizePhoneNumbersToE164(contact.phoneNumbers, defaultCountry).filter(
    (number) => !known.includes(number),
  );
  if (added.length > 0) {
    // Passes the stored numbers along with the new ones, first and unchanged, so the new ones
    // follow them in order.
    await savePatientPhoneNumbers(db, id, [...stored, ...added], { now, country: defaultCountry });
  }
  return id;
};

/** Makes a patient of a contact, or merges it into one: all of it, or nothing. */
export const submitContactImport = async (
  db: Kysely<ClinicDatabase>,
  { action, ...options }: Options,
): Promise<{ patientId: string }> => {
  const write = { ...options, now: new Date().toISOString() };
  // Whatever follows the prefix is taken as the patient's id: "merge_rima" merges into "rima".
  const patientId = await db.transaction().execute((transaction) => {
    if (action === IMPORT_NEW) return addPatient(transaction, write);
    if (action.startsWith(MERGE)) return mergeInto(transaction, action.slice(MERGE.length), write);
    throw new Error(`Unknown action: ${action}`);
  });
  return { patientId };
};
