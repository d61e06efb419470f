/*
 * Runs the widget's queries against a test database that is opened anew for each test. The tests
 * insert rows whose ids tell what they are for, read them back as the widget would, and mostly
 * compare the ids in order. The current moment is 10:40 on 8 March 2027 unless a test passes
 * another, and the rows lie to the minute around the limits that follow from it. The last tests
 * cover the choice of the clinic and the use of an index.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { deviceStorage } from '#/library/storage/persisted';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildUpcomingAppointmentsQuery, createBuildUpcomingTasksQuery } from './createBuildUpcomingQueries';
import { getUpcomingWidgetItems, resolveWidgetOrganizationId } from './readWidgetItems';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

/** A moment in March 2027, in local time. */
const at = (day: number, time: string) => new Date(`2027-03-${String(day).padStart(2, '0')}T${time}`);
/**
 * A function, because the local time must be worked out after `beforeEach` has set the time zone.
 * A constant would be computed earlier, in the zone of the machine.
 */
const now = () => at(8, '10:40');

/**
 * An appointment of one hour, so one that starts at 09:40 ends exactly at `now`. It names no
 * clinic: it belongs to that of its patient, which is why tests change `patient_profile_id` to
 * move it elsewhere.
 */
const visit = (id: string, start: Date, values: object = {}) => ({
  id,
  patient_profile_id: 'samer',
  starts_at: start.toISOString(),
  ends_at: new Date(start.getTime() + HOUR_MS).toISOString(),
  ...values,
});
const timed = (id: string, due: Date, values: object = {}) => ({
  id,
  organization_id: 'here',
  due_at: due.toISOString(),
  due_date: null,
  due_is_all_day: 0,
  ...values,
});
/**
 * Due at local midnight at the start of its day, so by `due_at` alone it would already be past for
 * the whole of that day.
 */
const wholeDay = (id: string, day: number, values: object = {}) =>
  timed(id, at(day, '00:00'), { due_date: `2027-03-${String(day).padStart(2, '0')}`, due_is_all_day: 1, ...values });

const read = (organizationId: string | null = 'here', moment = now()) =>
  getUpcomingWidgetItems(clinic.db, organizationId, moment);
/**
 * The ids in the order of the widget, separated by spaces; an empty string if nothing is listed.
 */
const listed = async (...args: Parameters<typeof read>) => (await read(...args)).map(({ id }) => id).join(' ');

beforeEach(async () => {
  vi.stubEnv('TZ', 'Asia/Damascus');
  clinic = await openTestDatabase();
  await clinic.insert(
    'patient_profiles',
    { id: 'samer', first_name: 'سامر', last_name: 'حدّاد', organization_id: 'here' },
    { id: 'stranger', first_name: 'غريب', organization_id: 'elsewhere' },
  );
  // Appointments and tasks refer to the membership `m-rana`, not to the user. The doctor's name is
  // reached from there through `user_id`.
  await clinic.insert('user_organization_associations', {
    id: 'm-rana',
    user_id: 'rana',
    organization_id: 'here',
    created_at: '2026-02-01',
  });
  await clinic.insert('user_profiles', { id: 'rana', user_id: 'rana', first_name: 'رنا', last_name: 'الحلبي' });
});
afterEach(async () => {
  await clinic.powersync.close();
  vi.unstubAllEnvs();
});

it('sorts by day, all-day tasks first, then appointments and tasks by time', async () => {
  await clinic.insert(
    'patient_appointments',
    visit('noon', at(8, '12:00')),
    visit('tomorrow', at(9, '08:00')),
    visit('elsewhere', at(8, '12:00'), { patient_profile_id: 'stranger' }),
  );
  await clinic.insert(
    'todos',
    timed('call', at(8, '11:00')),
    wholeDay('gloves', 8, { completed_at: now().toISOString() }),
    wholeDay('tomorrow-all-day', 9),
    wholeDay('not-ours', 8, { organization_id: 'elsewhere' }),
  );
  // The sort key begins with the day, then 0 for all-day tasks and 1 for the rest. So gloves comes
  // before call at 11:00 and noon at 12:00, and tomorrow's all-day task before the appointment at
  // 08:00. A completed task stays in the list.
  expect(await listed()).toBe('gloves call noon tomorrow-all-day tomorrow');
  expect(await listed('elsewhere')).toBe('not-ours elsewhere');
  expect(await listed(null)).toBe('');
});

