/*
 * Checks over the API how operators publish, change and delete system alerts in batches, and how
 * they list them. `newAlert` and `newText` build valid inserts, which the tests send as they are
 * or spoil in one place. An alert must come before its text in a batch. The tests share one server
 * and its rows, and run in order.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeOperator } from '../../test/makeOperator.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
let owner: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
});
afterAll(() => server.stop());

/**
 * A fixed time, sent with each row, so that answers can be compared exactly.
 */
const at = new Date('2026-12-20T10:00:00Z');
const times = { created_at: at, updated_at: at };
/**
 * Leaves out `audience` and `dismissibility`, which the server has to fill in.
 */
const newAlert = (id = randomUUID()) => ({
  table: 'system_alerts' as const,
  operation: 'insert' as const,
  data: { id, level: 'warn' as const, expires_at: null, ...times },
});
const newText = (alert_id: string, message = 'صيانة') => ({
  table: 'alert_translations' as const,
  operation: 'insert' as const,
  data: { id: randomUUID(), alert_id, locale: 'ar_SY' as const, message, ...times },
});
/**
 * The cast lets tests send batches that the client's types would forbid.
 */
const upload = (mutations: unknown[], person = owner) =>
  person.api.platform.tx.upload.mutate({ mutations: mutations as never });

it('publishes an alert with its text, lists it, and deletes both', async () => {
  const alert = newAlert();
  const { results } = await upload([alert, newText(alert.data.id)]);
  expect(results).toEqual({
    system_alerts: [{ ...alert.data, audience: 'all', dismissibility: 'dismissable' }],
    alert_translations: [expect.objectContaining({ message: 'صيانة', created_at: at })],
  });
  const { platform } = owner.api;
  // From `at` up to, but not including, one millisecond later: only rows updated at exactly `at`
  // fit. A single id is expected because no earlier test has stored an alert.
  const tied = { field: 'updated_at', value: at };
  const listed = await platform.systemAlerts.list.query({
    where: [
      { ...tied, op: 'gte' },
      { ...tied, op: 'lt', value: new Date(at.getTime() + 1) },
    ],
    orderBy: [{ field: 'id', direction: 'desc' }],
  });
  expect(listed.data.map(({ id }) => id)).toEqual([alert.data.id]);
  const ofAlerts = { where: [{ field: 'alert_id', op: 'in' as const, value: [alert.data.id] }] };
  expect((await platform.alertTranslations.list.query(ofAlerts)).data).toHaveLength(1);

  // The table is named in the answer though nothing is left in it. The text goes with its alert,
  // which the last query proves.
  expect(await upload([{ table: 'system_alerts', operation: 'delete', key: alert.data.id }])).toEqual({
    results: { system_alerts: [] },
  });
  expect((await platform.alertTranslations.list.query(ofAlerts)).data).toEqual([]);
});

it.each([
  ['another table', { table: 'organizations', operation: 'update', key: randomUUID(), data: { name: 'x' } }],
  ['another column', { ...newAlert(), data: { ...newAlert().data, deletion_scheduled_for: at } }],
  ['another operation', { table: 'system_alerts', operation: 'truncate', key: randomUUID() }],
  ['a text for no alert', newText(randomUUID())],
])('changes nothing for a batch with %s', async (_, wrong) => {
  // A good alert leads each batch. The first three wrong changes do not fit the input schema, so
  // nothing is run. The text for no alert does fit, and fails after the alert has been written, so
  // there the missing row proves that the transaction was rolled back.
  const alert = newAlert();
  await expect(upload([alert, wrong])).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
  expect(server.services.rows.read('system_alerts', alert.data.id)).toBeUndefined();
});

it('refuses a text of more than 10,000 letters', async () => {
  const alert = newAlert();
  const { data, ...text } = newText(alert.data.id);
  // One letter over the limit, in a batch that is valid otherwise.
  const batch = [alert, { ...text, data: { ...data, message: 'ا'.repeat(10_001) } }];
  await expect(upload(batch)).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
});

it.each([
  { where: [{ field: 'id) or 1=1 --', op: 'eq', value: 'x' }] },
  { where: [{ field: 'level', op: 'glob', value: '*' }] },
  { orderBy: [{ field: 'rowid; drop table x', direction: 'asc' }] },
  { orderBy: [{ field: 'id', direction: 'asc, (select 1)' }] },
])('lists nothing for a request that names what it must not: %j', async (input) => {
  // The cases put something unlisted in place of a column, an operator or a direction. Each has to
  // be refused as a bad request, not ignored and answered with rows.
  await expect(owner.api.platform.systemAlerts.list.query(input as never)).rejects.toMatchObject({
    data: { code: 'BAD_REQUEST' },
  });
});

it('lets nobody rewrite a running alert who may only publish new ones', async () => {
  const running = newAlert();
  await upload([running]);
  // No roles and a single allowance: to create alerts.
  const publisher = await makeOperator(server, {
    roles: [],
    overrides: [{ on: 'system_alerts', action: 'create', effect: 'allow' }],
  });
  const fresh = newAlert();
  // The text is allowed because its alert is new in this very batch. The first change below is the
  // same kind of insert, but for an alert that is already running, so it needs the right to
  // update.
  await upload([fresh, newText(fresh.data.id)], publisher);
  for (const change of [
    newText(running.data.id),
    { table: 'system_alerts', operation: 'update', key: running.data.id, data: { level: 'error' } },
    { table: 'system_alerts', operation: 'delete', key: running.data.id },
  ]) {
    await expect(upload([change], publisher)).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  }
});
