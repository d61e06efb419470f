/*
 * Makes up the clinic's patients, the known ones first and then random people, and adds their
 * profiles, phone numbers and labels to the draft. Each one is also kept as a record in memory,
 * whose appointments, teeth and treatments start empty and are filled by later steps. The
 * generator yields once after each patient, when all rows of that patient are added, and returns
 * the whole list at the end.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { type KnownPatient, PATIENT_NOTES } from './content/people.ts';
import type { Draft, Drafting } from './draft.ts';
import { orderKey } from './orderKey.ts';
import type { Treatment } from './treatments.ts';

export type Patient = {
  id: string;
  isChild: boolean;
  /** The days of the first visit, and of the last for those who moved away. */
  firstDay: number;
  lastDay: number;
  phone?: string;
  agreedToReminders: boolean;
  createdAt: string;
  appointments: { id: string; day: number; startsAt: string }[];
  treatedTeeth: Set<Enum<'ToothId'>>;
  treatments: Treatment[];
};

/**
 * Looks at whole days, not hours: one appointment on a day makes the patient busy for all of it.
 */
export const isFree = ({ appointments }: Patient, day: number): boolean =>
  appointments.every((appointment) => appointment.day !== day);

const FIRST_FILE_NUMBER = 1001;
/** Of all patients, those whose names came from the doctor's phone when the clinic began to use the system. */
const IMPORTED_SHARE = 0.12;

/**
 * The mobile number comes first, because the first phone becomes the one in the patient's record.
 */
const makeUpPhones = ({ random, country }: Draft): string[] => {
  if (random.chance(0.04)) return [];
  return random.chance(0.1) ? [country.makeMobile(random), country.makeLandline(random)] : [country.makeMobile(random)];
};

const makeUpPerson = (draft: Draft) => {
  const { random, country } = draft;
  const isWoman = random.chance(0.52);
  return {
    first_name: random.pick(isWoman ? country.women : country.men),
    last_name: random.pick(country.families),
    gender: isWoman ? 'f' : 'm',
    phones: makeUpPhones(draft),
    note: random.chance(0.15) ? random.pick(PATIENT_NOTES) : undefined,
  };
};

/** The clinic's patients, the longest known first. */
export function* addPatients(
  draft: Draft,
  labels: readonly string[],
  { patients: count, firstPatients }: { patients: number; firstPatients: readonly KnownPatient[] },
): Drafting<Patient[]> {
  const { add, random, calendar, firstDay, clinicId: organization_id, country } = draft;
  // Rounded up: 100 patients give 12 imported ones, and a single patient is imported too.
  const imported = Math.ceil(count * IMPORTED_SHARE);
  const importLabel = add('patient_profile_labels', {
    organization_id,
    label: `مستورد من جهات الاتصال ${calendar.writtenDateOf(firstDay)}`,
    hex_color: '#78716c',
    created_by_system_for_purpose: 'contact_import',
  });

  const patients: Patient[] = [];
  for (let index = 0; index < count; index++) {
    const isKnown = index < firstPatients.length;
    const { phones, note, ...person } = (isKnown && firstPatients[index]) || makeUpPerson(draft);
    // Known patients are never children and never leave, whatever the draws.
    const isChild = !isKnown && random.chance(0.12);
    const age = isChild ? random.whole(4, 11) : random.whole(16, 78);
    const cameAlong = index < imported;
    // Spreads the others evenly over the clinic's years, in order. With `firstDay` -880, 100
    // patients and 12 imported, index 12 comes on day -880, index 56 on -440 and index 99 on -10.
    // The divisor can't be zero here, since an index past the imported ones means that `count` is
    // larger.
    const since = cameAlong ? firstDay : firstDay + Math.ceil(((index - imported) * -firstDay) / (count - imported));
    const created_at = cameAlong ? calendar.at(firstDay, 10 * 60) : calendar.past(since, 9 * 60 + random.whole(0, 30));
    const isGone = !isKnown && cameAlong && random.chance(0.2);
    // Those who left stop halfway, on day -440 if the clinic began on -880, and are archived 60
    // days later. Infinity lets the others be compared like any day.
    const lastDay = isGone ? Math.floor(firstDay / 2) : Number.POSITIVE_INFINITY;
    const agreedToReminders = phones.length > 0 && random.chance(0.6);

    // Must come before the phone numbers and labels, which need its id.
    const id = add('patient_profiles', {
      ...person,
      organization_id,
      org_local_id: random.chance(0.9) ? String(FIRST_FILE_NUMBER + index) : null,
      last_name: person.last_name || null,
      date_of_birth: random.chance(0.75) ? calendar.dateOf(-Math.round(age * 365.25) - random.whole(0, 364)) : null,
      address: random.chance(0.4) ? random.pick(country.places) : null,
      note: note ?? null,
      preferred_day_period: random.chance(0.2) ? random.pick(['morning', 'afternoon', 'evening']) : null,
      agreed_to_reminders_at: agreedToReminders ? created_at : null,
      archived_at: isGone ? calendar.at(lastDay + 60, 12 * 60) : null,
      created_at,
    });
    // Keys 'a0' and 'a1' keep the mobile number before the landline.
    for (const [order, value] of phones.entries()) {
      add('patient_phone_numbers', { patient_profile_id: id, value, order_key: orderKey(order), created_at });
    }
    const own = random.some(labels, random.chance(0.25) ? random.whole(1, 2) : 0);
    // The import label comes on top of the patient's own, which are drawn from `labels` alone.
    for (const label of cameAlong ? [...own, importLabel] : own) {
      add('patient_profile_label_associations', {
        patient_profile_id: id,
        patient_profile_label_id: label,
        created_at,
      });
    }
    patients.push({
      id,
      isChild,
      firstDay: since,
      lastDay,
      phone: phones[0],
      agreedToReminders,
      createdAt: created_at,
      appointments: [],
      treatedTeeth: new Set(),
      treatments: [],
    });
    yield;
  }
  return patients;
}
