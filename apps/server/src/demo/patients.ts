/*
 * Makes up the clinic's patients with their phone numbers and labels, and returns a short record
 * of each for the code that goes on to use them. Each profile is added first, because its id links
 * the numbers and labels to it. All three kinds of row carry the same `created_at`, which moves
 * forward with the index.
 */
import type { Catalogue } from './catalogue.ts';
import { FAMILIES, MEN, PATIENT_NOTES, PLACES, WOMEN } from './content/names.ts';
import type { Draft } from './draft.ts';

export type Patient = { id: string; name: string; isChild: boolean };

const FIRST_FILE_NUMBER = 1001;

/** The clinic's patients, the longest known first. */
export const addPatients = (draft: Draft, { patientLabels }: Catalogue, count: number): Patient[] => {
  const { add, random, calendar, firstDay, clinicId } = draft;
  return Array.from({ length: count }, (_, index) => {
    const isWoman = random.chance(0.52);
    const first_name = random.pick(isWoman ? WOMEN : MEN);
    const last_name = random.pick(FAMILIES);
    const isChild = random.chance(0.12);
    const age = isChild ? random.whole(4, 12) : random.whole(16, 78);
    // Spreads the arrivals evenly and keeps the last one at least three days back. With a
    // `firstDay` of -363 and 100 patients, index 0 gives day -362 and index 99 gives day -6.
    const knownSince = firstDay + 1 + Math.floor((index * (-firstDay - 3)) / count);
    const created_at = calendar.at(knownSince, 9 * 60 + random.whole(0, 480));
    const id = add('patient_profiles', {
      organization_id: clinicId,
      org_local_id: String(FIRST_FILE_NUMBER + index),
      first_name,
      last_name,
      gender: isWoman ? 'f' : 'm',
      date_of_birth: random.chance(0.7) ? calendar.dateOf(-Math.round(age * 365.25) - random.whole(0, 364)) : null,
      address: random.chance(0.4) ? random.pick(PLACES) : null,
      note: random.chance(0.15) ? random.pick(PATIENT_NOTES) : null,
      preferred_day_period: random.chance(0.2) ? random.pick(['morning', 'afternoon', 'evening']) : null,
      agreed_to_reminders_at: random.chance(0.5) ? created_at : null,
      archived_at: random.chance(0.03) ? calendar.at(-20, 12 * 60) : null,
      created_at,
    });

    // Now and then a number from abroad, a second one, or none.
    const numbers = random.chance(0.05) ? 0 : random.chance(0.12) ? 2 : 1;
    // `order` also makes the sort key, so the first number gets `a0` and a second one `a1`.
    for (let order = 0; order < numbers; order++) {
      const value = random.chance(0.03)
        ? `+96477${random.whole(10_000_000, 99_999_999)}`
        : `+9639${random.pick([33, 44, 55, 88, 91, 99])}${random.whole(100_000, 999_999)}`;
      add('patient_phone_numbers', { patient_profile_id: id, value, order_key: `a${order}`, created_at });
    }
    // About three quarters ask for 0 labels and get no rows here.
    for (const label of random.some(patientLabels, random.chance(0.25) ? random.whole(1, 2) : 0)) {
      add('patient_profile_label_associations', {
        patient_profile_id: id,
        patient_profile_label_id: label,
        created_at,
      });
    }
    // `isChild` is handed on because the date of birth is left null for about three in ten.
    return { id, name: `${first_name} ${last_name}`, isChild };
  });
};