it('lists the appointments of two weeks, including those that have begun, even before midnight', async () => {
  await clinic.insert(
    'patient_appointments',
    visit('night', at(7, '23:30')),
    visit('over', at(7, '22:00')),
    visit('ends-now', at(8, '09:40')),
    visit('last', at(22, '10:40')),
    visit('too-late', at(22, '10:41')),
    visit('off', at(8, '12:00'), { canceled_at: now().toISOString(), status: 'checked_in' }),
    visit('no-patient', at(8, '12:00'), { patient_profile_id: null, assigned_organization_member_id: 'm-rana' }),
  );
  // At 00:10, the appointment from 23:30 to 00:30 is still going on, while the one from 22:00
  // ended at 23:00. The one on the 22nd at 10:40 is more than two weeks away at this hour.
  expect(await listed('here', at(8, '00:10'))).toBe('night ends-now');
  // An appointment keeps the day on which it began, so the list may start with yesterday.
  expect((await read('here', at(8, '00:10')))[0]?.day).toBe('2027-03-07');
  // Both limits are inclusive: one appointment ends exactly now, and one starts exactly 14 days
  // later. One minute more is too late. Canceled appointments and those without a patient are left
  // out.
  expect(await listed()).toBe('ends-now last');
});

it('lists all-day tasks until the end of their day, and others until they are due', async () => {
  await clinic.insert(
    'todos',
    wholeDay('yesterday', 7),
    wholeDay('today', 8),
    wholeDay('today-without-date', 8, { due_date: null }),
    timed('past', at(8, '10:39')),
    timed('now', at(8, '10:40')),
    timed('last', at(23, '10:40')),
    timed('too-late', at(23, '10:41')),
  );
  // The upper limit for tasks is 15 days, one more than for appointments. An all-day task without
  // a `due_date` falls back on the local day of `due_at`. The first two tasks have the same day
  // and time, so their ids decide the order.
  expect(await listed()).toBe('today today-without-date now last');
});

it('lists today’s tasks, however many were due yesterday, and at most eight items', async () => {
  // More old tasks than the widget has places. If the query applied its limit before it dropped
  // them, today's task would not be found.
  await clinic.insert('todos', ...Array.from({ length: 20 }, (_, index) => wholeDay(`old-${index}`, 7)));
  await clinic.insert('todos', timed('afternoon', at(8, '15:00')));
  expect(await listed()).toBe('afternoon');
  await clinic.insert('patient_appointments', ...[11, 12, 13, 14].map((hour) => visit(`${hour}`, at(8, `${hour}:00`))));
  await clinic.insert('todos', ...[11, 12, 13, 16].map((hour) => timed(`${hour}-30`, at(8, `${hour}:30`))));
  // Four appointments and five tasks make nine items, so the latest, the task at 16:30, is cut
  // off.
  expect(await listed()).toBe('11 11-30 12 12-30 13 13-30 14 afternoon');
});

it('reads the patient, service, doctor and chair', async () => {
  await clinic.insert('treatments', { id: 'crown', treatment_type_id: 'crowns' });
  await clinic.insert('treatment_types', { id: 'crowns', name: 'Crown' });
  await clinic.insert('treatment_types_translations', {
    id: 't',
    treatment_type_id: 'crowns',
    locale: 'ar_SY',
    name: 'تاج',
  });
  await clinic.insert('chairs', { id: 'one', name: 'الكرسي ١', hex_color: '#0d9488' });
  const details = { treatment_id: 'crown', assigned_chair_id: 'one', assigned_organization_member_id: 'm-rana' };
  // The second appointment has no service, doctor or chair. It must still be listed, with null for
  // each of them.
  await clinic.insert('patient_appointments', visit('full', at(8, '12:00'), details), visit('plain', at(8, '13:00')));
  await clinic.insert('todos', timed('task', at(8, '14:00'), { assigned_organization_member_id: 'm-rana' }));
  expect(await read()).toMatchObject([
    {
      ...{ firstName: 'سامر', lastName: 'حدّاد', treatmentTypeId: 'crowns', treatmentTypeName: 'تاج' },
      ...{ chairName: 'الكرسي ١', chairHexColor: '#0d9488', doctorFirstName: 'رنا', doctorLastName: 'الحلبي' },
    },
    { treatmentTypeId: null, treatmentTypeName: null, chairName: null, doctorFirstName: null, status: 'scheduled' },
    { description: '', isAllDay: false, isCompleted: false, assigneeFirstName: 'رنا' },
  ]);
});

