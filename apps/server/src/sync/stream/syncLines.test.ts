/*
 * Runs `syncLines` against a test server and checks what a device has at each moment of a
 * download, not just at its end. Two kinds of device take the lines: a small model that adds up
 * checksums itself, and the stock engine, which is fed line by line and then queried. Because the
 * lines are pulled one at a time, a test can save, delete or change rights between two of them and
 * see what the stream makes of it. The tests share one server, and each makes its own clinic
 * there.
 */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { column, PowerSyncDatabase, Schema, Table } from '@powersync/node';
import { lastStageOf } from '@quorvelane/domain/syncStages';
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { CHECKSUM_RANGE, syncLogOf } from '../../store/syncLog.ts';
import { startTestServer, type TestMember, type TestServer } from '../../test/startTestServer.ts';
import { applyChange } from '../applyChange.ts';
import { checkpointsOf } from './checkpoints.ts';
import type { StreamRequest } from './readStreamRequest.ts';
import { syncLines } from './syncLines.ts';
import { tidyLog } from './tidyLog.ts';
import { toBson } from './toBson.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

type Head = { last_op_id: string };
type Described = { bucket: string; checksum: number; priority: number };
type Line = {
  checkpoint?: Head & { buckets: Described[] };
  checkpoint_diff?: Head & { updated_buckets: Described[]; removed_buckets: string[] };
  data?: { bucket: string; data: { op: string; object_id: string; checksum: number; data?: string }[] };
  checkpoint_complete?: Head;
};

/** A device that does with the lines what the stock client does, and can stop between any two of them. */
const makeDevice = async (member: TestMember) => {
  // The stream wants a verified token. This one is made from the session directly and has no end,
  // so no test runs into its expiry.
  const session = await server.services.accounts.verifyAccessToken(await member.accessToken());
  if (!session) throw new Error('No session');
  const token = { ...session, isForBanned: false, expiresAt: Number.POSITIVE_INFINITY };
  // What the latest checkpoint describes, against what has come so far. The two differ in the
  // middle of a download.
  const wanted = new Map<string, Described>();
  const held = new Map<string, { sum: number; rows: Map<string, string> }>();
  const received: string[] = [];
  let lastCheckpoint = '0';

  // A whole checkpoint replaces the list of buckets, while a diff changes only those it names.
  // Buckets that are no longer listed lose their rows at once, before any new data is taken.
  const take = ({ checkpoint, checkpoint_diff, data }: Line) => {
    if (checkpoint) wanted.clear();
    for (const bucket of checkpoint?.buckets ?? checkpoint_diff?.updated_buckets ?? []) {
      wanted.set(bucket.bucket, bucket);
    }
    for (const name of checkpoint_diff?.removed_buckets ?? []) wanted.delete(name);
    for (const name of held.keys()) if (!wanted.has(name)) held.delete(name);
    if (!data) return;
    const bucket = held.get(data.bucket) ?? { sum: 0, rows: new Map<string, string>() };
    held.set(data.bucket, bucket);
    for (const { op, object_id: id, checksum, data: row = '' } of data.data) {
      // Starts the bucket anew, but the checksum of this operation itself is still added below.
      if (op === 'CLEAR') Object.assign(bucket, { sum: 0, rows: new Map() });
      else if (op === 'PUT') bucket.rows.set(id, row);
      else bucket.rows.delete(id);
      // Sums operations, not rows: a row that was put twice counts twice, and a removal counts
      // too. So the server must send each operation that its own sum includes, or an equivalent
      // for it.
      bucket.sum = (bucket.sum + checksum) % CHECKSUM_RANGE;
      received.push(id);
    }
  };

  return {
    received,
    priorities: () => [...wanted.values()].map(({ priority }) => priority),
    // Joins the buckets by the rows' ids. If two buckets hold the same row, the one that was held
    // later wins.
    rows: () => new Map([...held.values()].flatMap(({ rows }) => [...rows])),
    /** Follows the stream up to the next complete checkpoint. */
    sync: async (meanwhile: (line: Line) => unknown = () => {}) => {
      // `received` thus tells of the latest sync alone, which lets a test prove that nothing was
      // sent again.
      received.length = 0;
      // One position serves for all buckets, since a complete checkpoint brings each of them up to
      // the same operation.
      const buckets = [...held.keys()].map((name) => ({ name, after: lastCheckpoint }));
      for await (const line of syncLines(server.services, token, { buckets }, new AbortController().signal)) {
        take(line as Line);
        // The next line is asked for only when this has finished, so whatever it saves falls
        // exactly between two lines.
        await meanwhile(line as Line);
        const complete = (line as Line).checkpoint_complete;
        if (!complete) continue;
        lastCheckpoint = complete.last_op_id;
        // A bucket for which no data came counts as 0, so an empty one passes, and one whose data
        // was forgotten does not.
        for (const { bucket, checksum } of wanted.values()) expect(held.get(bucket)?.sum ?? 0).toBe(checksum);
        // Leaving the loop also ends the generator, and with it this stream. The next sync opens a
        // new one.
        return;
      }
    },
  };
};

