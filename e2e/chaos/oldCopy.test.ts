/*
 * Checks that devices bring a server up to date after its database file has been replaced by an
 * older copy. One server and three devices are opened when the module loads and serve the whole
 * story. The helpers write through a device, then poll until devices and server agree. The order
 * of the steps is the test: copy, change, take one device away, restore, change again, bring it
 * back.
 */
import { cpSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import { openDevices } from './openDevices';

const server = await startTestServer();
const clinic = await server.makeClinic({ rana: ['owner'], sami: ['admin'], huda: ['assistant'] });
const { rana, sami, huda } = clinic.members;
const { devices, close } = await openDevices(server.url, [rana, sami, huda]);
const [ranas, samis, hudas] = devices as [(typeof devices)[0], (typeof devices)[0], (typeof devices)[0]];
afterAll(async () => {
  await close();
  await server.stop();
});

const file = join(server.dataDir, 'quorvelane.db');
const copy = `${file}.copy`;

/**
 * The name is also the id, so patients sort by their first name and can be renamed by a known id.
 */
const addPatient = (device: typeof ranas, name: string) =>
  device.write((tx) =>
    tx.execute('insert into patient_profiles (id, organization_id, first_name, updated_at) values (?, ?, ?, ?)', [
      name,
      clinic.organizationId,
      name,
      new Date().toISOString(),
    ]),
  );
const rename = (device: typeof ranas, id: string, name: string) =>
  device.write((tx) =>
    tx.execute('update patient_profiles set first_name = ?, updated_at = ? where id = ?', [
      name,
      new Date().toISOString(),
      id,
    ]),
  );

/** Money that the owner has put into the clinic. */
const addMoney = (device: typeof ranas, id: string) =>
  device.write((tx) =>
    tx.execute(
      `insert into transactions (id, organization_id, kind, amount, currency, paid_at, updated_at)
       values (?, ?, 'added_to_organization_capital', 50, 'USD', ?, ?)`,
      [id, clinic.organizationId, new Date().toISOString(), new Date().toISOString()],
    ),
  );
const removeMoney = (device: typeof ranas, id: string) =>
  device.write((tx) => tx.execute('delete from transactions where id = ?', [id]));
/**
 * Waits until the owner's device lists exactly these ids, which must be given in ascending order,
 * and the server has as many rows.
 */
const ownersCount = (ids: string[]) =>
  vi.waitFor(
    async () => {
      const rows = await ranas.all<{ id: string }>('select id from transactions order by id');
      expect(rows.map(({ id }) => id)).toEqual(ids);
      expect(server.services.rows.find('transactions', {})).toHaveLength(ids.length);
    },
    { interval: 100 },
  );

/**
 * Names are expected in the order of the ids, so a renamed patient keeps its place. Of the server
 * only the number of rows is compared.
 */
const everybodyHas = (names: string[], among = devices) =>
  vi.waitFor(
    async () => {
      for (const device of among) {
        const rows = await device.all<{ name: string }>('select first_name as name from patient_profiles order by id');
        expect(rows.map(({ name }) => name)).toEqual(names);
      }
      expect(server.services.rows.find('patient_profiles', {})).toHaveLength(names.length);
    },
    { interval: 100 },
  );

it('gets back what the devices know when its database is restored from an older copy', async () => {
  await addPatient(ranas, 'a');
  await addPatient(ranas, 'b');
  await everybodyHas(['a', 'b']);
  for (const id of ['counted', 'deleted']) await addMoney(ranas, id);
  await ownersCount(['counted', 'deleted']);
  await server.pause();
  // Copied while the server is paused, so that nothing writes to the file meanwhile. The copy
  // knows a, b and both sums of money.
  cpSync(file, copy);
  await server.restart();

  await addPatient(ranas, 'c');
  await addPatient(hudas, 'd');
  await rename(samis, 'a', 'a2');
  await removeMoney(ranas, 'deleted');
  await ownersCount(['counted']);
  await everybodyHas(['a2', 'b', 'c', 'd']);
  // This device leaves knowing `a2`, and misses both the restoring and what follows.
  await samis.close();
  await server.pause();
  rmSync(file);
  cpSync(copy, file);
  await server.restart();
  // The copy had only a and b, under their first names. The new name and the patients c and d can
  // only come from the devices.
  await everybodyHas(['a2', 'b', 'c', 'd'], [ranas, hudas]);
  // A deletion has to be brought back too: the copy still contains the money called `deleted`.
  await ownersCount(['counted']);

  // A device that comes back later overwrites nothing newer.
  await rename(ranas, 'a', 'a3');
  await addPatient(hudas, 'e');
  await everybodyHas(['a3', 'b', 'c', 'd', 'e'], [ranas, hudas]);
  await server.restart();
  await samis.open();
  // Now with all three devices. The one that returns must take over `a3` and e, not bring its `a2`
  // back.
  await everybodyHas(['a3', 'b', 'c', 'd', 'e']);
});