it('computes days in the device’s time zone', async () => {
  await clinic.insert('patient_appointments', visit('evening', at(8, '20:00')));
  await clinic.insert('todos', wholeDay('whole', 9), timed('night', at(8, '23:00')));
  // The moment is given in UTC, so that it stays the same when the zone changes between the two
  // calls.
  const days = async () => (await read('here', new Date('2027-03-08T08:00Z'))).map(({ id, day }) => `${id} ${day}`);
  expect(await days()).toEqual(['evening 2027-03-08', 'night 2027-03-08', 'whole 2027-03-09']);
  vi.stubEnv('TZ', 'Asia/Tokyo');
  // 20:00 and 23:00 in Damascus are past midnight in Tokyo, so both items move to the 9th. The
  // all-day task keeps its stored date, and now comes first on that day.
  expect(await days()).toEqual(['whole 2027-03-09', 'evening 2027-03-09', 'night 2027-03-09']);
});

it('chooses the clinic in which the application would open', async () => {
  // Uses one id for both the membership and its clinic.
  const member = (id: string, user_id: string, created_at: string, values: object = {}) => ({
    ...{ id, user_id, organization_id: id, created_at },
    ...values,
  });
  await clinic.insert(
    'organizations',
    { id: 'here' },
    { id: 'first' },
    { id: 'left' },
    { id: 'closed', banned_at: 'x' },
  );
  await clinic.insert(
    'user_organization_associations',
    member('first', 'rana', '2026-01-01'),
    member('closed', 'rana', '2026-03-01'),
    member('left', 'rana', '2025-01-01', { disabled_at: '2026-01-01' }),
    member('omars', 'omar', '2024-01-01'),
  );
  session$.set(makeSession('rana'));
  const chosen = async (id: string) => {
    deviceStorage.set('selectedOrganizationId', id);
    return resolveWidgetOrganizationId(clinic.db);
  };
  const found = [await chosen('here'), await chosen(''), await chosen('left'), await chosen('closed')];
  // The chosen clinic wins if the user is still a member. Otherwise the oldest active membership
  // counts: `left` is older but disabled, and `omars` belongs to another user. A banned clinic
  // gives null if chosen, and isn't replaced by the next one.
  expect(found).toEqual(['here', 'first', 'first', null]);
  await clinic.insert('user_bans', { id: 'ban', user_id: 'rana' });
  expect(await chosen('here')).toBeNull();
  session$.set(makeSession('nobody'));
  expect(await chosen('here')).toBeNull();
  // Storage and session outlive the test, and `afterEach` resets neither.
  deviceStorage.remove('selectedOrganizationId');
  session$.set(undefined);
});

it.each([
  ['appointments', createBuildUpcomingAppointmentsQuery, 'patient_appointments'],
  ['tasks', createBuildUpcomingTasksQuery, 'todos'],
])('finds the next %s by an index', async (_, createBuildQuery, table) => {
  const { sql, parameters } = createBuildQuery('here', now())(clinic.db).compile();
  const plan = await clinic.powersync.getAll<{ detail: string }>(`explain query plan ${sql}`, [...parameters]);
  // PowerSync keeps the rows of a synced table in `ps_data__` plus its name. The space after the
  // name excludes longer names that begin alike.
  const read = plan.map(({ detail }) => detail).filter((detail) => detail.includes(`ps_data__${table} `));
  // The table must be read once, through an index with both a lower and an upper bound. A plan
  // that walks through the whole table says SCAN instead.
  expect(read).toEqual([expect.stringMatching(/^SEARCH .* USING INDEX .*>\? AND .*<\?/)]);
});