/**
 * Saves all rows in one transaction. Each gets an id of its own unless it brings one, so `many`
 * can repeat the same object.
 */
const write = (table: TableName, ...rows: object[]) =>
  server.services.store.transaction(() => {
    for (const row of rows) server.services.rows.write(table, { id: randomUUID(), ...row });
  });
const many = (count: number, row: object) => Array.from({ length: count }, () => row);

it('finishes a long download while others save, and lets what is urgent overtake it', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  write('chairs', ...many(6000, own));
  write('member_blocked_times', ...many(6000, own));
  write('form_templates', { id: 'late', ...own });

  const device = await makeDevice(members.rana);
  let lines = 0;
  await device.sync(({ data }) => {
    // Only the two long batches pass here, not the short lines between them.
    if (!data || data.data.length < 6000) return;
    // The patient is saved once, during the first batch. The row below it goes in with both
    // batches and is outside this clinic, as saves of others would be.
    if (++lines === 1) write('patient_profiles', { id: 'urgent', ...own });
    write('organizations', { name: 'عيادة أخرى' });
  });
  expect(device.rows().size).toBeGreaterThan(12_000);
  // The first batch fills about 6000 places. Anything below 6500 therefore means that the patient
  // came before the second batch, not after 12,000 rows.
  expect(device.received.indexOf('urgent')).toBeLessThan(6500);
  // Being overtaken must not cost the download its end: what waits longest still arrives, and as
  // the last.
  expect(device.received.at(-1)).toBe('late');
});

/** A device in the stock engine, with nothing yet. */
const openEngine = async (member: TestMember) => {
  // Sets up the engine without connecting it. The tests hand it the lines themselves, so they
  // decide when the stream pauses and what the device does in between.
  const session = await server.services.accounts.verifyAccessToken(await member.accessToken());
  if (!session) throw new Error('No session');
  const folder = mkdtempSync(join(tmpdir(), 'device-'));
  const columns = { name: column.text };
  const device = new PowerSyncDatabase({
    schema: new Schema({
      chairs: new Table(columns),
      member_blocked_times: new Table(columns),
      patient_profiles: new Table(columns),
      patient_appointments: new Table(columns),
      patient_documents: new Table({ created_at: column.text }),
      user_bans: new Table({ user_id: column.text }),
      resolved_permissions: new Table({ resource: column.text, action: column.text }),
    }),
    database: { dbFilename: 'device.db', dbLocation: folder },
  });
  // Each command gets its own write transaction, so a test can query the result of one line before
  // it gives the next.
  const control = (command: string, value: unknown) =>
    device.writeTransaction((tx) => tx.execute('select powersync_control(?, ?)', [command, value]));
  // The engine has to be started and told of a connection before it takes lines. Tests that
  // interrupt a stream repeat both after `stop`.
  await control('start', '{}');
  await control('connection', 'established');
  return {
    device,
    control,
    session,
    token: { ...session, isForBanned: false, expiresAt: Number.POSITIVE_INFINITY },
    close: async () => {
      // The database is closed before its folder goes, since it still has files open there.
      await device.close();
      rmSync(folder, { recursive: true });
    },
  };
};

