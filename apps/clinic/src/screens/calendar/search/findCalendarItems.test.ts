/*
 * Runs the calendar search against a test database that is filled once with a small clinic. A case
 * types a text, builds the query, reads the details of what was found and compares the keys as one
 * string, so a wrong order fails as much as a wrong match. The cases only read, so they can share
 * the data and don't depend on each other.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { configureFts } from '#/library/data/search/configureFts';
import { openTestDatabase } from '#test/openTestDatabase';
import { findCalendarItems } from './findCalendarItems';
import { readSearchRows } from './readSearchRows';
import { createBuildSearchedNamesQuery, findNamesAmong } from './searchedNames';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

/** A moment in March 2027. Today is the 10th. */
const at = (day: number, time = '09:00') => new Date(`2027-03-${String(day).padStart(2, '0')}T${time}`).toISOString();
/**
 * Appointments all begin at 9:00, so their order depends on the day alone. Times are local ones
 * turned into UTC, and `today` is made the same way.
 */
const between = (day: number) => ({ starts_at: at(day), ends_at: at(day, '10:00') });
const here = { organization_id: 'here' };

beforeAll(async () => {
  clinic = await openTestDatabase();
  await createListIndexes(clinic.powersync);
  await configureFts(clinic);
  const { insert } = clinic;
  await insert(
    'user_profiles',
    { id: 'p1', user_id: 'rana', first_name: 'رنا', last_name: 'الحلبي' },
    { id: 'p2', user_id: 'samer', first_name: 'سامر', last_name: 'عيد' },
  );
  await insert(
    'user_organization_associations',
    { id: 'm-rana', user_id: 'rana', ...here },
    { id: 'm-samer', user_id: 'samer', ...here },
  );
  // The names and numbers overlap: one patient's last name is a doctor's first name, the stranger
  // of another clinic has a first name that is also found here, and file number 7 begins both 700
  // and 7001.
  await insert(
    'patient_profiles',
    { id: 'huda', first_name: 'هُدى', last_name: 'الأحمد', ...here },
    { id: 'abdullah', first_name: 'عبد الله', last_name: 'سامر', ...here },
    { id: 'stranger', first_name: 'هدى', organization_id: 'elsewhere' },
    { id: 'fifth', first_name: 'ليلى', last_name: 'مراد', org_local_id: '7', ...here },
    { id: 'similar', first_name: 'ليلى', last_name: 'مراد الحموي', org_local_id: '7001', ...here },
    { id: 'numbered', first_name: 'كنان', org_local_id: '700', ...here },
  );
  await insert('patient_phone_numbers', { id: 'n', patient_profile_id: 'huda', value: '+963944123456' });
  // The second number ends with the digit of the first, so a search for chair 3 fails its case if
  // it compares only endings.
  await insert('chairs', { id: 'c3', name: 'الكرسي ٣', ...here }, { id: 'c13', name: 'الكرسي ١٣', ...here });
  await insert('treatment_types', { id: 'crown', name: 'تاج زيركون' });
  await insert('treatments', {
    id: 't',
    patient_profile_id: 'huda',
    treatment_type_id: 'crown',
    notes: 'لون A2',
    created_at: at(1),
  });
  await insert('treatment_notes', { id: 'tn', treatment_id: 't', body: 'طُلب من المخبر' });
  // `elsewhere` has a doctor of this clinic, but its patient belongs to another, which decides.
  // The patient of `unseen` has no row, so there the doctor's clinic counts instead.
  await insert(
    'patient_appointments',
    { id: 'old', patient_profile_id: 'huda', treatment_id: 't', assigned_chair_id: 'c13', ...between(2) },
    { id: 'last', patient_profile_id: 'huda', assigned_organization_member_id: 'm-samer', ...between(9) },
    { id: 'next', patient_profile_id: 'huda', assigned_chair_id: 'c3', notes: 'حسّاسية من البنج', ...between(11) },
    { id: 'far', patient_profile_id: 'abdullah', assigned_organization_member_id: 'm-rana', ...between(20) },
    { id: 'elsewhere', patient_profile_id: 'stranger', assigned_organization_member_id: 'm-rana', ...between(12) },
    { id: 'fifth-past', patient_profile_id: 'fifth', ...between(3) },
    { id: 'similar-next', patient_profile_id: 'similar', ...between(16) },
    { id: 'numbered-past', patient_profile_id: 'numbered', ...between(4) },
    { id: 'unseen', patient_profile_id: 'unseen', assigned_organization_member_id: 'm-rana', ...between(13) },
  );
  // `some-day` has no due date, and the search leaves such tasks out even though the description
  // matches.
  await insert(
    'todos',
    { id: 'call', description: 'الاتصال بالمخبر', notes: 'عن تاج هدى', due_at: at(12), ...here },
    { id: 'some-day', description: 'الاتصال بالمخبر', ...here },
  );
  // `leave` began before today but ends on the 14th, so it isn't past: blocked times are judged by
  // their end. `feast` has no member, which makes it a closure of the clinic.
  await insert(
    'member_blocked_times',
    { id: 'leave', member_id: 'm-samer', reason: 'سفر', starts_at: at(8), ends_at: at(14), ...here },
    { id: 'feast', reason: 'عيد الأم', starts_at: at(21), ends_at: at(22), ...here },
  );
  // `fair` has no status, and the query's `is not 'cancelled'` keeps it, where `<>` would drop a
  // null. `off` differs by its status and must not appear.
  await insert(
    'external_calendar_events',
    { id: 'fair', user_id: 'rana', ...between(15) },
    { id: 'off', user_id: 'rana', status: 'cancelled', ...between(15) },
  );
  await insert('external_calendar_event_details', { id: 'fair', user_id: 'rana', title: 'معرض الأجهزة' });
});
afterAll(() => clinic.powersync.close());

