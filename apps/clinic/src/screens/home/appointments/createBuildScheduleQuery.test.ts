/*
 * Runs the schedule query on a real test database, always for the hour from 9:00 to 10:00 and the
 * organization `here`. The first test lists which appointments each filter lets through, the
 * second checks what is joined to a row. Appointments belong to an organization through their
 * patient, so the patients are inserted before each test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildScheduleQuery } from './createBuildScheduleQuery';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

const at = (time: string) => `2027-03-08T${time}:00.000Z`;
/**
 * Belongs to `samer` unless `values`, which is spread last, names another patient.
 */
const visit = (id: string, start: string, end: string, values: object = {}) => ({
  id,
  patient_profile_id: 'samer',
  starts_at: at(start),
  ends_at: at(end),
  ...values,
});

type Filters = Parameters<typeof createBuildScheduleQuery>[2];
const listed = async (filters: Filters = {}) => {
  const build = createBuildScheduleQuery(new Date(at('09:00')), new Date(at('10:00')), filters, 'here');
  return build(clinic.db).execute();
};

beforeEach(async () => {
  clinic = await openTestDatabase();
  // `samer` is archived, yet his appointments are expected below: archiving a patient doesn't take
  // them off the schedule.
  await clinic.insert(
    'patient_profiles',
    { id: 'samer', first_name: 'سامر', organization_id: 'here', archived_at: at('08:00') },
    { id: 'huda', organization_id: 'here' },
    { id: 'stranger', organization_id: 'elsewhere' },
  );
});
afterEach(() => clinic.powersync.close());

// The expected ids are in order of their start: 8:30, 9:00, 9:30, 10:00. A member filter of `{ id:
// null }` finds appointments that are assigned to nobody, while an empty list doesn't filter at
// all.
it.each<[string, Filters, string]>([
  ['all that touch the time', {}, 'before during off after'],
  ['all but those called off', { include_canceled: false }, 'before during after'],
  ['those of one patient', { patient_profile_id: 'huda' }, 'after'],
  ['those of a member', { assigned_organization_member_id: [{ id: 'rana' }] }, 'during'],
  ['those of nobody', { assigned_organization_member_id: [{ id: null }] }, 'before off after'],
  ['everybody’s', { assigned_organization_member_id: [] }, 'before during off after'],
])('lists the clinic’s appointments: %s', async (_, filters, expected) => {
  // `after` goes in first, so the order of insertion can't pass for sorting. `before` ends at 9:00
  // and `after` starts at 10:00: both merely touch the hour and still count. `earlier` ends at
  // 8:30, and `elsewhere` has a patient of another organization, so neither is ever listed.
  await clinic.insert(
    'patient_appointments',
    visit('after', '10:00', '10:30', { patient_profile_id: 'huda' }),
    visit('before', '08:30', '09:00'),
    visit('during', '09:00', '10:00', { assigned_organization_member_id: 'rana' }),
    visit('off', '09:30', '10:00', { canceled_at: at('08:00') }),
    visit('earlier', '08:00', '08:30'),
    visit('elsewhere', '09:00', '10:00', { patient_profile_id: 'stranger' }),
  );
  expect((await listed(filters)).map(({ id }) => id).join(' ')).toBe(expected);
});

it('returns each appointment with its patient, chair, service and teeth', async () => {
  await clinic.insert('chairs', { id: 'window', hex_color: '#00ff00' });
  await clinic.insert('treatment_types', { id: 'crowns', name: 'تاج' });
  // The visit leads to the treatment, and that to its type and teeth, so each of these rows is
  // needed for the names expected below.
  await clinic.insert('treatments', { id: 'crown', treatment_type_id: 'crowns', patient_profile_id: 'samer' });
  await clinic.insert('treatment_tooth_associations', { id: 'tooth', treatment_id: 'crown', tooth_id: 'Tooth11' });
  await clinic.insert(
    'patient_appointments',
    visit('visit', '09:00', '10:00', { treatment_id: 'crown', assigned_chair_id: 'window' }),
  );
  // The teeth arrive as JSON text in one column, not as an array. Fields that aren't named here
  // may have any value, but there must be exactly one row.
  expect(await listed()).toMatchObject([
    {
      first_name: 'سامر',
      patient_archived_at: at('08:00'),
      treatment_type_id: 'crowns',
      treatment_type_name: 'تاج',
      chair_hex_color: '#00ff00',
      tooth_ids: '["Tooth11"]',
    },
  ]);
});