it.each([
  ['a new device', false],
  ['one that was started again', true],
])(
  'goes on showing what arrives to %s that saves meanwhile, and never what it has since changed',
  async (_, isStartedAgain) => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const own = { organization_id: organizationId };
    write('chairs', ...many(6000, own));
    write('member_blocked_times', ...many(6000, own));
    write('form_templates', { id: 'late', ...own });
    const { device, control, session, token, close } = await openEngine(members.rana);
    const count = async (table: string) => (await device.get<{ n: number }>(`select count(*) as n from ${table}`)).n;
    const ended = new AbortController();
    const counts: number[] = [];
    const names = new Set<string>();
    // Joins two streams into one for the loop below. The new device stays on the first; the other
    // one leaves it at the first partial checkpoint and asks again with what it has by then.
    const follow = async function* () {
      for await (const line of syncLines(server.services, token, { client_id: 'new' }, ended.signal)) {
        yield line;
        // The break comes after the yield, so the engine has applied this line, and the saves
        // below are done, before the stream is left.
        if (isStartedAgain && 'partial_checkpoint_complete' in line) break;
      }
      if (!isStartedAgain) return;
      await control('stop', null);
      await control('start', '{}');
      await control('connection', 'established');
      // Asks the engine how far each bucket has come, as a real device does on connecting.
      // `$local` is left out because it is the engine's own.
      const buckets = await device.getAll<{ name: string; after: string }>(
        "select name, cast(last_op as text) as after from ps_buckets where name <> '$local'",
      );
      yield* syncLines(server.services, token, { client_id: 'new', buckets }, ended.signal);
    };
    for await (const line of follow()) {
      await control('line_binary', toBson(line));
      // Happens once, at the first partial checkpoint: the chairs are there while the blocked
      // times are still to come.
      if ('partial_checkpoint_complete' in line && counts.length === 0) {
        expect(await count('chairs')).toBe(6000);
        await device.execute("insert into chairs (id, name) values ('own', 'كرسيّ')");
        // Plays the upload by hand: the server gets the row under the same id and confirms it for
        // this client.
        write('chairs', { id: 'own', name: 'كرسيّ', ...own });
        checkpointsOf(server.services.store).confirmUploads(session.userId, 'new');
        // Changed again after the upload, so the server knows only the older name. That is the
        // name which must not come back with later lines.
        await device.execute("update chairs set name = 'كرسيّ النافذة' where id = 'own'");
      }
      if ('partial_checkpoint_complete' in line) {
        counts.push(await count('member_blocked_times'));
        names.add((await device.get<{ name: string }>("select name from chairs where id = 'own'")).name);
      }
      if ('checkpoint_complete' in line) ended.abort();
    }
    // The last partial checkpoint already shows all blocked times, so the pending change has not
    // held back the display.
    expect(counts.at(-1)).toBe(6000);
    // One name in the set means that the older one was not seen at any partial checkpoint.
    expect([...names]).toEqual(['كرسيّ النافذة']);
    // The 6000 of the clinic and the device's own, once: its local row and the one from the server
    // are the same.
    expect(await count('chairs')).toBe(6001);
    await close();
  },
);

