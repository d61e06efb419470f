/*
 * Runs the archive write and the archive query against a test database. One patient is archived
 * and restored while a second one shows that other rows stay untouched. The same patient is also
 * looked up through a treatment, which must give the same time as the lookup by id. Every test
 * opens its own database and closes it afterwards.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildArchivedPatientQuery } from './createBuildArchivedPatientQuery';
import { setPatientArchived } from './setPatientArchived';

type Opened = Awaited<ReturnType<typeof openTestDatabase>>;
let db: Opened['db'];
let powersync: Opened['powersync'];

beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
  const patient = (id: string) => ({ id, organization_id: 'clinic', first_name: id, updated_at: '2020-01-01' });
  await db
    .insertInto('patient_profiles')
    .values([patient('rana'), patient('sami')] as never)
    .execute();
  await db
    .insertInto('treatments')
    .values({ id: 'filling', patient_profile_id: 'rana' } as never)
    .execute();
});
afterEach(async () => {
  vi.useRealTimers();
  await powersync.close();
});

it('archives and unarchives one patient, found by its own id or a treatment’s', async () => {
  const now = '2026-03-01T10:00:00.000Z';
  // Only `Date` is faked, so the written time can be compared exactly while real timers keep
  // running for the database's async work.
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] });
  const archivedAt = async () => {
    const rows = await Promise.all([
      createBuildArchivedPatientQuery({ patientId: 'rana' })(db).execute(),
      createBuildArchivedPatientQuery({ treatmentId: 'filling' })(db).execute(),
      createBuildArchivedPatientQuery({ patientId: 'sami' })(db).execute(),
      createBuildArchivedPatientQuery({ treatmentId: 'unknown' })(db).execute(),
    ]);
    // Keeps two cases apart: null is a patient who is not archived, undefined means that no row
    // was found, as for the unknown treatment.
    return rows.map(([row]) => row?.archived_at);
  };

  await setPatientArchived(db, { patientId: 'rana', isArchived: true });
  expect(await archivedAt()).toEqual([now, now, null, undefined]);
  const updated = await db.selectFrom('patient_profiles').select('updated_at').orderBy('id').execute();
  // Sorted by id, "rana" comes before "sami". The second value still has its seeded date, so the
  // update touched one row only.
  expect(updated.map((row) => row.updated_at)).toEqual([now, '2020-01-01']);

  await setPatientArchived(db, { patientId: 'rana', isArchived: false });
  expect(await archivedAt()).toEqual([null, null, null, undefined]);
});
