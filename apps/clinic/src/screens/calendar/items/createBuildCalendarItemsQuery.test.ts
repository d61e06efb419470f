import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '../../../../test/openTestDatabase';
import { defaultFormValues } from '../filters/calendarFilters';
import type { CalendarItemsFilter } from '../filters/calendarScopes';
import { createBuildCalendarItemsQuery } from './createBuildCalendarItemsQuery';

type Clinic = Awaited<ReturnType<typeof openTestDatabase>>;
let clinic: Clinic;

/** Of 6 March 2027, the first of the week, which ends with the 12th. */
const at = (day: number, time: string) => new Date(`2027-03-${String(day).padStart(2, '0')}T${time}`).toISOString();
const week = () => [new Date('2027-03-06T00:00'), new Date('2027-03-12T23:59:59.999')] as const;

const EVERYTHING: CalendarItemsFilter = {
  organizationId: 'here',
  filters: defaultFormValues,
  taskScope: { hidden: false, ids: [], includeUnassigned: false },
  blockedScope: { hidden: false, memberIds: null, includeOrgWide: true },
  calendarScope: { viewerUserId: 'rana', own: null, members: null },
};

const listed = async (filter: Partial<CalendarItemsFilter> = {}) => {
  const rows = await createBuildCalendarItemsQuery(...week(), { ...EVERYTHING, ...filter })(clinic.db).execute();
  return rows
    .map(({ item_id }) => item_id)
    .sort()
    .join(' ');
};

const visit = (id: string, values: object = {}) => ({
  id,
  patient_profile_id: 'samer',
  starts_at: at(8, '09:00'),
  ends_at: at(8, '10:00'),
  ...values,
});

beforeEach(async () => {
  vi.stubEnv('TZ', 'Asia/Damascus');
  clinic = await openTestDatabase();
  await clinic.insert(
    'user_organization_associations',
    { id: 'm-rana', user_id: 'rana', organization_id: 'here' },
    { id: 'm-omar', user_id: 'omar', organization_id: 'here' },
    { id: 'm-elsewhere', user_id: 'lina', organization_id: 'elsewhere' },
  );
  await clinic.insert(
    'patient_profiles',
    { id: 'samer', first_name: 'سامر', organization_id: 'here' },
    { id: 'huda', first_name: 'هدى', organization_id: 'here' },
    { id: 'stranger', first_name: 'غريب', organization_id: 'elsewhere' },
  );
});
afterEach(async () => {
  await clinic.powersync.close();
  vi.unstubAllEnvs();
});

it('lists the appointments of the clinic that reach into the days', async () => {
  await clinic.insert(
    'patient_appointments',
    visit('first', { starts_at: at(5, '23:30'), ends_at: at(6, '00:30') }),
    visit('last', { starts_at: at(12, '23:30'), ends_at: at(13, '00:30') }),
    visit('before', { starts_at: at(5, '22:00'), ends_at: at(5, '23:00') }),
    visit('after', { starts_at: at(13, '00:00'), ends_at: at(13, '01:00') }),
    visit('elsewhere', { patient_profile_id: 'stranger', assigned_organization_member_id: 'm-rana' }),
    visit('unseen-patient', { patient_profile_id: 'unseen', assigned_organization_member_id: 'm-rana' }),
    visit('unseen-elsewhere', { patient_profile_id: 'unseen', assigned_organization_member_id: 'm-elsewhere' }),
    visit('nobody', { patient_profile_id: null }),
  );
  expect(await listed()).toBe('first last unseen-patient');
});