it('lifts a ban on the device with the first rows of a large clinic, not after all of them', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  write('chairs', ...many(6000, own));
  write('member_blocked_times', ...many(6000, own));
  write('user_bans', { id: 'ban', user_id: members.rana.userId });
  const { device, control, token, close } = await openEngine(members.rana);
  const count = async (rows: string) => (await device.get<{ n: number }>(`select count(*) as n from ${rows}`)).n;
  const banned = 'user_bans where user_id is not null';
  // Opens a stream with what the engine holds and leaves it at the first line of the wanted kind.
  // So the second call goes on where the first one ended.
  const follow = async (isForBanned: boolean, end: string) => {
    const buckets = await device.getAll<{ name: string; after: string }>(
      "select name, cast(last_op as text) as after from ps_buckets where name <> '$local'",
    );
    const given = { ...token, isForBanned };
    for await (const line of syncLines(server.services, given, { buckets }, new AbortController().signal)) {
      await control('line_binary', toBson(line));
      if (end in line) return;
    }
  };
  await follow(true, 'checkpoint_complete');
  // During the ban the device learns of it and gets none of the clinic's rows, though its stream
  // is complete.
  expect([await count(banned), await count('chairs')]).toEqual([1, 0]);

  server.services.store.transaction(() => server.services.rows.remove('user_bans', 'ban'));
  await control('stop', null);
  await control('start', '{}');
  await control('connection', 'established');
  // Stops at the first partial checkpoint, long before everything has come. By then the ban must
  // be gone and the chairs usable.
  await follow(false, 'partial_checkpoint_complete');
  expect([await count(banned), await count('chairs')]).toEqual([0, 6000]);
  await close();
});

it('lets a new device work before the pictures come, and brings them in parts, the newest first', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  write('patient_profiles', { id: 'photographed', organization_id: organizationId });
  write('patient_appointments', {
    id: 'photographed visit',
    patient_profile_id: 'photographed',
    starts_at: '2020-03-01T09:00:00Z',
  });
  // Saved from the oldest to the newest, the reverse of the order in which they must arrive. The
  // order of saving can't produce the expected result by chance.
  const months = ['2025-11', '2025-12', '2026-01', '2026-02'];
  const picture = { patient_profile_id: 'photographed', thumbnail_base64: 'A'.repeat(8000) };
  // 700 pictures of 8000 characters make more than five megabytes a month.
  for (const month of months) write('patient_documents', ...many(700, { ...picture, created_at: `${month}-05` }));

  const { device, control, token, close } = await openEngine(members.rana);
  const shown: object[] = [];
  for await (const line of syncLines(server.services, token, { client_id: 'new' }, new AbortController().signal)) {
    await control('line_binary', toBson(line));
    if (!('partial_checkpoint_complete' in line || 'checkpoint_complete' in line)) continue;
    // The oldest month on the device shows how far back the pictures reach; it is null while there
    // are none.
    const now = await device.get<object>(
      `select (select count(*) from patient_appointments) as visits,
        (select substr(min(created_at), 1, 7) from patient_documents) as pictures_since`,
    );
    // Several checkpoints may leave both values as they were. Only changes are noted, so the list
    // doesn't depend on how many there are.
    if (JSON.stringify(now) !== JSON.stringify(shown.at(-1))) shown.push(now);
    if ('checkpoint_complete' in line) break;
  }
  // First the device works without the visit of 2020, then with it, and only then do the pictures
  // reach back month by month.
  expect(shown).toEqual([
    { visits: 0, pictures_since: null },
    { visits: 1, pictures_since: null },
    { visits: 1, pictures_since: '2026-02' },
    { visits: 1, pictures_since: '2026-01' },
    { visits: 1, pictures_since: '2025-12' },
    { visits: 1, pictures_since: '2025-11' },
  ]);
  await close();
});

it('leaves rows in the buckets of an older version, and moves each when it changes', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  write('patient_profiles', { id: 'owner of pictures', organization_id: organizationId });
  const picture = { patient_profile_id: 'owner of pictures', created_at: '2025-12-05T09:00:00Z' };
  const ids = ['first picture', 'second picture'];
  write('patient_documents', ...ids.map((id) => ({ id, ...picture })));
  const { store } = server.services;
  const undated = { scope: organizationId, audience: 'patients.view', priority: 3, year: null };
  store.transaction(() => {
    // Puts both pictures into a bucket without a year, with `{}` as their content. This content
    // later tells an untouched row from one that was written anew.
    for (const id of ids) syncLogOf(store).put('patient_documents', id, [{ ...undated, data: '{}' }]);
  });
  const device = await makeDevice(members.rana);
  await device.sync();

  write('patient_documents', { id: 'first picture', name: 'بانوراما', ...picture });
  await device.sync();
  // Compared as a set, because a move can bring the same id more than once: out of one bucket and
  // into another.
  expect(new Set(device.received)).toEqual(new Set(['first picture']));
  expect(device.rows().get('first picture')).toContain('بانوراما');
  // Still the content from the old bucket, so its neighbour's move has not touched it.
  expect(device.rows().get('second picture')).toBe('{}');
});

