/*
 * Makes an owner through a second store on the data folder of a running server, and expects that
 * server to follow without a restart.
 */
import { expect, it } from 'vitest';
import { openStore } from '../store/store.ts';
import { showFactor } from '../test/makeOperator.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { makeOwner } from './makeOwner.ts';

it('lets an account into the console beside the running server', async () => {
  const server = await startTestServer();
  const person = await server.makePerson();
  await showFactor(server, person);
  await expect(person.api.platform.systemAlerts.list.query({})).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });

  const beside = openStore(server.dataDir);
  expect(() => makeOwner(beside, 'nobody@clinic.test')).toThrow('Nobody has an account');
  // The address is found whatever its case.
  expect(makeOwner(beside, person.email.toUpperCase())).toEqual({ hasFactor: true });
  beside.close();

  expect(await person.api.platform.systemAlerts.list.query({})).toEqual({ data: [] });
  const readDeviceRows = () =>
    server.services.rows.find('resolved_platform_permissions', { user_id: person.userId }).length;
  // Rights are read afresh for the query above, but the device rows wait for the next look of
  // `keepOperators`, hence the polling.
  await expect.poll(readDeviceRows).toBeGreaterThan(40);
  await server.stop();
});
