/*
 * Lets three devices do random work while the line and the server fail at random, then checks that
 * nothing was lost or taken twice. All devices reach the server through one proxy line. Once it is
 * mended for good, the test waits until every queue is empty and the compared tables equal the
 * server's. Then it goes through the changes each device recorded and looks them up in the
 * server's history.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { TableName } from '@quorvelane/domain/tables';
import { afterEach, expect, it, vi } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import { chooseSeeds } from './chooseSeeds';
import { makeTroubles } from './makeTroubles';
import { openBadLine } from './openBadLine';
import { openDevices } from './openDevices';

const STEPS = 150;

/**
 * The tables compared on the assistant's device. The owner's devices are compared on `treatments`
 * and `transactions` as well.
 */
const EVERYBODYS_TABLES: readonly TableName[] = [
  'patient_profiles',
  'patient_phone_numbers',
  'patient_appointments',
  'treatment_tooth_associations',
];
const OWNERS_TABLES: readonly TableName[] = [...EVERYBODYS_TABLES, 'treatments', 'transactions'];

const closing: (() => Promise<unknown>)[] = [];
afterEach(async () => {
  for (const close of closing.splice(0).reverse()) await close();
});

/** Three devices of two people, behind one line that breaks. */
const openClinic = async () => {
  // Each thing is put on `closing` as soon as it is open, so a failure in a later step still
  // closes the earlier ones.
  const server = await startTestServer();
  closing.push(server.stop);
  const line = await openBadLine(Number(new URL(server.url).port));
  closing.push(line.close);
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], huda: ['assistant'] });
  const { devices, close } = await openDevices(line.url, [members.rana, members.rana, members.huda]);
  closing.push(close);
  return { server, line, organizationId, members, devices };
};

it.each(chooseSeeds([1, 2, 3]))('loses nothing in a day of broken lines and restarts (CHAOS_SEED=%i)', async (seed) => {
  const { server, line, organizationId, members, devices } = await openClinic();
  const { makeWork } = await import('./makeWork');
  const { findGaps, countEntries, readHistory } = await import('./readHistory');
  // One generator serves the work, the troubles and the pauses. An added or moved draw therefore
  // changes what a known seed does from there on.
  const random = makeRandom(seed);
  const work = makeWork(random, organizationId);

  const troubles = makeTroubles({ random, line, server, devices });
  for (let step = 0; step < STEPS; step++) {
    // Steps 0 to 9 only add patients, which gives the later steps something to work on.
    await (step < 10 ? work.addPatient : work.anything)(random.pick(devices));
    await pause(random.whole(0, 20));
    // Over 150 steps this makes about 12 troubles and 30 mendings, so the line can stay broken for
    // several steps while the devices go on writing.
    if (random.chance(0.08)) await random.pick(troubles)();
    if (random.chance(0.2)) line.mend();
  }
  // The last trouble may have left the line broken, and then the wait below could never end.
  line.mend();

  // Sorted by id with plain string comparison, to match the `order by id` of the devices.
  const rowsOf = (table: TableName) =>
    server.services.rows.find(table, {}).sort((a, b) => (a.id < b.id ? -1 : 1)) as object[];
  await vi.waitFor(
    async () => {
      for (const device of devices) {
        // `ps_crud` is the queue of changes not uploaded yet. It comes first because a device that
        // still has some may rightly differ from the server.
        expect(await device.all('select id from ps_crud'), `${device.name} has sent everything`).toEqual([]);
        for (const table of device.member === members.rana ? OWNERS_TABLES : EVERYBODYS_TABLES) {
          const rows = await device.all(`select * from ${table} order by id`);
          expect(rows, `${table} on ${device.name}`).toEqual(rowsOf(table));
        }
      }
    },
    { interval: 200 },
  );

  const history = readHistory(server.services, organizationId);
  expect(findGaps(server.services, history)).toEqual([]);
  for (const device of devices) {
    const refused = await device.all<{ id: number }>('select client_change_id as id from refused_changes');
    const refusedIds = new Set(refused.map(({ id }) => id));
    // A refused change must not be in the history at all, any other exactly once. A count of 2
    // means that a change sent again after a broken line was applied twice, and 0 that it was
    // lost.
    const unclear = device.changes.filter((change) => {
      const times = countEntries(history, change);
      if (refusedIds.has(change.clientChangeId)) return times > 0;
      // Two people may delete the same row: the history has only one deletion of it.
      return times !== 1 && !(change.operation === 'DELETE' && times === 0);
    });
    expect(unclear, `changes of ${device.name} that were not taken once or refused`).toEqual([]);
  }
});
