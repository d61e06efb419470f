import { dropDirectionMarks, soundSql, toWesternDigits } from '@quorvelane/domain/arabic';
import { patientSoundSql } from '@quorvelane/domain/listIndexes';
import { PHONE_NUMBER } from './phoneSearchTerms';

/** A typed file number as it may be stored. */
export const numberSpellings = (typed: string): string[] => {
  const number = toWesternDigits(dropDirectionMarks(typed)).trim();
  return [...new Set([number, number.toUpperCase(), number.toLowerCase()])];
};

/** Phone numbers are stored with a plus, unless somebody has typed what is none. */
const storedPhones = (term: string): string[] => {
  const number = toWesternDigits(term);
  const digits = number.replace(/\D/g, '');
  return PHONE_NUMBER.test(number) && digits ? [`+${digits}`, digits] : [];
};

const WITH_VALUE = 'IN (SELECT value FROM json_each(?))';

/**
 * The query of the ids of the patients whose file number, phone number or whole name is just what was typed, which is
 * the first of the terms. Each has an index of its own, so this takes no time in a large clinic. Undefined for other
 * tables.
 */
export const getExactIdsQuery = (
  terms: readonly string[],
  tableName: string,
): [sql: string, parameters: string[]] | undefined => {
  const [typed] = terms;
  if (typed === undefined || tableName !== 'patient_profiles') return undefined;
  return [
    `SELECT id FROM patient_profiles WHERE org_local_id ${WITH_VALUE}
      UNION ALL SELECT patient_profile_id FROM patient_phone_numbers WHERE value ${WITH_VALUE}
      UNION ALL SELECT id FROM patient_profiles WHERE ${patientSoundSql()} = ${soundSql('?')}`,
    [JSON.stringify(numberSpellings(typed)), JSON.stringify(terms.flatMap(storedPhones)), dropDirectionMarks(typed)],
  ];
};
