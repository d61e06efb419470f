/*
 * Runs the query for the treatment filter against a fresh test database. The clinic has one
 * patient with three treatments of two services and one patient with none. The tests check order,
 * names, teeth and the limits by service, patient and clinic.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTreatmentFilterOptionsQuery } from './createBuildTreatmentFilterOptionsQuery';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

beforeEach(async () => {
  database = await openTestDatabase();
  await database.insert(
    'patient_profiles',
    { id: 'rana', organization_id: 'noor' },
    { id: 'huda', organization_id: 'noor' },
  );
  await database.insert('treatment_types', { id: 'crown', name: 'Crown' }, { id: 'filling', name: 'Filling' });
  // Gives the crown a name of the clinic's own. The filling has none, so its general name must
  // appear.
  await database.insert('treatment_type_organization_customizations', {
    id: 'own',
    treatment_type_id: 'crown',
    organization_id: 'noor',
    name: 'تاج',
    created_at: '1',
  });
  const treatment = { patient_profile_id: 'rana', treatment_type_id: 'crown' };
  // Inserted out of order, so that newest first can't result from the order of insertion.
  await database.insert(
    'treatments',
    { ...treatment, id: 'old', created_at: '2026-01-01' },
    { ...treatment, id: 'new', created_at: '2026-01-03' },
    { ...treatment, id: 'other', created_at: '2026-01-02', treatment_type_id: 'filling' },
  );
  // Just one treatment has a tooth; the others show that missing teeth give an empty JSON array,
  // not a missing row.
  await database.insert('treatment_tooth_associations', { id: 'tooth', treatment_id: 'new', tooth_id: 'Tooth36' });
  return () => database.powersync.close();
});

/**
 * Leaving out the services passes undefined, which lists all of them, as an empty array does.
 */
const list = (patientProfileId: string, treatmentTypeIds?: string[], organizationId = 'noor') =>
  createBuildTreatmentFilterOptionsQuery({ organizationId, patientProfileId, treatmentTypeIds })(database.db).execute();

it('lists a patient’s treatments, newest first, with the clinic’s names of services', async () => {
  expect(await list('rana')).toMatchObject([
    { key: 'new', treatment_type_name: 'تاج', tooth_ids: '["Tooth36"]' },
    { key: 'other', treatment_type_name: 'Filling', tooth_ids: '[]' },
    { key: 'old', treatment_type_name: 'تاج' },
  ]);
});

// The last case asks for an existing patient with treatments, but on behalf of another clinic, and
// must find nothing.
it.each<[string, Parameters<typeof list>, string[]]>([
  ['those of the chosen services', ['rana', ['filling']], ['other']],
  ['all if no service is chosen', ['rana', []], ['new', 'other', 'old']],
  ['none for a patient without treatments', ['huda'], []],
  ['none for another clinic’s patient', ['rana', undefined, 'amal'], []],
])('lists %s', async (_case, asked, keys) => {
  // Compares the keys in order, so the sorting is checked here too.
  expect((await list(...asked)).map(({ key }) => key)).toEqual(keys);
});
