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

type Line = {
  checkpoint_complete?: object;
  data?: { bucket: string; data: { op: string; object_type: string; object_id: string }[] };
};

/** The tables of which a person's first download brings the clinic's row. */
const readableTables = async ({ api }: TestPerson) => {
  const { token } = await api.powersync.credentials.mutate();
  const { body } = await openStream(token);
  /** By row, the buckets that hold it: a device keeps it as long as one of them does. */
  const received = new Map<string, Set<string>>();
  const decoder = new TextDecoder();
  let text = '';
  for await (const part of body ?? []) {
    const lines = (text + decoder.decode(part as Uint8Array, { stream: true })).split('\n');
    text = lines.pop() ?? '';
    for (const line of lines.map((json) => JSON.parse(json) as Line)) {
      for (const { op, object_type, object_id } of line.data?.data ?? []) {
        const row = `${object_type}/${object_id}`;
        const buckets = received.get(row) ?? new Set();
        received.set(row, buckets);
        buckets[op === 'PUT' ? 'add' : 'delete'](line.data?.bucket ?? '');
      }
      if (line.checkpoint_complete) {
        return syncedTableNames.filter((table) => received.get(`${table}/${clinic.idOf(table)}`)?.size);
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
  const ownCalendar = ['user_external_calendars', 'external_calendar_events'];
  const colleagues = tablesFor('everyone', 'members', 'colleagues', 'files');
  expect(await readableTables(idle)).toEqual(colleagues.filter((table) => !ownCalendar.includes(table)));
  for (const stranger of [disabled, other.members.owner, await server.makePerson()]) {
    expect(await readableTables(stranger)).toEqual(tablesFor('everyone'));
  }
});

it("sends a colleague's calendar while it is shared, and never what it or its events are called", async () => {
  const { owner, idle } = clinic.members;
  const { store, rows } = server.services;
  const calendarTables = syncedTableNames.filter((table) => table.includes('external_calendar'));
  const readable = async (person: TestPerson) =>
    (await readableTables(person)).filter((table) => calendarTables.includes(table));
  const share = (visibility: string) =>
    store.transaction(() => {
      const id = clinic.idOf('user_external_calendars');
      rows.write('user_external_calendars', { ...rows.read('user_external_calendars', id), id, visibility });
    });
  const setLeft = (disabled_at: string | null) =>
    store.transaction(() => {
      const membership = rows.read('user_organization_associations', owner.memberId);
      rows.write('user_organization_associations', { ...membership, id: owner.memberId, disabled_at });
    });

  share('team');
  expect(await readable(idle)).toEqual(['user_external_calendars', 'external_calendar_events']);
  expect(await readable(other.members.owner)).toEqual([]);
  setLeft('2026-03-02T09:00:00.000Z');
  expect(await readable(idle)).toEqual([]);
  setLeft(null);
  expect(await readable(idle)).toHaveLength(2);
  share('private');
  expect(await readable(idle)).toEqual([]);
  expect(await readable(owner)).toEqual(calendarTables);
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
