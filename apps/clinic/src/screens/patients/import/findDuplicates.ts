import { soundSql } from '@quorvelane/domain/arabic';
import { patientSoundSql } from '@quorvelane/domain/listIndexes';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import { type Kysely, sql } from 'kysely';
import { PATIENT_COLUMNS } from '#/records/patients/form/submitPatient';
import { getFullName } from '#/utils/getFullName';
import { inSteps } from '#/utils/inSteps';
import type { Duplicate, ImportedContact } from './ImportedContact';
import { firstNameOf } from './submitImportedPatients';

type Db = Kysely<ClinicDatabase>;

/** What tells a contact from namesakes. */
type Person = { sound: string; numbers: readonly string[]; fileNumber: string | null; dateOfBirth: string | null };

/** So many contacts are looked up by one query, which all others must wait for. */
const CONTACTS_AT_ONCE = 1000;

/** The names as they are compared: however they are spelt, and wherever the first one ends. */
const readSounds = async (db: Db, contacts: readonly ImportedContact[]) => {
  const names = contacts.map(({ data }) => `${firstNameOf(data)}${data.lastName ?? ''}`);
  const { rows } = await sql<{ sound: string }>`
    SELECT ${sql.raw(soundSql('value'))} AS sound FROM json_each(${JSON.stringify(names)}) ORDER BY key`.execute(db);
  return rows.map(({ sound }) => sound);
};

type Found = {
  place: number;
  isNamesake: number;
  first_name: string | null;
  last_name: string | null;
  archived_at: string | null;
};

/**
 * The patients with name and phone number of a person, or with the file number. Of somebody without any phone number,
 * the name is enough unless file number or birth date differ. The cross joins make SQLite begin with the given people,
 * and find the patients of each by an index.
 */
export const createBuildKnownPatientsQuery = (people: readonly Person[], organizationId: string) => (db: Db) => {
  const patientSound = sql.raw(patientSoundSql('patient.'));
  const columns = sql`given.place, ${patientSound} = given.sound AS isNamesake, patient.first_name, patient.last_name,
    patient.archived_at`;
  return sql<Found>`
    WITH given AS MATERIALIZED (
      SELECT key AS place, value ->> 'sound' AS sound, value -> 'numbers' AS numbers, value ->> 'fileNumber' AS file_number,
        value ->> 'dateOfBirth' AS date_of_birth
      FROM json_each(${JSON.stringify(people)})
    )
    SELECT ${columns} FROM given CROSS JOIN json_each(given.numbers) AS number
      CROSS JOIN patient_phone_numbers AS phone CROSS JOIN patient_profiles AS patient
    WHERE phone.value = number.value AND patient.id = phone.patient_profile_id AND ${patientSound} = given.sound
      AND patient.organization_id = ${organizationId}
    UNION ALL
    SELECT ${columns} FROM given CROSS JOIN patient_profiles AS patient
    WHERE given.numbers = '[]' AND ${patientSound} = given.sound AND patient.organization_id = ${organizationId}
      AND coalesce(patient.org_local_id = given.file_number, 1)
      AND coalesce(patient.date_of_birth = given.date_of_birth, 1)
    UNION ALL
    SELECT ${columns} FROM given CROSS JOIN patient_profiles AS patient
    WHERE patient.org_local_id = given.file_number AND patient.organization_id = ${organizationId}`.compile(db);
};

/** What no other contact of the same name has, unless it is the same person. */
const signsOf = ({ sound, numbers, fileNumber, dateOfBirth }: Person) =>
  [...numbers, fileNumber && `#${fileNumber}`, numbers.length === 0 && `${fileNumber} ${dateOfBirth}`]
    .filter(Boolean)
    .map((sign) => `${sound} ${sign}`);

type Options = {
  organizationId: string;
  /** The country by which phone numbers without a calling code are read. */
  defaultCountry: string;
};

/** Those contacts, by their ids, who are patients already, or stand in the import a second time. */
export const findDuplicates = async (
  db: Db,
  contacts: readonly ImportedContact[],
  { organizationId, defaultCountry }: Options,
): Promise<ReadonlyMap<string, Duplicate>> => {
  const duplicates = new Map<string, Duplicate>();
  const known = new Set<string>();
  for (let start = 0; start < contacts.length; start += CONTACTS_AT_ONCE) {
    const part = contacts.slice(start, start + CONTACTS_AT_ONCE);
    const sounds = await readSounds(db, part);
    const people: Person[] = [];
    await inSteps(part, ({ id, data }, index) => {
      const person = {
        sound: sounds[index] ?? '',
        numbers: normalizePhoneNumbersToE164(data.tel ?? [], defaultCountry),
        fileNumber: PATIENT_COLUMNS.org_local_id(data.orgLocalId),
        dateOfBirth: data.dateOfBirth || null,
      };
      people.push(person);
      const signs = signsOf(person);
      if (signs.some((sign) => known.has(sign))) duplicates.set(id, { kind: 'repeated' });
      for (const sign of signs) known.add(sign);
    });
    const { rows } = await db.executeQuery(createBuildKnownPatientsQuery(people, organizationId)(db));
    for (const { place, isNamesake, archived_at, ...name } of rows) {
      const id = part[place]?.id ?? '';
      // A patient with name and file number is found by both.
      if (!isNamesake && duplicates.get(id)?.kind === 'patient') continue;
      const kind = isNamesake ? 'patient' : 'fileNumber';
      duplicates.set(id, { kind, name: getFullName(name), isArchived: archived_at !== null });
    }
  }
  return duplicates;
};