it('brings a device anew what it has in buckets that were not read, and hides nothing meanwhile', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  const remove = (id: string) =>
    server.services.store.transaction(() => server.services.rows.remove('patient_profiles', id));
  write('patient_profiles', { id: 'kept', ...own }, { id: 'removed', ...own }, { id: 'removed later', ...own });
  remove('removed');
  // Enough rows that the second download has a middle, in which something could be missing.
  write('chairs', ...many(6000, own));
  const { device, control, token, close } = await openEngine(members.rana);
  const seen = new Set<string>();
  const follow = async (request: StreamRequest) => {
    for await (const line of syncLines(server.services, token, request, new AbortController().signal)) {
      await control('line_binary', toBson(line));
      // Looks after every line, not only at checkpoints, so even a short gap would add a list to
      // `seen`.
      const patients = await device.getAll<{ id: string }>('select id from patient_profiles order by id');
      seen.add(patients.map(({ id }) => id).join());
      if ('checkpoint_complete' in line) return;
    }
  };
  await follow({});
  await control('stop', null);
  await control('start', '{}');
  await control('connection', 'established');
  // Leaves out the buckets with the patients. Together with `hasMore` this is the request of a
  // device that has more buckets than were read.
  const buckets = await device.getAll<{ name: string; after: string }>(
    "select name, cast(last_op as text) as after from ps_buckets where name <> '$local' and name not like '%/patients.view/%'",
  );
  seen.clear();
  // Both changes happen between the two streams. The device can't name the bucket they are in, yet
  // it has to lose one row and gain the other.
  remove('removed later');
  write('patient_profiles', { id: 'new', ...own });
  await follow({ buckets, hasMore: true });
  // Two states and nothing between them: no empty list, no mixture, and no return of the patient
  // who was removed before the first download.
  expect([...seen]).toEqual(['kept,removed later', 'kept,new']);
  await close();
});

it('never shows a removed row beside the one that replaced it', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  write('member_blocked_times', { id: 'payment', ...own });
  write('form_templates', { id: 'late', ...own });
  const { device, control, token, close } = await openEngine(members.rana);
  const ended = new AbortController();
  const seen = new Set<string>();
  for await (const line of syncLines(server.services, token, { client_id: 'new' }, ended.signal)) {
    await control('line_binary', toBson(line));
    const rows = await device.getAll<{ id: string }>('select id from member_blocked_times order by id');
    // Rows that show together are joined into one entry, so a mixture would appear as `credit and
    // payment`. An empty table, as before the first rows, adds nothing.
    if (rows.length > 0) seen.add(rows.map(({ id }) => id).join(' and '));
    if (!('checkpoint_complete' in line)) continue;
    if (seen.has('credit')) ended.abort();
    else {
      // Removal and replacement are one transaction, so no checkpoint should part them.
      server.services.store.transaction(() => {
        server.services.rows.remove('member_blocked_times', 'payment');
        write('member_blocked_times', { id: 'credit', ...own });
      });
    }
  }
  expect([...seen]).toEqual(['payment', 'credit']);
  await close();
});

