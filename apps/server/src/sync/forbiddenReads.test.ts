/*
 * Downloads what the server streams to different people and compares it with who may read each
 * row. Two clinics are filled with rows in the synced tables; one is looked at, and the other
 * supplies outsiders. A person's rows are gathered from the stream up to its first complete
 * checkpoint, then reduced to table names or to the readers of single rows. The tests change rows
 * in the store directly and download anew after each change, so they also cover rights that are
 * gained or lost. They share the server and the clinics, and the sharing test ends with the
 * calendar private.
 */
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

/**
 * A string is sent as it is, so that broken JSON can be tried too; an object is serialised first.
 */
const openStream = (token: string, body: object | string = {}) =>
  fetch(`${server.url}/sync/stream`, {
    method: 'POST',
    headers: { authorization: `Token ${token}` },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });

/**
 * Just the fields of a stream line that are read here. Each line is a JSON object of its own, and
 * the inner `data` is a row as JSON text.
 */
type Line = {
  checkpoint_complete?: object;
  data?: { bucket: string; data: { op: string; object_type: string; object_id: string; data?: string }[] };
};

/** The rows that a person's first download brings, each as `table/id`. */
const readableRows = async ({ api }: TestPerson) => {
  const { token } = await api.powersync.credentials.mutate();
  const { body } = await openStream(token);
  /** By row, the buckets that hold it: a device keeps it as long as one of them does. */
  const received = new Map<string, Set<string>>();
  // Arabic letters take two bytes in UTF-8 and may be split between two parts. With `stream: true`
  // the decoder holds the first byte until the next part comes.
  const decoder = new TextDecoder();
  let text = '';
  for await (const part of body ?? []) {
    const lines = (text + decoder.decode(part as Uint8Array, { stream: true })).split('\n');
    // The last piece may be half a line. From 'ab\ncd', 'ab' is read now and 'cd' waits for the
    // rest; after a full line the piece is empty.
    text = lines.pop() ?? '';
    for (const line of lines.map((json) => JSON.parse(json) as Line)) {
      // Operations are taken in the order they come, so a later removal undoes an earlier PUT in
      // the same bucket.
      for (const { op, object_type, object_id, data } of line.data?.data ?? []) {
        const row = `${object_type}/${object_id}`;
        const buckets = received.get(row) ?? new Set();
        received.set(row, buckets);
        // Of a lifted ban nothing is left but its id.
        buckets[op === 'PUT' && data !== '{}' ? 'add' : 'delete'](line.data?.bucket ?? '');
      }
      // The stream stays open for later changes, so it has to be left here. Returning out of the
      // loop also cancels the response body.
      if (line.checkpoint_complete) {
        return new Set([...received].flatMap(([row, { size }]) => (size > 0 ? row : [])));
      }
    }
  }
  // Without this, a broken download would look like a person who may read little.
  throw new Error('The stream ended early');
};

/** The tables of which it brings the clinic's row. */
const readableTables = async (person: TestPerson) => {
  const readable = await readableRows(person);
  // Looks for the ids of `clinic`, whoever the person is, so an outsider's own rows don't count.
  // The order is that of `syncedTableNames`, which the comparisons rely on.
  return syncedTableNames.filter((table) => readable.has(`${table}/${clinic.idOf(table)}`));
};

const tablesFor = (...rights: string[]) =>
  syncedTableNames.filter((table) => rights.includes(describeTable(table).read));

it('sends each row to those alone who may read it', async () => {
  const { owner, idle, disabled } = clinic.members;
  // The bans were removed during setup, which is why even an owner gets no row of that table.
  expect(await readableTables(owner)).toEqual(syncedTableNames.filter((table) => table !== 'user_bans'));
  // The owner's calendar is not shared with the team.
  const ownCalendar = ['user_external_calendars', 'external_calendar_events'];
  const colleagues = tablesFor('everyone', 'members', 'colleagues', 'files');
  expect(await readableTables(idle)).toEqual(colleagues.filter((table) => !ownCalendar.includes(table)));
  // A member who was disabled, the owner of another clinic and somebody without a clinic are all
  // outsiders alike.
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
  // A date marks the owner as having left the clinic; null takes the owner back.
  const setLeft = (disabled_at: string | null) =>
    store.transaction(() => {
      const membership = rows.read('user_organization_associations', owner.memberId);
      rows.write('user_organization_associations', { ...membership, id: owner.memberId, disabled_at });
    });

  share('team');
  // Exactly these two, and no other table with 'external_calendar' in its name.
  expect(await readable(idle)).toEqual(['user_external_calendars', 'external_calendar_events']);
  expect(await readable(other.members.owner)).toEqual([]);
  // The calendar is still set to 'team' here: it disappears for colleagues because its owner has
  // left.
  setLeft('2026-03-02T09:00:00.000Z');
  expect(await readable(idle)).toEqual([]);
  setLeft(null);
  expect(await readable(idle)).toHaveLength(2);
  share('private');
  expect(await readable(idle)).toEqual([]);
  expect(await readable(owner)).toEqual(calendarTables);
});

