/*
 * Runs a test server and the devices of two people, and restarts the server twice as if its power
 * had gone. Between the crashes each person changes another column of the same patient, and each
 * device is closed at a different moment. Both devices then open again with the small values they
 * had before the first crash. They must receive both changes, go on syncing, and not take the
 * server for one restored from an old copy.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { serverStarts } from '../../apps/server/src/restore/serverStarts.ts';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import type { Device } from './makeDevice';
import { openDevices } from './openDevices';

/**
 * Closed in reverse order, so the devices go before the server they talk to. `splice(0)` empties
 * the list for the next case.
 */
const closing: (() => unknown)[] = [];
afterEach(async () => {
  for (const close of closing.splice(0).reverse()) await close();
});

it.each([
  ['whose browser had not stored its small values yet', () => {}],
  [
    'that had an earlier build until then',
    (device: Device) => device.db().schema.dropTable('met_starts').ifExists().execute(),
  ],
])('keeps what two people wrote in one record when the power goes twice, on devices %s', async (_, downgrade) => {
  const server = await startTestServer();
  closing.push(server.stop);
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], sami: ['admin'] });
  const { devices, close } = await openDevices(server.url, [members.rana, members.sami]);
  closing.push(close);
  const [ranas, samis] = devices as [Device, Device];
  const { persistedUser$ } = await import('../../apps/clinic/src/library/storage/persisted');
  const { isServerRestored$ } = await import('../../apps/clinic/src/library/data/restore/restoreServer');
  const smallValues = ({ member }: Device) => persistedUser$<string[]>(member.userId, 'serverStarts', []);

  // `secondsAgo` sets `updated_at` back, so that a change can look older than one which reached
  // the server before it.
  const write = (device: Device, values: { address?: string; note?: string }, secondsAgo = 0) =>
    device
      .db()
      .updateTable('patient_profiles')
      .set({ ...values, updated_at: new Date(Date.now() - secondsAgo * 1000).toISOString() })
      .execute();
  /** What the device has received, not what it has written itself. */
  const receives = (among: readonly Device[], values: { address?: string; note?: string }) =>
    vi.waitFor(async () => {
      for (const device of among) {
        // `ps_oplog` holds what the sync brought down, and the highest `op_id` is the newest. A
        // change that is only written locally does not show up here.
        const rows = await device.all<{ data: string }>(
          "select data from ps_oplog where row_type = 'patient_profiles' order by op_id desc limit 1",
        );
        expect(JSON.parse(rows[0]?.data ?? '{}')).toMatchObject(values);
      }
    });
  const crash = async () => {
    // Only an end that was no crash is noted.
    Object.assign(serverStarts(server.services.store), { noteEnd: () => {} });
    await server.restart();
  };

  await ranas.write((tx) =>
    tx.execute("insert into patient_profiles (id, organization_id, note) values ('layan', ?, 'جديدة')", [
      organizationId,
    ]),
  );
  await receives(devices, { note: 'جديدة' });
  // Taken before the first crash, to be put back at the end: whatever the devices noted about
  // later starts is then lost.
  const stored = devices.map((device) => smallValues(device).peek());
  await crash();

  await samis.disconnect();
  // Written offline and stamped a second early, so the note reaches the server after the address
  // but with an older time. Neither column may push out the other.
  await write(samis, { note: 'حساسية بنسلين' }, 1);
  await write(ranas, { address: 'حيّ الميدان' });
  await receives([ranas], { address: 'حيّ الميدان' });
  await downgrade(ranas);
  // This device closes before the note is sent, so it can get the note only after the second
  // crash.
  await ranas.close();
  samis.connect();
  await receives([samis], { note: 'حساسية بنسلين', address: 'حيّ الميدان' });
  await downgrade(samis);
  await samis.close();
  await crash();

  for (const [index, device] of devices.entries()) {
    // Set before `open`, so the device already starts with the old list.
    smallValues(device).set(stored[index] ?? []);
    await device.open();
    await receives([device], { note: 'حساسية بنسلين', address: 'حيّ الميدان' });
  }
  // A last change in each direction of the sync: one device sends it, and both must receive it.
  await write(samis, { address: 'حيّ المزّة' });
  await receives(devices, { note: 'حساسية بنسلين', address: 'حيّ المزّة' });
  expect(isServerRestored$.peek()).toBe(false);
});
