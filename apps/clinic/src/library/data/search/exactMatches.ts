import { dropDirectionMarks, soundSql, toWesternDigits } from '@quorvelane/domain/arabic';
import { patientSoundSql } from '@quorvelane/domain/listIndexes';
import { PHONE_NUMBER } from './phoneSearchTerms';

/** A typed file number as it may be stored. */
export const numberSpellings = (typed: string): string[] => {
  const number = toWesternDigits(dropDirectionMarks(typed)).trim();
  return [...new Set([number, number.toUpperCase(), number.toLowerCase()])];
};

const LONGEST_WITH_ZEROS = 6;

/** The file numbers that papers write with zeros in front: "0057" for a typed 57. */
export const numbersWithZeros = (typed: string): string[] => {
  const [number = ''] = numberSpellings(typed);
  if (!/^[1-9]\d*$/.test(number)) return [];
  return Array.from({ length: Math.max(0, LONGEST_WITH_ZEROS - number.length) }, (_, index) =>
    number.padStart(number.length + index + 1, '0'),
  );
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
  const numbers = JSON.stringify(numberSpellings(typed));
  return [
    `SELECT id FROM patient_profiles WHERE org_local_id ${WITH_VALUE}
      UNION ALL SELECT id FROM patient_profiles WHERE org_local_id ${WITH_VALUE}
        AND NOT EXISTS (SELECT 1 FROM patient_profiles WHERE org_local_id ${WITH_VALUE})
      UNION ALL SELECT patient_profile_id FROM patient_phone_numbers WHERE value ${WITH_VALUE}
      UNION ALL SELECT id FROM patient_profiles WHERE ${patientSoundSql()} = ${soundSql('?')}`,
    [
      numbers,
      JSON.stringify(numbersWithZeros(typed)),
      numbers,
      JSON.stringify(terms.flatMap(storedPhones)),
      dropDirectionMarks(typed),
    ],
  ];
};