it('shows a clinic that somebody joins before all of it has come, whatever was deleted there', async () => {
  const { members } = await server.makeClinic({ rana: ['owner'] });
  const other = await server.makeClinic({ samer: ['owner'] });
  const own = { organization_id: other.organizationId };
  write('chairs', { id: 'gone', ...own }, ...many(6000, own));
  // Leaves a removal in the log of the clinic, for a row that the joining device has not had.
  server.services.store.transaction(() => server.services.rows.remove('chairs', 'gone'));
  write('form_templates', { id: 'late', ...own });

  const { token, close } = await openEngine(members.rana);
  const shown: string[] = [];
  // Only the token of the engine is used here. The kinds of line tell enough, so they are not
  // applied.
  for await (const line of syncLines(server.services, token, {}, new AbortController().signal)) {
    const [kind = ''] = Object.keys(line);
    if (kind === 'partial_checkpoint_complete') shown.push(kind);
    if (kind !== 'checkpoint_complete') continue;
    if (shown.includes(kind)) break;
    // At the first complete checkpoint the list starts again with just that entry, and the user
    // joins. Partial ones noted after it belong to the new clinic, and the next complete one ends
    // the loop.
    shown.splice(0, shown.length, kind);
    write('user_organization_associations', { ...own, user_id: members.rana.userId, roles: '["owner"]' });
  }
  expect(shown).toContain('partial_checkpoint_complete');
  await close();
});

it('lets a device save between the parts of an import, and confirms its own saves only with all of them', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  const { device, control, session, token, close } = await openEngine(members.rana);
  const ended = new AbortController();
  const counts: number[] = [];
  const confirmed: boolean[] = [];
  let saved: number | undefined;
  for await (const line of syncLines(server.services, token, { client_id: 'new' }, ended.signal)) {
    await control('line_binary', toBson(line));
    if ('checkpoint_diff' in line) {
      const { write_checkpoint } = line.checkpoint_diff as { write_checkpoint: string };
      // Before the import `saved` is undefined, which equals no number. Afterwards it is true only
      // for the line that confirms the device's own saves.
      confirmed.push(Number(write_checkpoint) === saved);
    }
    if (!('checkpoint_complete' in line)) continue;
    counts.push((await device.get<{ n: number }>('select count(*) as n from chairs')).n);
    // The first complete checkpoint has no chairs yet. The import and the confirmation follow at
    // once, so the confirmation already waits when the first part is sent.
    if (counts.length === 1) {
      write('chairs', ...many(15_000, own));
      saved = checkpointsOf(server.services.store).confirmUploads(session.userId, 'new');
    }
    if (counts.at(-1) === 15_000) ended.abort();
  }
  // The growth from one complete checkpoint to the next. By the rule in `stepTowards`, 15,000
  // operations come as 4001, 4001 and 6998: what is left after two steps is less than 8000 and is
  // not divided again.
  const parts = counts.slice(1).map((count, index) => count - (counts[index] ?? 0));
  expect(Math.max(...parts)).toBeLessThan(8000);
  // Expects one diff for each part and the confirmation with the last alone. Confirmed earlier,
  // the device could lose sight of saves whose rows are still to come.
  expect(confirmed).toEqual(parts.map((_, index) => index === parts.length - 1));
  await close();
});

/** The device of an assistant whose clinic has 6,000 patients. */
const openAssistant = async () => {
  const { organizationId, members } = await server.makeClinic({ huda: ['assistant'] });
  const own = { organization_id: organizationId };
  write('patient_profiles', ...many(6000, own));
  /** To be called in a transaction. */
  const setRight = (on: string, action: string, effect: string) =>
    applyChange(server.services, null, {
      table: 'permission_overrides',
      id: `${organizationId}${on}`,
      row: { ...own, user_id: members.huda.userId, on, action, effect },
    });
  return { own, setRight, ...(await openEngine(members.huda)) };
};

