/*
 * Checks the seeded data against the rules that bind real users. One server is seeded, and its
 * rows are then sent to a second, empty one as if the owner had entered them on a device. Rows
 * that no member may write are put in directly beforehand, so that the others find what they refer
 * to.
 */
import { describe as describeTable, syncedTableNames } from '@quorvelane/domain/tables';
import { neededPermissions } from '@quorvelane/domain/writeRights';
import { afterAll, expect, it } from 'vitest';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { seedLargeClinic } from './seedLargeClinic.ts';

const [seeded, other] = await Promise.all([startTestServer(), startTestServer()]);
afterAll(() => Promise.all([seeded.stop(), other.stop()]));

it('makes only rows that the server would take from the owner', async () => {
  await seedLargeClinic(seeded.services, { patients: 80, years: 1, furtherDoctors: 1, visitsPerDay: 1 });
  const { rows } = seeded.services;
  const all = syncedTableNames
    .filter((table) => table === 'organizations' || describeTable(table).clinicBy)
    .flatMap((table) => rows.find(table, {}).map((row): RowChange => ({ table, id: row.id, row })));
  const context = { viewer: { userId: '', memberId: '' }, read: rows.read };
  // A row counts as written by members if some permission is named for it.
  const isForMembers = ({ table, row }: RowChange) => !!neededPermissions({ table, after: row as never }, context);
  const owner = rows.find('user_organization_associations', {}).find(({ roles }) => roles?.includes('owner'));

  const written = all.filter(isForMembers);
  // Guards against passing with next to nothing to send.
  expect(written.length).toBeGreaterThan(2000);
  applyChanges(
    other.services,
    null,
    all.filter((change) => !isForMembers(change)),
  );
  const sent = written.map(({ table, row }): Write => {
    const { id, ...values } = row as { id: string };
    return ['insert', table, id, values];
  });
  const refused = makeDevice(() => other.services, owner?.user_id ?? '').send(...sent);
  // Three refusals are enough to show what is wrong without flooding the output.
  expect(refused.slice(0, 3)).toEqual([]);
});
