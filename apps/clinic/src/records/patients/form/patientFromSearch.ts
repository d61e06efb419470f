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
  const numbers = words.filter((word) => /\p{N}/u.test(word));
  const names = words.filter((word) => !numbers.includes(word));
  const number = toWesternDigits(numbers.join(' '));
  const isPhone = isPhoneNumberLike(number);
  if (names.length === 0 && !isPhone) return { org_local_id: number };
  // Beside a name, as in "أحمد 2", a short number tells namesakes apart.
  const [first, ...rest] = isPhone ? names : [...names, ...numbers];
  return {
    first_name: first || null,
    last_name: rest.join(' ') || null,
    phone_numbers: isPhone ? [number] : undefined,
  };
};