it('tells of withdrawn and of new rights before the many rows that go and come with them', async () => {
  const { services } = server;
  const { own, setRight, device, control, token, close } = await openAssistant();
  // Takes rights and rows in one query, so they belong to the same moment. `isAllThere` tells a
  // complete checkpoint from a partial one.
  const look = () =>
    device.get<{ patients: number; mayView: number; isNew: number; isAllThere: number }>(
      `select (select count(*) from patient_profiles) as patients,
        exists (select 1 from resolved_permissions where resource = 'patients' and action = 'view') as mayView,
        exists (select 1 from resolved_permissions where resource = 'insights') as isNew,
        (select min(priority) = 2147483647 from ps_sync_state) as isAllThere`,
    );
  const ended = new AbortController();
  const steps: Awaited<ReturnType<typeof look>>[] = [];
  for await (const line of syncLines(services, token, { client_id: 'new' }, ended.signal)) {
    await control('line_binary', toBson(line));
    // The partial checkpoints of the first download are passed over. Counting starts when the
    // device has everything.
    const isShown = 'checkpoint_complete' in line || (steps.length > 0 && 'partial_checkpoint_complete' in line);
    if (!isShown) continue;
    steps.push(await look());
    // Colleagues go on working meanwhile.
    if (steps.length === 1 || steps.length === 4) write('chairs', own);
    // One right goes and another comes in the same transaction; the stream has to tell of them in
    // two steps.
    if (steps.length === 1) {
      services.store.transaction(() => {
        setRight('patients', 'view', 'deny');
        setRight('insights', 'view', 'allow');
      });
    }
    // By now the patients have left the device, so the returning right has 6000 rows to bring
    // again.
    if (steps.length === 4) services.store.transaction(() => setRight('patients', 'view', 'allow'));
    if (steps.length > 5 && 'checkpoint_complete' in line) ended.abort();
  }
  // The withdrawn right goes first, with a complete checkpoint and the patients still there. Then
  // the new right comes with a partial one, and only the fourth step removes the rows. In the
  // fifth, viewing is allowed again before any patient is back.
  expect(steps.slice(0, 5)).toEqual([
    { patients: 6000, mayView: 1, isNew: 0, isAllThere: 1 },
    { patients: 6000, mayView: 0, isNew: 0, isAllThere: 1 },
    { patients: 6000, mayView: 0, isNew: 1, isAllThere: 0 },
    { patients: 0, mayView: 0, isNew: 1, isAllThere: 1 },
    { patients: 0, mayView: 1, isNew: 1, isAllThere: 0 },
  ]);
  expect(steps.at(-1)).toEqual({ patients: 6000, mayView: 1, isNew: 1, isAllThere: 1 });
  // One chair was saved at the first step and one at the fourth. Both must arrive although the
  // checkpoints with the rights lie between.
  expect(await device.get('select count(*) as chairs from chairs')).toEqual({ chairs: 2 });
  await close();
});

it('brings what was saved just before a right was withdrawn, also when it is given back at once', async () => {
  const { services } = server;
  const { own, setRight, device, control, token, close } = await openAssistant();
  const counts: number[] = [];
  for await (const line of syncLines(services, token, { client_id: 'new' }, new AbortController().signal)) {
    await control('line_binary', toBson(line));
    if (!('checkpoint_complete' in line)) continue;
    counts.push((await device.get<{ count: number }>('select count(*) as count from patient_profiles')).count);
    if (counts.length === 1) {
      // Saved in a transaction of its own just before the withdrawal, so its operation is older
      // than that of the right.
      write('patient_profiles', own);
      services.store.transaction(() => setRight('patients', 'view', 'deny'));
    }
    // The second complete checkpoint is the one with the rights alone, so the right returns while
    // the device may still have its rows.
    if (counts.length === 2) services.store.transaction(() => setRight('patients', 'view', 'allow'));
    if (counts.length > 2 && counts.at(-1)) break;
  }
  // The 6000 and the one saved before the withdrawal. A device that skipped it as too old would
  // stay at 6000.
  expect(counts.at(-1)).toBe(6001);
  await close();
});

