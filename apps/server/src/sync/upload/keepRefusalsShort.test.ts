/*
 * Checks how long the server remembers refused uploads, and how much of them it stores. One user's
 * first refusal is made old by rewriting its row, another user sends more than the size limit
 * allows, and a restart lets tidying run over all of it. Row counts show what was forgotten, and
 * delivering the same drafts again shows whether they are judged anew.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { makeDevice, type Write } from '../../test/makeDevice.ts';
import { startTestServer } from '../../test/startTestServer.ts';

it('forgets refused changes after a month, and of who has too many the oldest, and judges anew what comes again', async () => {
  const server = await startTestServer();
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], sami: ['owner'] });
  const count = (userId: string) => {
    const { sqlite } = server.services.store;
    const tables = ['refused_uploads', 'uploaded_changes'];
    return tables.map((table) =>
      sqlite
        .prepare(`select count(*) from ${table} join upload_queues on number = queue where user_id = ?`)
        .pluck()
        .get(userId),
    );
  };
  const [rana, sami] = [members.rana.userId, members.sami.userId];
  const phone = makeDevice(() => server.services, rana);
  // No such patient is stored until near the end of the test, so treatments for it are refused.
  const patientId = randomUUID();
  const treat = (notes: string): Write => [
    'insert',
    'treatments',
    randomUUID(),
    { patient_profile_id: patientId, notes },
  ];

  const [old, recent] = [phone.draft(treat('قديم')), phone.draft(treat('جديد'))];
  expect(phone.deliver(old)).toHaveLength(1);
  const longAgo = new Date(Date.now() - 31 * DAY_MS).toISOString();
  // This has no `where`, so `recent` may only be delivered afterwards: otherwise both refusals
  // would be too old.
  server.services.store.sqlite.prepare('update refused_uploads set refused_at = ?').run(longAgo);
  const told = phone.deliver(recent);
  const pay = (notes: string): Write => ['insert', 'transactions', randomUUID(), { notes }];
  // Each takes a little over 10,000,000 bytes, so nine fit into the 100,000,000 that a user may
  // have, and the tenth does not.
  for (let index = 0; index < 12; index++) makeDevice(() => server.services, sami).send(pay('x'.repeat(10_000_000)));
  await expect.poll(() => count(sami)[0]).toBeLessThan(12);
  await server.restart();
  await expect
    .poll(() => [count(rana), count(sami)])
    .toEqual([
      [1, 1],
      [9, 9],
    ]);

  phone.send(['insert', 'patient_profiles', patientId, { organization_id: organizationId, first_name: 'ليان' }]);
  expect(phone.deliver(recent)).toEqual(told);
  // Its entry in `uploaded_changes` went with the refusal, so it is judged again, and by now the
  // patient exists.
  expect(phone.deliver(old)).toEqual([]);
  await server.stop();
});

it('keeps nothing of what was refused but the reason, and the money that may have been paid all the same', async () => {
  const server = await startTestServer();
  const { userId } = await server.makePerson();
  const write = (table: string): Write => ['insert', table, randomUUID(), { notes: 'x'.repeat(1_000_000) }];
  makeDevice(() => server.services, userId).send(write('treatments'), write('transactions'));
  // The length of null is null, so `isWhole` is null, not 0, where the value was not kept.
  const kept = server.services.store.sqlite
    .prepare('select table_name, length(value) > 1000000 as isWhole, message from refused_uploads')
    .all();
  const message = expect.stringContaining('أطول من المسموح');
  expect(kept).toEqual([
    { table_name: 'treatments', isWhole: null, message },
    { table_name: 'transactions', isWhole: 1, message },
  ]);
  await server.stop();
});
