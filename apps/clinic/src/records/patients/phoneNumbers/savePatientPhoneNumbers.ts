import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';
import { planPhoneNumberRows } from './planPhoneNumberRows';

type Options = {
  now?: string;
  /** The country of numbers without a calling code. */
  country?: string | null;
  /** The numbers that the form was opened with. Numbers that colleagues have added or deleted since stay so. */
  opened?: readonly string[];
};

/** Whether the user has neither added nor moved a number. Of a number that was opened twice, the last place counts. */
const isInOpenedOrder = (numbers: readonly string[], opened: readonly string[]) => {
  const places = numbers.map((number) => opened.lastIndexOf(number));
  return places.every((place, index) => place > (places[index - 1] ?? -1));
};

/** Gives a patient these numbers, in this order. Call it within the database transaction that saves the patient. */
export const savePatientPhoneNumbers = async (
  db: Kysely<ClinicDatabase>,
  patientId: string,
  numbers: readonly string[],
  { now = new Date().toISOString(), country, opened }: Options = {},
): Promise<void> => {
  const stored = await db
    .selectFrom('patient_phone_numbers')
    .where('patient_profile_id', '=', patientId)
    .orderBy('order_key')
    .orderBy('id')
    .select(['id', 'value', 'order_key'])
    .execute();
  const rows = stored.map(({ id, value, order_key }) => ({ id, value: value ?? '', order_key: order_key ?? '' }));

  // A number that is stored in another notation than the form's keeps its row, and is only rewritten.
  const upgraded = new Set<string>();
  for (const row of rows) {
    const normal = normalizePhoneNumbersToE164([row.value], country)[0] ?? row.value;
    if (normal === row.value || !numbers.includes(normal) || rows.some(({ value }) => value === normal)) continue;
    row.value = normal;
    upgraded.add(row.id);
  }

  const values = [...new Set(rows.map(({ value }) => value))];
  let wanted = numbers;
  if (opened && isInOpenedOrder(numbers, opened)) {
    // Colleagues may have given the numbers another order since.
    wanted = values.filter((value) => numbers.includes(value) || !opened.includes(value));
  } else if (opened) {
    wanted = [
      ...numbers.filter((number) => values.includes(number) || !opened.includes(number)),
      ...values.filter((value) => !opened.includes(value) && !numbers.includes(value)),
    ];
  }
  const { deletes, updates, inserts } = planPhoneNumberRows(rows, wanted, createId);

  if (deletes.length > 0) await db.deleteFrom('patient_phone_numbers').where('id', 'in', deletes).execute();
  for (const { id, value } of rows) {
    if (!upgraded.has(id) || deletes.includes(id)) continue;
    await db.updateTable('patient_phone_numbers').set({ value, updated_at: now }).where('id', '=', id).execute();
  }
  for (const { id, order_key } of updates) {
    await db.updateTable('patient_phone_numbers').set({ order_key, updated_at: now }).where('id', '=', id).execute();
  }
  if (inserts.length > 0) {
    const times = { created_at: now, updated_at: now };
    await db
      .insertInto('patient_phone_numbers')
      .values(inserts.map((row) => ({ ...row, patient_profile_id: patientId, ...times })))
      .execute();
  }
};
