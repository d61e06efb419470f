import { type RawBuilder, sql } from 'kysely';

/** A patient's phone numbers in their order, without duplicates, as a JSON array. */
export const patientPhoneNumbersJson = (patientId: unknown): RawBuilder<string> =>
  sql`(SELECT coalesce(json_group_array(ordered.value), '[]') FROM (SELECT ppn.value FROM patient_phone_numbers AS ppn WHERE ppn.patient_profile_id = ${patientId} GROUP BY ppn.value ORDER BY min(ppn.order_key), min(ppn.id)) AS ordered)`;
