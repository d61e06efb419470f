import { generateNKeysBetween } from 'fractional-indexing';
import { createId } from '#/utils/createId';

/** The phone number rows of a new patient, for writers that insert many patients at once. */
export const newPatientPhoneRows = (patientId: string, numbers: readonly string[], createdAt: string) => {
  const keys = generateNKeysBetween(null, null, numbers.length);
  return numbers.map((value, index) => ({
    id: createId(),
    patient_profile_id: patientId,
    value,
    order_key: keys[index] ?? '',
    created_at: createdAt,
    updated_at: createdAt,
  }));
};