it('sends a payment to those who may read one of its rows, and a payout to whoever was paid', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], lina: ['doctor'], omar: ['doctor'] });
  const { store, rows } = server.services;
  // The names take the letters in order: `patient` is 'a-' and the clinic's id, `inPounds` is 'h-'
  // and the same. The cast is needed because `map` returns an array of unknown length.
  const [patient, crown, filling, visit, forCrown, forFilling, payout, inPounds] = 'abcdefgh'
    .split('')
    .map((letter) => `${letter}-${organizationId}`) as [string, string, string, string, string, string, string, string];
  const clinicRow = { organization_id: organizationId };
  // Writing the same treatment again with another member moves it to that member.
  const assign = (id: string, { memberId }: { memberId: string }) =>
    rows.write('treatments', { id, patient_profile_id: patient, assigned_organization_member_id: memberId });
  const pay = (id: string, treatment_id: string) => {
    const kind = 'paid_by_patient_to_organization';
    rows.write('transactions', { id, ...clinicRow, kind, treatment_id, payment_group_id: visit });
  };
  // Makes the change in one transaction, then downloads everything anew for each member. Names
  // come out in the order of `members`: rana, lina, omar.
  const readersAfter = async (change: () => void) => {
    store.transaction(change);
    const readable = await Promise.all(
      Object.entries(members).map(async ([name, member]) => ({ name, has: await readableRows(member) })),
    );
    const readersOf = (row: string) => readable.flatMap(({ name, has }) => (has.has(row) ? name : []));
    const readers = readersOf(`transactions/${payout}`);
    // Checked after every change: an amount in another currency goes to the same people as the
    // transaction it belongs to.
    expect(readersOf(`transaction_other_currency_amounts/${inPounds}`)).toEqual(readers);
    return { payment: readersOf(`payment_groups/${visit}`), payout: readers };
  };

  const recorded = await readersAfter(() => {
    rows.write('patient_profiles', { id: patient, ...clinicRow });
    assign(crown, members.lina);
    assign(filling, members.omar);
    rows.write('payment_groups', { id: visit, ...clinicRow, notes: 'دفعها والده' });
    pay(forCrown, crown);
    rows.write('transactions', {
      id: payout,
      ...clinicRow,
      kind: 'paid_by_organization_to_organization_member',
      treatment_id: crown,
      payee_organization_association_id: members.lina.memberId,
    });
    rows.write('transaction_other_currency_amounts', { id: inPounds, transaction_id: payout });
  });
  // Omar's filling isn't part of the payment yet, so he gets neither row.
  expect(recorded).toEqual({ payment: ['rana', 'lina'], payout: ['rana', 'lina'] });
  // One transaction for his treatment in the same visit is enough to give Omar the whole payment.
  expect(await readersAfter(() => pay(forFilling, filling))).toMatchObject({ payment: ['rana', 'lina', 'omar'] });
  // The crown is now Omar's. Lina loses the payment, as no treatment in it is hers, but keeps the
  // payout because she was paid.
  expect(await readersAfter(() => assign(crown, members.omar))).toEqual({
    payment: ['rana', 'omar'],
    payout: ['rana', 'lina', 'omar'],
  });
  const split = () => {
    assign(crown, members.lina);
    rows.remove('transactions', forFilling);
  };
  expect(await readersAfter(split)).toEqual({ payment: ['rana', 'lina'], payout: ['rana', 'lina'] });
  // The last transaction of the visit is gone, so its payment group reaches nobody, not even the
  // owner.
  expect(await readersAfter(() => rows.remove('transactions', forCrown))).toMatchObject({ payment: [] });
});

/** The token of somebody else, signed by nobody. */
const forge = (token: string, claims: object) => {
  // The claims are replaced but the old signature is kept, so the two no longer match.
  const [head, body = '', signature] = token.split('.');
  const changed = { ...JSON.parse(Buffer.from(body, 'base64url').toString()), ...claims };
  return [head, Buffer.from(JSON.stringify(changed)).toString('base64url'), signature].join('.');
};

it('opens no stream without a genuine token of its own, and outlives whatever is sent to it', async () => {
  const { owner } = clinic.members;
  const { token } = await other.members.owner.api.powersync.credentials.mutate();
  // The third is a genuine token, but an access token and not one for the stream; the last two
  // change the user and the expiry of a stream token.
  const wrong = ['', 'x', await owner.accessToken(), forge(token, { sub: owner.userId }), forge(token, { exp: 9e9 })];
  for (const one of wrong) expect((await openStream(one)).status).toBe(401);
  // Both are valid JSON and fail by length alone: a `client_id` of 1000 characters, and an empty
  // object after five million spaces.
  const tooLong = [`{"client_id":"${'x'.repeat(1000)}"}`, `${' '.repeat(5_000_000)}{}`];
  for (const body of ['', 'null', '{"buckets":1}', ...tooLong]) {
    expect((await openStream(token, body)).status).toBe(400);
  }
  // The same token still opens a stream, so none of the bodies above has brought the server down
  // or used the token up.
  const { status, body } = await openStream(token);
  expect(status).toBe(200);
  // The stream would otherwise stay open after the test.
  await body?.cancel();
});
