import { describe as describeTable, syncedTableNames } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type FilledClinic, makeFilledClinic } from '../test/makeFilledClinic.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
let clinic: FilledClinic;
let other: FilledClinic;
beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeFilledClinic(server);
  other = await makeFilledClinic(server);
  const { store, rows } = server.services;
  // A banned user would get nothing at all.
  store.transaction(() => {
    for (const { idOf } of [clinic, other]) rows.remove('user_bans', idOf('user_bans'));
  });
});
afterAll(() => server.stop());

const openStream = (token: string, body: object | string = {}) =>
  fetch(`${server.url}/sync/stream`, {
    method: 'POST',
    headers: { authorization: `Token ${token}` },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });

type Line = { checkpoint_complete?: object; data?: { data: { op: string; object_type: string; object_id: string }[] } };

/** The tables of which a person's first download brings the clinic's row. */
const readableTables = async ({ api }: TestPerson) => {
  const { token } = await api.powersync.credentials.mutate();
  const { body } = await openStream(token);
  const received = new Set<string>();
  const decoder = new TextDecoder();
  let text = '';
  for await (const part of body ?? []) {
    const lines = (text + decoder.decode(part as Uint8Array, { stream: true })).split('\n');
    text = lines.pop() ?? '';
    for (const line of lines.map((json) => JSON.parse(json) as Line)) {
      for (const { op, object_type, object_id } of line.data?.data ?? []) {
        received[op === 'PUT' ? 'add' : 'delete'](`${object_type}/${object_id}`);
      }
      if (line.checkpoint_complete) {
        return syncedTableNames.filter((table) => received.has(`${table}/${clinic.idOf(table)}`));
      }
    }
  }
  throw new Error('The stream ended early');
};

const tablesFor = (...rights: string[]) =>
  syncedTableNames.filter((table) => rights.includes(describeTable(table).read));

it('sends each row to those alone who may read it', async () => {
  const { owner, idle, disabled } = clinic.members;
  expect(await readableTables(owner)).toEqual(syncedTableNames.filter((table) => table !== 'user_bans'));
  // The owner's calendar is not shared with the team.
  const colleagues = tablesFor('everyone', 'members', 'colleagues', 'files');
  expect(await readableTables(idle)).toEqual(colleagues.filter((table) => table !== 'external_calendar_events'));
  for (const stranger of [disabled, other.members.owner, await server.makePerson()]) {
    expect(await readableTables(stranger)).toEqual(tablesFor('everyone'));
  }
});

/** The token of somebody else, signed by nobody. */
const forge = (token: string, claims: object) => {
  const [head, body = '', signature] = token.split('.');
  const changed = { ...JSON.parse(Buffer.from(body, 'base64url').toString()), ...claims };
  return [head, Buffer.from(JSON.stringify(changed)).toString('base64url'), signature].join('.');
};

it('opens no stream without a genuine token of its own, and outlives whatever is sent to it', async () => {
  const { owner } = clinic.members;
  const { token } = await other.members.owner.api.powersync.credentials.mutate();
  const wrong = ['', 'x', await owner.accessToken(), forge(token, { sub: owner.userId }), forge(token, { exp: 9e9 })];
  for (const one of wrong) expect((await openStream(one)).status).toBe(401);
  for (const body of ['', 'null', '{"buckets":1}', `{"client_id":"${'x'.repeat(5_000_000)}"}`]) {
    expect((await openStream(token, body)).status).toBe(400);
  }
  const { status, body } = await openStream(token);
  expect(status).toBe(200);
  await body?.cancel();
});
