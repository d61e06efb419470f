import { phoneSupportsReminders, readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';
import type { Rows } from '../store/rows.ts';

type Numbered = { order_key: string | null; id: string };

const byOrder = (one: Numbered, other: Numbered) => {
  const [first, second] = [one, other].map(({ order_key, id }) => `${order_key ?? ''} ${id}`) as [string, string];
  return first < second ? -1 : 1;
};

/** The first of a patient's numbers that messages reach, in E.164 form; `country` is the clinic's. */
export const mobileOf = (rows: Rows, patientId: string, country: string | null): string | undefined =>
  rows
    .find('patient_phone_numbers', { patient_profile_id: patientId })
    .sort(byOrder)
    .flatMap(({ value }) => readPhoneNumbers(value ?? '', country))
    .find(phoneSupportsReminders);
