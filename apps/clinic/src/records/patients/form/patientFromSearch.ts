import { toWesternDigits } from '@quorvelane/domain/arabic';
import { isPhoneNumberLike } from '#/library/data/search/phoneSearchTerms';
import type { PatientRecord } from './patientRecord';

/**
 * What somebody typed to find a patient, as the first values of a new one.
 *
 *     patientFromSearch('هدى الأحمد ٠٩٤٤١٢٣٤٥٦') // first_name 'هدى', last_name 'الأحمد', phone_numbers ['0944123456']
 *     patientFromSearch('57') // org_local_id '57'
 */
export const patientFromSearch = (typed: string): PatientRecord => {
  const words = typed.trim().split(/\s+/);
  const isNumber = (word: string) => /\p{N}/u.test(word);
  const [first = '', ...rest] = words.filter((word) => !isNumber(word));
  const number = toWesternDigits(words.filter(isNumber).join(' '));
  return {
    first_name: first || null,
    last_name: rest.join(' ') || null,
    ...(isPhoneNumberLike(number) ? { phone_numbers: [number] } : { org_local_id: number || null }),
  };
};