/**
 * Gives an empty string both when no query is built and when a query finds nothing.
 */
const search = async (typed: string, page = { limit: 50, offset: 0 }) => {
  const findNames = findNamesAmong(await createBuildSearchedNamesQuery('here')(clinic.db).execute());
  const query = findCalendarItems(
    { typed, organizationId: 'here', country: 'SY', findNames, today: at(10, '00:00') },
    page,
  );
  const rows = await readSearchRows(clinic.db, query ? (await query.execute(clinic.db)).rows : []);
  return rows.map(({ key }) => key).join(' ');
};

// Order is tested along with matching. For the doctor Samer, `far` comes first although it is on
// the 20th, since its patient has that name; `blocked-leave` and `last` match only by the member
// and follow, the past one at the end. For the whole name of `fifth`, the past `fifth-past`
// precedes the coming `similar-next`, because similarity is sorted before time.
it.each([
  ['a patient in another spelling, coming items first', 'هدي', 'next task-call last old'],
  ['a full name', 'هدى الاحمد', 'next last old'],
  ['first whose whole name was typed', 'ليلي مراد', 'fifth-past similar-next'],
  ['a file number of one digit', '٧', 'fifth-past'],
  ['a file number of three digits', '700', 'numbered-past'],
  ['a name in two parts, written in one', 'عبدالله', 'far'],
  ['a phone number as it is dialled', '0944 123', 'next last old'],
  ['a doctor and a patient with the same name', 'د. سامر', 'far blocked-leave last'],
  ['a doctor whose patient is not on the device', 'رنا', 'unseen remote-fair far'],
  ['a patient with a doctor', 'هدى سامر', 'last'],
  ['a chair, not another that ends like it', 'كرسي 3', 'next'],
  ['a service', 'زيركون', 'old'],
  ['a word of the notes', 'حساسيه', 'next'],
  ['a word of the treatment’s notes', 'المخبر', 'old'],
  ['a task', 'الاتصال', 'task-call'],
  ['a reason', 'سفر', 'blocked-leave'],
  ['a closure', 'مغلقة', 'blocked-feast'],
  ['an event', 'معرض', 'remote-fair'],
  ['a name whose second letter is still to come', 'هدى ا', 'next task-call last old'],
  ['nothing by single letters and articles', 'ا ال', ''],
  ['nothing by an unknown word', 'ططط', ''],
])('finds %s', async (_, typed, expected) => {
  expect(await search(typed)).toBe(expected);
});

it('pages through the results without gaps or repetitions', async () => {
  const pages = [0, 2, 4].map((offset) => search('هدى', { limit: 2, offset }));
  expect(await Promise.all(pages)).toEqual(['next task-call', 'last old', '']);
  // Pages of one item cross the border between matches by patient and those by doctor. There are
  // three results, so the fourth page is empty.
  const ofSamer = [0, 1, 2, 3].map((offset) => search('سامر', { limit: 1, offset }));
  expect(await Promise.all(ofSamer)).toEqual(['far', 'blocked-leave', 'last', '']);
});