it('tidies a log that changes have filled, for devices that are away and in the middle of a download', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const own = { organization_id: organizationId };
  write('form_templates', { id: 'untouched', ...own }, { id: 'deleted', ...own });
  const change = (name: string) => write('form_templates', { id: 'changed', name, ...own });
  const wasAway = await makeDevice(members.rana);
  // This device now has the row that will be deleted, and a position in the log from before the
  // changes.
  await wasAway.sync();

  // Thousands of operations for a single row, of which just the last still matters.
  for (let count = 0; count < 2500; count++) change(`${count}`);
  const isDownloading = await makeDevice(members.rana);
  await isDownloading.sync(async ({ checkpoint }) => {
    // Acts when the checkpoint has been announced but none of its data has come. What was promised
    // must still add up after the log is tidied, which `sync` checks by the checksums.
    if (!checkpoint) return;
    server.services.store.transaction(() => server.services.rows.remove('form_templates', 'deleted'));
    change('last');
    await tidyLog(server.services.store);
  });
  await wasAway.sync();

  for (const { rows } of [isDownloading, wasAway]) {
    expect(JSON.parse(rows().get('changed') ?? '')).toMatchObject({ name: 'last' });
    // Both devices must end with equally many rows, whichever way they took through the log.
    expect(rows()).toHaveProperty('size', wasAway.rows().size);
    expect([...rows().keys()]).not.toContain('deleted');
    expect([...rows().keys()]).toContain('untouched');
  }
  // Without tidying, this device would have received the 2500 changes one by one.
  expect(isDownloading.received.length).toBeLessThan(500);
});

it("makes last year's appointments wait at New Year, without sending them again", async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  write('patient_profiles', { id: 'patient', organization_id: organizationId });
  write('patient_appointments', { id: 'visit', patient_profile_id: 'patient', starts_at: '2030-12-31T08:00:00.000Z' });
  const device = await makeDevice(members.rana);
  // Counts buckets, not rows: those with the priority of the last stage.
  const countWaiting = () => device.priorities().filter((priority) => priority === lastStageOf(3)).length;
  try {
    // Only the date is faked, so that timers in the server and the stream go on.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2030-12-31T12:00:00Z') });
    await device.sync();
    // Other buckets may have this priority already, so the test compares with this number instead
    // of expecting 1.
    const waited = countWaiting();
    vi.setSystemTime(new Date('2031-01-01T12:00:00Z'));
    await device.sync();
    // The visit's bucket gets another priority while its content stays valid. Nothing is
    // downloaded, and one bucket more waits.
    expect(device.received).toEqual([]);
    expect(countWaiting()).toBe(waited + 1);
  } finally {
    // The clock is shared by the tests that follow, so it is set right even if this one fails.
    vi.useRealTimers();
  }
});

it('keeps no made-up names for a client that asks and then takes nothing', async () => {
  setFlagsFromString('--expose-gc');
  const collect: () => void = runInNewContext('gc');
  const measure = () => {
    // Collects first, so that the difference shows what is still held and not what merely waits to
    // be collected.
    collect();
    return process.memoryUsage().heapUsed / 1_000_000;
  };
  const { members } = await server.makeClinic({ rana: ['owner'] });
  const session = await server.services.accounts.verifyAccessToken(await members.rana.accessToken());
  if (!session) throw new Error('No session');
  const token = { ...session, isForBanned: false, expiresAt: Number.POSITIVE_INFINITY };
  const open = async () => {
    // Goes to `syncLines` directly, past the limit of `readStreamRequest`, with ten times as many
    // names as that would let through.
    const buckets = Array.from({ length: 100_000 }, (_, index) => ({ name: `no bucket ${index}`, after: '0' }));
    const lines = syncLines(server.services, token, { buckets }, new AbortController().signal);
    // Runs the generator up to its first line and leaves it there. Whatever it still refers to
    // stays in memory as long as the client takes nothing.
    await lines.next();
    return lines;
  };

  const before = measure();
  const streams: Awaited<ReturnType<typeof open>>[] = [];
  for (let count = 0; count < 10; count++) streams.push(await open());
  // Ten streams were given a million names in all. 30 megabytes would be 30 bytes for each, too
  // little to keep them.
  expect(measure() - before).toBeLessThan(30);
  for (const lines of streams) await lines.return(undefined);
});
