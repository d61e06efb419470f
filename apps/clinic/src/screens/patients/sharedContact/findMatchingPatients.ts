import { foldText } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { parseJsonArray } from '#/library/data/dbHelpers';
import { patientPhoneNumbersJson } from '#/records/patients/phoneNumbers/patientPhoneNumbersJson';
import { getFullName } from '#/utils/getFullName';
import type { SharedContact } from '../import/contactFiles/parseVCardString';
import { matchingNumbersPattern, normalizePhoneNumber, phoneNumbersMatch } from './phoneNumbersMatch';

export type MatchingPatient = {
  id: string;
  first_name: string | null;
  last_name: string | null;
  phone_numbers: string[];
};

/**
 * The clinic's patients who have one of the contact's numbers; none of the archived ones. Families share a telephone:
 * whoever has the contact's name, too, comes first.
 */
export const findMatchingPatients = async (
  db: Kysely<ClinicDatabase>,
  contact: Pick<SharedContact, 'firstName' | 'lastName' | 'phoneNumbers'>,
  organizationId: string,
): Promise<MatchingPatient[]> => {
  const numbers = contact.phoneNumbers.filter(normalizePhoneNumber);
  if (numbers.length === 0) return [];
  const patterns = [...new Set(numbers.map(matchingNumbersPattern))];
  const rows = await db
    .selectFrom('patient_profiles as patient')
    .where('patient.organization_id', '=', organizationId)
    .where('patient.archived_at', 'is', null)
    // SQL preselects the patients: comparing all numbers of a large clinic in JavaScript would freeze the screen.
    .where('patient.id', 'in', ({ selectFrom }) =>
      selectFrom('patient_phone_numbers as phone')
        .select('phone.patient_profile_id')
        .where(({ or, eb }) =>
          or([
            ...patterns.map((pattern) => eb('phone.value', 'like', pattern)),
            // The few numbers that are stored in Arabic digits, which the patterns don't match.
            sql<boolean>`phone.value glob '*[^ -~]*'`,
          ]),
        ),
    )
    .select(['patient.id', 'patient.first_name', 'patient.last_name'])
    .select(({ ref }) => patientPhoneNumbersJson(ref('patient.id')).as('phone_numbers'))
    .orderBy('patient.first_name')
    .orderBy('patient.last_name')
    .orderBy('patient.id')
    .execute();
  const name = foldText(getFullName({ first_name: contact.firstName, last_name: contact.lastName }));
  const isNamesake = (patient: MatchingPatient) => foldText(getFullName(patient)) === name;
  return rows
    .map((row) => ({ ...row, phone_numbers: parseJsonArray(row.phone_numbers) }))
    .filter(({ phone_numbers }) =>
      phone_numbers.some((stored) => numbers.some((number) => phoneNumbersMatch(number, stored))),
    )
    .sort((a, b) => Number(isNamesake(b)) - Number(isNamesake(a)));
};
