/*
 * Adds forty patients, each with a phone number and a shared label, as one import. The changes are
 * first collected and then applied in a single call, the label before the links that refer to it.
 * All rows carry the same created_at, and it is this shared instant by which the history
 * recognises an import.
 */
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import type { Calendar } from '../sampleClinics/calendar.ts';
import { orderKey } from '../sampleClinics/orderKey.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';

/** Nobody else in the demonstration is called like this: who searches for a patient finds the same ones as before. */
const WOMEN = [
  'ديما',
  'رولا',
  'شهد',
  'عبير',
  'فرح',
  'كندة',
  'لجين',
  'مايا',
  'ميس',
  'نجلاء',
  'هيا',
  'رهف',
  'جود',
  'تمارا',
  'جمانة',
  'ريتا',
  'سيرين',
  'غزل',
  'لارا',
  'نايا',
];
/**
 * A first name also goes into the ids of its patient's rows, so it must not occur twice in the two
 * lists together.
 */
const MEN = [
  'أيهم',
  'تيم',
  'جاد',
  'حمزة',
  'ربيع',
  'سليم',
  'شادي',
  'ضياء',
  'طلال',
  'ظافر',
  'عاصم',
  'غيث',
  'فراس',
  'كنان',
  'لؤي',
  'مجد',
  'هشام',
  'رائد',
  'عدي',
  'نادر',
];
const FAMILIES = ['السقّا', 'الصبّاغ', 'النحّاس', 'العطّار', 'الدبّاغ', 'الحايك', 'الحلّاق', 'الصائغ'];

/** The forty contacts that somebody took over from their phone. */
export const importContacts = (services: Services, organization_id: string, calendar: Calendar, day: number): void => {
  const created_at = calendar.at(day, 10 * 60 + 15);
  const times = { created_at, updated_at: created_at };
  const changes: RowChange[] = [];
  // Returns the id at once, so that later rows can refer to a row that isn't written yet. The id
  // depends on clinic, table and name alone, so it is the same on each run.
  const add = <T extends TableName>(table: T, name: string, row: Partial<StoredRow<T>>) => {
    const id = stableId('demo-import', organization_id, table, name);
    changes.push({ table, id, row: { ...row, ...times } as RowChange['row'] });
    return id;
  };
  const patient_profile_label_id = add('patient_profile_labels', '', {
    organization_id,
    label: `مستورد من ملف جهات اتصال ${calendar.writtenDateOf(day)}`,
    hex_color: '#78716c',
    created_by_system_for_purpose: 'contact_import',
  });
  // Indexes 0 to 19 are women and 20 to 39 men. Index 20 gets family name 20 % 8, which is 4.
  for (const [index, first_name] of [...WOMEN, ...MEN].entries()) {
    const patient_profile_id = add('patient_profiles', first_name, {
      organization_id,
      first_name,
      last_name: FAMILIES[index % FAMILIES.length],
      gender: index < WOMEN.length ? 'f' : 'm',
    });
    // The last six digits run from 210400 to 211843 in steps of 37, so their count stays the same
    // and no two patients share a number.
    const value = `+963936${210_400 + index * 37}`;
    add('patient_phone_numbers', first_name, { patient_profile_id, value, order_key: orderKey(0) });
    add('patient_profile_label_associations', first_name, { patient_profile_id, patient_profile_label_id });
  }
  applyChanges(services, null, changes);
};
