/*
 * Runs real PowerSync clients, plain fetches and bare sockets against a test server, and checks
 * which rows reach whom, when they go again, and what the streams cost in memory and connections.
 * One server and one folder of device databases serve the whole run, so tests make their own
 * clinics and people. A typical test writes through the server's services in a transaction, then
 * polls a device's local database, because changes arrive some time after the save. Devices gather
 * in a shared set that is closed at the end, and their checksum complaints in a shared list that
 * is checked after each test.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { createServer, IncomingMessage, ServerResponse } from 'node:http';
import { type AddressInfo, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { column, PowerSyncDatabase, Schema, SyncStreamConnectionMethod, Table } from '@powersync/node';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { makeAccessTokens } from '../auth/accessTokens.ts';
import type { ReceivedRequest } from '../http/receiveBody.ts';
import { makeStrangersLast } from '../http/strangersLast.ts';
import { setPlatformRoles } from '../operators/platformGrants.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import { makeServices } from '../services.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { tidyLog } from './stream/tidyLog.ts';
import { makeSyncStream } from './syncStream.ts';

/**
 * The columns that devices can query locally. The code of an invitation is declared although it
 * should never arrive: if it did, a query would show it, where it now finds null.
 */
const schema = new Schema({
  member_work_schedules: new Table({ organization_association_id: column.text, user_id: column.text }),
  user_organization_invites: new Table({ invited_name: column.text, code: column.text }),
  external_calendar_events: new Table({ starts_at: column.text }),
  user_bans: new Table({ user_id: column.text }),
  patient_profiles: new Table({ organization_id: column.text, first_name: column.text }),
  treatments: new Table({
    patient_profile_id: column.text,
    assigned_organization_member_id: column.text,
    notes: column.text,
    amount: column.real,
  }),
  transactions: new Table({ organization_id: column.text, kind: column.text, amount: column.real }),
  organizations: new Table({ name: column.text, banned_at: column.text }),
  user_profiles: new Table({ first_name: column.text }),
  resolved_permissions: new Table({ organization_id: column.text }),
  resolved_platform_permissions: new Table({ resource: column.text }),
});

let server: TestServer;
/**
 * Holds the database file of each device, and the copy of the server's database that one test puts
 * back.
 */
let folder: string;
/**
 * Filled by openDevice before the first sync, so that a device whose sync never succeeds is closed
 * at the end as well.
 */
const devices = new Set<PowerSyncDatabase>();
/** A device whose sums differ from the server's loads everything again, so that its rows alone show nothing. */
const mismatches: string[] = [];

beforeAll(async () => {
  server = await startTestServer();
  folder = mkdtempSync(join(tmpdir(), 'devices-'));
});
// The order matters: devices go first, as they would otherwise keep trying to reach a stopped
// server and still have their files open while the folder is deleted.
afterAll(async () => {
  await Promise.all([...devices].map((device) => device.close()));
  await server.stop();
  rmSync(folder, { recursive: true });
});

// The list is never emptied, so one mismatch fails the test in which it turns up and those after
// it. Devices stay connected until the end, so it may come from a device of an earlier test.
afterEach(() => expect(mismatches).toEqual([]));

/**
 * Resolves once a first complete sync has been applied, so callers may read right away what was
 * saved before the call. What is saved later has to be waited for.
 */
const openDevice = async (
  member: TestPerson,
  connectionMethod = SyncStreamConnectionMethod.WEB_SOCKET,
  endpoint = server.url,
) => {
  const device = new PowerSyncDatabase({
    schema,
    // Refused tokens and lost lines are what is tried here; "… due to local data" only waits for an upload.
    logger: {
      // The comma in the pattern leaves out the harmless message, which goes on with "due to"
      // instead. What matches is kept for the check after each test, and other messages are
      // dropped.
      log: ({ message }) => void (/^Could not apply .*checkpoint, /.test(message) && mismatches.push(message)),
    },
    database: { dbFilename: `${randomUUID()}.db`, dbLocation: folder },
  });
  devices.add(device);
  // Not awaited, because the first sync is what counts here; the client goes on trying by itself
  // when a connection fails.
  void connect(device, member, endpoint, connectionMethod);
  await device.waitForFirstSync();
  return device;
};

/**
 * Also used to connect a device again, to the same server or another. The retry delay of 100 ms
 * lets a device that lost its stream return well within the second that `vi.waitFor` allows by
 * default.
 */
const connect = (
  device: PowerSyncDatabase,
  { api: { powersync } }: TestPerson,
  endpoint: string,
  connectionMethod = SyncStreamConnectionMethod.WEB_SOCKET,
) =>
  device.connect(
    {
      // The client calls this when it needs a token. The ordinary one is tried first, then the one
      // for banned users, so a device whose user is banned in the middle of a test changes over by
      // itself.
      fetchCredentials: async () => ({
        endpoint,
        ...(await powersync.credentials.mutate().catch((error) =>
          powersync.bannedCredentials.mutate().catch(() => {
            // If both are refused, the first refusal is the one that tells why; the second would
            // only say that there is no ban.
            throw error;
          }),
        )),
      }),
      // Takes one transaction off the device's queue without sending it anywhere. To the device
      // its writes look uploaded, while the server never gets them, which is how tests make a
      // rejected row. With an empty queue nothing happens.
      uploadData: async (database) => (await database.getNextCrudTransaction())?.complete(),
    },
    { connectionMethod, retryDelayMs: 100, crudUploadThrottleMs: 10 },
  );

/**
 * Sorts by the shown column itself, so that expectations don't depend on the order of arrival.
 * Digits and Latin letters come before Arabic ones: '1500' stands before 'بلا تغيير'. A column
 * without a value gives null, despite the type.
 */
const names = async (device: PowerSyncDatabase, table = 'patient_profiles', shown = 'first_name') =>
  (await device.getAll<Record<string, string>>(`select ${shown} from ${table} order by 1`)).map((row) => row[shown]);

/**
 * Looks the services up at each call, as some tests call it again after a restart. The returned id
 * serves to change or remove the patient later.
 */
const addPatient = (organizationId: string, first_name: string) => {
  const id = randomUUID();
  const { store, rows } = server.services;
  store.transaction(() => rows.write('patient_profiles', { id, organization_id: organizationId, first_name }));
  return id;
};

// Both transports have to behave alike, so the same tests run over each; the first value of a pair
// is only for the title.
describe.each([
  ['WebSocket', SyncStreamConnectionMethod.WEB_SOCKET],
  ['HTTP', SyncStreamConnectionMethod.HTTP],
])('over %s a device', (_, method) => {
  it('gets its clinic, every change to it, and nothing of another clinic', async () => {
    const clinic = await server.makeClinic({ rana: ['owner'] });
    const other = await server.makeClinic({ sami: ['owner'] });
    // Both patients are saved before the device connects, so the first sync would already bring
    // the stranger if it could.
    const id = addPatient(clinic.organizationId, 'ليان');
    addPatient(other.organizationId, 'غريب');
    const device = await openDevice(clinic.members.rana, method);
    expect(await names(device)).toEqual(['ليان']);

    // Too long for one message, also when it is packed.
    const long = `محمّد ${randomBytes(200_000).toString('base64')}`;
    // 200,000 random bytes become 266,668 characters of base64. Packing wins back little more than
    // what base64 added, so about 200,000 bytes remain.
    addPatient(clinic.organizationId, long);
    await vi.waitFor(async () => expect(await names(device)).toEqual(['ليان', long]));

    // The removal has to arrive as an operation of its own, and must leave the long row alone.
    const { store, rows } = server.services;
    store.transaction(() => rows.remove('patient_profiles', id));
    await vi.waitFor(async () => expect(await names(device)).toEqual([long]));
  });

  it('drops a local row that the server did not take, once the upload is confirmed', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const device = await openDevice(members.rana, method);
    await device.execute('insert into patient_profiles (id, first_name) values (uuid(), ?)', ['مرفوض']);
    // The row shows until the server confirms the upload. The confirmed state doesn't contain it,
    // so the device puts the server's rows in its place.
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    // A row that comes afterwards proves that the dropped one doesn't hold up the stream.
    addPatient(organizationId, 'مقبول');
    await vi.waitFor(async () => expect(await names(device)).toEqual(['مقبول']));
  });
});

it('brings what another process has written, as the command for operators does, with the next save of anybody', async () => {
  const clinic = await server.makeClinic({ rana: ['owner'] });
  const other = await server.makeClinic({ sami: ['owner'] });
  const device = await openDevice(clinic.members.rana);
  // A second set of services on the same data directory stands in for the other process: what it
  // saves doesn't pass through the services of the running server.
  const { store, rows } = makeServices(server.dataDir, () => server.url);
  store.transaction(() =>
    rows.write('patient_profiles', { id: randomUUID(), organization_id: clinic.organizationId, first_name: 'ليان' }),
  );
  store.close();
  // This save goes through the server's own services and belongs to a clinic that the device must
  // not see. It only gives the server the occasion to notice the earlier one.
  addPatient(other.organizationId, 'غريب');
  await vi.waitFor(async () => expect(await names(device)).toEqual(['ليان']));
});

describe('a member', () => {
  it('has the rows that the rights allow, and loses them with the right', async () => {
    const { organizationId, members } = await server.makeClinic({ lina: ['doctor'], omar: ['doctor'] });
    const { store, rows } = server.services;
    const patient = addPatient(organizationId, 'كريم');
    const treatment = randomUUID();
    // The given values come after the defaults, so a caller could also replace the organization.
    const pay = (values: object) =>
      rows.write('transactions', { id: randomUUID(), organization_id: organizationId, ...values });
    // Only the payment of 50 hangs on a treatment, which is Lina's. The 1000 belong to the
    // clinic's capital, so neither doctor may see them, and the expected lists would show it if
    // one did.
    store.transaction(() => {
      rows.write('treatments', {
        id: treatment,
        patient_profile_id: patient,
        assigned_organization_member_id: members.lina.memberId,
      });
      pay({ kind: 'paid_by_patient_to_organization', treatment_id: treatment, amount: 50 });
      pay({ kind: 'added_to_organization_capital', amount: 1000 });
    });
    const lina = await openDevice(members.lina);
    const omar = await openDevice(members.omar);
    expect(await names(lina, 'transactions', 'amount')).toEqual([50]);
    // An empty list means something without waiting, because the first sync of this device is
    // complete.
    expect(await names(omar, 'transactions', 'amount')).toEqual([]);

    // The treatment changes hands, and its payment goes with it.
    store.transaction(() =>
      rows.write('treatments', {
        id: treatment,
        patient_profile_id: patient,
        assigned_organization_member_id: members.omar.memberId,
      }),
    );
    // The transaction row itself was not written again. Only its treatment was, so the server has
    // to work out that the payment now belongs with somebody else's rows.
    await vi.waitFor(async () => expect(await names(omar, 'transactions', 'amount')).toEqual([50]));
    await vi.waitFor(async () => expect(await names(lina, 'transactions', 'amount')).toEqual([]));

    // The override alone is only a wish; resolveRights works out the rights that follow from it.
    // One transaction saves both together.
    store.transaction(() => {
      const deny = { user_id: members.omar.userId, organization_id: organizationId, effect: 'deny' };
      rows.write('permission_overrides', { id: randomUUID(), ...deny, on: 'patients', action: 'view' });
      resolveRights(rows, members.omar.userId, organizationId);
    });
    await vi.waitFor(async () => expect(await names(omar)).toEqual([]));
    // The denial names Omar alone, so his colleague must still have the patient.
    expect(await names(lina)).toEqual(['كريم']);
  });

  it('gains a clinic and loses it again while the stream stays open', async () => {
    const first = await server.makeClinic({ lina: ['doctor'] });
    const second = await server.makeClinic({ rana: ['owner'] });
    // This id is used for a payment as well, further down. They are in different tables, so they
    // don't collide, and one constant serves both expectations.
    const patient = addPatient(second.organizationId, 'نور');
    const { lina } = first.members;
    const device = await openDevice(lina);
    const { store, rows } = server.services;
    const paid = { kind: 'added_to_organization_capital', paid_at: '2020-03-01T09:00:00.000Z' };
    store.transaction(() =>
      rows.write('transactions', { id: patient, organization_id: second.organizationId, ...paid }),
    );
    // Devices tell by this table of the engine's whether what they lack is still to come.
    await device.execute('create table stages (is_last, patients, payments)');
    // Whenever the engine notes a finished stage, this writes down how many patients and payments
    // are there at that moment. A stage counts as the last if it has the priority 2147483647 and
    // no row with a lower number is left beside it.
    await device.execute(`
      create trigger note_stage after insert on ps_sync_state begin
        insert into stages values (
          new.priority = 2147483647 and not exists (select 1 from ps_sync_state where priority < new.priority),
          (select count(*) from ps_data__patient_profiles), (select count(*) from ps_data__transactions)
        );
      end
    `);
    // The id stays the same for both calls of `join`, so the second one changes the membership
    // instead of adding another.
    const membership = { id: randomUUID(), user_id: lina.userId, organization_id: second.organizationId };
    const join = (values: object) =>
      store.transaction(() => {
        // The given values come last, so `disabled_at` is added to the same membership. The rights
        // are worked out again in the same transaction, whether it begins or ends.
        rows.write('user_organization_associations', { ...membership, roles: '["admin"]', ...values });
        resolveRights(rows, lina.userId, second.organizationId);
      });

    join({});
    await vi.waitFor(async () => expect(await names(device)).toEqual(['نور']));
    // Her own clinic and the new one. No waiting is needed, as the clinic must be there by the
    // time its patients are.
    expect(await names(device, 'organizations', 'id')).toHaveLength(2);
    await vi.waitFor(async () => expect(await names(device, 'transactions', 'id')).toEqual([patient]));
    // Patients are there one stage before the payments, and that stage must not pass for the last:
    // first 0, 1, 0, then 1, 1, 1. Stages without patients are left out, and repeated ones count
    // once.
    expect(await device.getAll('select distinct * from stages where patients > 0')).toEqual([
      { is_last: 0, patients: 1, payments: 0 },
      { is_last: 1, patients: 1, payments: 1 },
    ]);
    // Only what came with the second clinic may go; the stream was never closed, so this has to
    // arrive as a change.
    join({ disabled_at: new Date().toISOString() });
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    expect(await names(device, 'organizations', 'id')).toEqual([first.organizationId]);
  });

  it('knows the names of colleagues who have left, whose work stays', async () => {
    const { members } = await server.makeClinic({ lina: ['doctor'], omar: ['owner'] });
    const { store, rows } = server.services;
    const { userId, memberId } = members.lina;
    const profile = { id: randomUUID(), user_id: userId, first_name: 'لينا' };
    store.transaction(() => rows.write('user_profiles', profile));
    const omar = await openDevice(members.omar);
    // The name changes in the same transaction that ends the membership. Omar therefore gets the
    // new name only if the profiles of those who have left are still sent, and not because an old
    // copy stayed on his device.
    store.transaction(() => {
      // The membership is read first and written back with all its fields, so that nothing but the
      // end date differs.
      const membership = rows.read('user_organization_associations', memberId);
      rows.write('user_organization_associations', {
        ...membership,
        id: memberId,
        disabled_at: '2026-05-01T10:00:00Z',
      });
      rows.write('user_profiles', { ...profile, first_name: 'لينا عيسى' });
    });
    // Other profiles may be on the device too, so only this name is looked for.
    await vi.waitFor(async () => expect(await names(omar, 'user_profiles')).toContain('لينا عيسى'));
  });

  it('sees when colleagues are busy, unless they keep their calendar to themselves', async () => {
    const { members } = await server.makeClinic({ lina: ['doctor'], omar: ['doctor'] });
    const { store, rows } = server.services;
    const own = { user_id: members.lina.userId };
    const calendar = randomUUID();
    // The first call creates the calendar, later ones change its visibility. The event refers to
    // it by id and is not written again, so a change here has to move a row of another table.
    const share = (visibility: string) =>
      store.transaction(() => rows.write('user_external_calendars', { id: calendar, ...own, visibility }));
    const event = { id: randomUUID(), ...own, user_external_calendar_id: calendar, starts_at: '2026-05-01T10:00:00Z' };
    // Saved before its calendar exists; the call below adds the calendar before a device connects.
    store.transaction(() => rows.write('external_calendar_events', event));
    share('team');

    const [lina, omar] = [await openDevice(members.lina), await openDevice(members.omar)];
    const times = (device: PowerSyncDatabase) => names(device, 'external_calendar_events', 'starts_at');
    expect(await times(omar)).toEqual([event.starts_at]);
    share('private');
    await vi.waitFor(async () => expect(await times(omar)).toEqual([]));
    // Keeping the calendar private hides it from colleagues, not from its owner's own device.
    expect(await times(lina)).toEqual([event.starts_at]);
  });

  it('sees when colleagues work in other clinics, unless they keep it to themselves', async () => {
    const { members, organizationId } = await server.makeClinic({ lina: ['doctor'], omar: ['doctor'] });
    const other = await server.makeClinic({ rana: ['owner'] });
    const { store, rows } = server.services;
    const own = { user_id: members.lina.userId };
    const elsewhere = randomUUID();
    // Before the first call there is no such row, so the first expectations hold for somebody who
    // has chosen nothing: the hours are shared.
    const share = (enabled: number) =>
      store.transaction(() => rows.write('member_availability_sharing', { id: organizationId, ...own, enabled }));
    store.transaction(() => {
      rows.write('user_organization_associations', { id: elsewhere, ...own, organization_id: other.organizationId });
      rows.write('member_work_schedules', { id: randomUUID(), ...own, organization_association_id: elsewhere });
    });

    const [lina, omar] = [await openDevice(members.lina), await openDevice(members.omar)];
    const hours = (device: PowerSyncDatabase) => names(device, 'member_work_schedules', 'organization_association_id');
    // A colleague gets the row, but with null for the membership: it tells when she works, and not
    // where. Her own device has the real id.
    expect(await hours(omar)).toEqual([null]);
    expect(await hours(lina)).toEqual([elsewhere]);
    share(0);
    await vi.waitFor(async () => expect(await hours(omar)).toEqual([]));
    share(1);
    // Sharing again brings back the same row, and again without the place.
    await vi.waitFor(async () => expect(await hours(omar)).toEqual([null]));
    expect(await hours(lina)).toEqual([elsewhere]);
  });

  it('never gets the code of an invitation', async () => {
    const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
    const { store, rows } = server.services;
    const invite = { id: randomUUID(), organization_id: organizationId, invited_name: 'هالة', code: '123456' };
    store.transaction(() => rows.write('user_organization_invites', invite));
    const device = await openDevice(members.rana);
    // The owner does get the invitation and the invited name, so it is the code alone that is held
    // back.
    expect(await device.getAll('select invited_name, code from user_organization_invites')).toEqual([
      { invited_name: 'هالة', code: null },
    ]);
  });

  it('whose session was ended gets nothing more', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const device = await openDevice(members.rana);
    server.services.accounts.endSessions(members.rana.userId);
    // The patient may be added only after the stream has closed; sooner, it could still go out
    // over the open one.
    await vi.waitFor(() => expect(device.currentStatus.connected).toBe(false));
    addPatient(organizationId, 'بعد الخروج');
    await expect(names(device)).resolves.toEqual([]);
  });

  it('asks at once why its session was ended, however long it waits after a lost connection', async () => {
    const { members } = await server.makeClinic({ rana: ['owner'] });
    const device = await openDevice(members.rana);
    const { token } = await members.rana.api.powersync.credentials.mutate();
    // Always gives the same token, in place of the usual connector, so that the calls can be
    // counted.
    const fetchCredentials = vi.fn(async () => ({ endpoint: server.url, token }));
    const connectionMethod = SyncStreamConnectionMethod.WEB_SOCKET;
    // Connecting again replaces the earlier connection. With a minute between retries, the
    // ordinary retry can't be what calls for credentials within the second that the test waits.
    await device.connect({ fetchCredentials, uploadData: async () => {} }, { connectionMethod, retryDelayMs: 60_000 });
    await vi.waitFor(() => expect(device.currentStatus.connected).toBe(true));
    // Forgets the call that was needed to connect, so that only one caused by the ended session
    // counts.
    fetchCredentials.mockClear();
    server.services.accounts.endSessions(members.rana.userId);
    await vi.waitFor(() => expect(fetchCredentials).toHaveBeenCalled());
  });

  it('who is banned learns of it, though the sessions are ended, and keeps nothing else', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    addPatient(organizationId, 'سلمى');
    const device = await openDevice(members.rana);
    const { store, rows, accounts } = server.services;
    // Ending the sessions makes the ordinary token worthless, so the ban can only arrive over a
    // stream opened with the token for banned users, which doesn't depend on a session.
    store.transaction(() => {
      rows.write('user_bans', { id: randomUUID(), user_id: members.rana.userId });
      accounts.endSessions(members.rana.userId);
    });
    await vi.waitFor(async () => expect(await names(device, 'user_bans', 'user_id')).toEqual([members.rana.userId]));
    // Waited for separately, as the ban may show before the other rows are gone.
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    expect(await names(device, 'organizations', 'id')).toEqual([]);
  });

  it('of a banned clinic still sees the clinic, and that it is banned', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    addPatient(organizationId, 'سلمى');
    const device = await openDevice(members.rana);
    const { store, rows } = server.services;
    const banned_at = new Date().toISOString();
    // Nobody's membership or rights are touched here; the ban on the clinic is enough to take its
    // patients away.
    store.transaction(() => rows.write('organizations', { id: organizationId, name: 'عيادة الاختبار', banned_at }));
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    expect(await names(device, 'organizations', 'banned_at')).toEqual([banned_at]);
  });
});

it('brings a clinic that its user opens to an open page at once, with all that the owner may do there', async () => {
  const { members } = await server.makeClinic({ rana: ['assistant'] });
  const device = await openDevice(members.rana);
  // She is an assistant in her first clinic and opens this one herself, over the API and while her
  // stream is open, as the app would do it.
  const { organizationId } = await members.rana.api.organization.create.mutate({
    name: 'عيادة النور',
    country: 'SY',
    preferences: {
      primaryHexColor: null,
      numberingSystem: 'arab',
      currencyDisplayPreference: 'standard',
      hourCycle: 'h12',
      toothNumberingSystem: 'palmer',
    },
  });
  const own = { user_id: members.rana.userId, organization_id: organizationId };
  // Counted on the server, so the test needn't know how many rights an owner has. The lower bound
  // below keeps it honest: if no rights were given, 0 would equal 0.
  const granted = server.services.rows.find('resolved_permissions', own).length;
  expect(granted).toBeGreaterThan(50);
  const count = 'select count(*) as count from resolved_permissions where organization_id = ?';
  // The set-up waits for both. It takes a quarter of a second; a busy machine gets more.
  await vi.waitFor(
    async () => {
      expect(await names(device, 'organizations', 'name')).toContain('عيادة النور');
      expect(await device.get(count, [organizationId])).toEqual({ count: granted });
    },
    { timeout: 5000, interval: 10 },
  );
});

it('goes on where it was after the server was away, and takes over what a new server has', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  addPatient(organizationId, 'قبل');
  const device = await openDevice(members.rana);
  // The device isn't told to reconnect; it has to find the server again by itself and get what was
  // saved after the restart.
  await server.restart();
  addPatient(organizationId, 'بعد');
  await vi.waitFor(async () => expect(await names(device)).toEqual(['بعد', 'قبل']));

  // The new server knows nothing of the rows that the device has. These have to go, although no
  // removal was ever logged for them there.
  const newServer = await startTestServer();
  try {
    const clinic = await newServer.makeClinic({ rana: ['owner'] });
    // This keeps the local rows, so the new server meets a device that is already filled.
    await device.disconnect();
    await connect(device, clinic.members.rana, newServer.url);
    await vi.waitFor(async () => expect(await names(device, 'organizations', 'id')).toEqual([clinic.organizationId]));
    expect(await names(device)).toEqual([]);
  } finally {
    // The device disconnects first, or it would go on looking for the stopped server for the rest
    // of the run.
    await device.disconnect();
    await newServer.stop();
  }
});

it('shows what is new after the server lost the upload that it had confirmed to this device', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const device = await openDevice(members.rana);
  const file = join(server.dataDir, 'quorvelane.db');
  const copy = join(folder, 'copy.db');
  // Comes back only when the local row has gone, which means that the server has confirmed the
  // upload.
  const save = async () => {
    await device.execute('insert into patient_profiles (id, first_name) values (uuid(), ?)', ['مرفوض']);
    await vi.waitFor(async () => expect(await names(device)).toEqual([]), { timeout: 5000 });
  };
  await save();
  // The server is paused while its database file is copied, so that nobody writes to it meanwhile.
  await server.pause();
  cpSync(file, copy);
  await server.restart();
  // This confirmation comes after the copy was made. When the copy is put back, the server has
  // forgotten it, while the device still remembers the higher number.
  await save();
  await server.pause();
  cpSync(copy, file);
  await server.restart();
  // The device stops only once it has read that its upload isn't confirmed.
  for (const shown of [['أحمد'], ['أحمد', 'ليان']]) {
    // The newest name of each round is added, then both are expected. The second round proves that
    // the device keeps following, and didn't just load everything once.
    addPatient(organizationId, shown.at(-1) as string);
    await vi.waitFor(async () => expect(await names(device)).toEqual(shown), { timeout: 5000 });
  }
});

it('keeps its rows while the log behind them is tidied', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { store, rows } = server.services;
  // A living row older than the many changes. Tidying can only drop what stands before the first
  // living operation, so such a row has to be logged again at the end.
  addPatient(organizationId, 'بلا تغيير');
  const id = addPatient(organizationId, '0');
  // One device follows throughout. The other leaves before the changes, and later asks from a
  // place in the log that has been tidied away.
  const [connected, away] = [await openDevice(members.rana), await openDevice(members.rana)];
  await away.disconnect();
  // All of them change one row, so 1500 operations are logged and only the last still counts. That
  // exceeds twice the living ones plus 1000, from which on a log is worth tidying.
  store.transaction(() => {
    for (let count = 1; count <= 1500; count++) {
      rows.write('patient_profiles', { id, organization_id: organizationId, first_name: `${count}` });
    }
  });
  await vi.waitFor(async () => expect(await names(connected)).toEqual(['1500', 'بلا تغيير']));

  // Counts the operations of all buckets, not only of this clinic.
  const operations = () => Number(store.sqlite.prepare('select count(*) from sync_operations').pluck().get());
  const before = operations();
  await tidyLog(store);
  // Without this the test would also pass if tidying did nothing. The margin of 100 leaves room
  // for living rows and the operations that replace dead ones.
  expect(before - operations()).toBeGreaterThan(1400);
  addPatient(organizationId, 'جديد');
  void connect(away, members.rana, server.url);
  // Three cases: a device that saw each change, one that missed them and the tidying, and a new
  // one that knows only the tidied log. All must end with the same rows.
  for (const device of [connected, away, await openDevice(members.rana)]) {
    await vi.waitFor(async () => expect(await names(device)).toEqual(['1500', 'بلا تغيير', 'جديد']));
  }
});

describe('the stream', () => {
  it('confirms uploads with numbers that only rise', async () => {
    const { members } = await server.makeClinic({ rana: ['owner'] });
    const authorization = `Token ${(await members.rana.api.powersync.credentials.mutate()).token}`;
    // Without a number the server chooses the next one itself; with a number the device asks for
    // at least that one. Both ways share one count for each client id, here "phone".
    const confirm = async (wanted?: number) => {
      const answer = await (wanted === undefined
        ? fetch(`${server.url}/write-checkpoint2.json?client_id=phone`, { headers: { authorization } })
        : fetch(`${server.url}/sync/checkpoint-request`, {
            method: 'POST',
            headers: { authorization },
            body: JSON.stringify({ client_id: 'phone', checkpoint_request_id: String(wanted) }),
          }));
      return ((await answer.json()) as { data: object }).data;
    };
    const { write_checkpoint } = (await confirm()) as { write_checkpoint: string };
    const first = Number(write_checkpoint);
    // If the first number is 1, asking for 5 gives 5, asking for 3 still gives 5, and letting the
    // server choose then gives 6.
    expect(await confirm(first + 4)).toEqual({ checkpoint_request_id: String(first + 4) });
    expect(await confirm(first + 2)).toEqual({ checkpoint_request_id: String(first + 4) });
    expect(await confirm()).toEqual({ write_checkpoint: String(first + 5) });
  });

  it('answers pages of this machine only', async () => {
    // Asks as a browser does before a request from another origin. Without the header in the
    // answer, the browser keeps the page from reading it.
    const allowed = async (origin: string) =>
      (await fetch(`${server.url}/write-checkpoint2.json`, { method: 'OPTIONS', headers: { origin } })).headers.get(
        'access-control-allow-origin',
      );
    expect(await allowed('http://localhost:8081')).toBe('http://localhost:8081');
    expect(await allowed('https://example.com')).toBe(null);
  });

  // The shortest way to ask whether a token is accepted: this path needs no open stream, and the
  // status alone answers.
  const statusWith = async (token: string) =>
    (await fetch(`${server.url}/write-checkpoint2.json`, { headers: { authorization: `Token ${token}` } })).status;

  // The second client names gzip but gives it the weight 0, which means that it refuses it.
  // Looking for the word alone would pack the answer wrongly.
  it.each([
    ['gzip, deflate, br', 'gzip'],
    ['gzip;q=0, identity', null],
  ])('comes over HTTP to whom accepts %s packed as %s', async (accepted, packing) => {
    const { members } = await server.makeClinic({ rana: ['owner'] });
    const { token } = await members.rana.api.powersync.credentials.mutate();
    const headers = { authorization: `Token ${token}`, 'accept-encoding': accepted };
    const answer = await fetch(`${server.url}/sync/stream`, { method: 'POST', body: '{}', headers });
    expect(answer.headers.get('content-encoding')).toBe(packing);
    const lines: string[] = [];
    // What was packed wrongly, or has no proper end, throws here.
    for await (const text of answer.body?.pipeThrough(new TextDecoderStream()) ?? []) {
      lines.push(text);
      // A stream has no end of its own. Ending the session once everything has arrived makes the
      // server finish it, and with that the loop.
      if (text.includes('checkpoint_complete')) server.services.accounts.endSessions(members.rana.userId);
    }
    expect(lines[0]).toMatch(/^{"checkpoint":/);
    // The stream says goodbye properly: its last piece is a line of its own, which tells the
    // device to fetch a new token.
    expect(lines.at(-1)).toBe('{"token_expires_in":1}\n');
  });

  it('opens with its own tokens only', async () => {
    const { api, accessToken } = await server.makePerson();
    expect(await statusWith((await api.powersync.credentials.mutate()).token)).toBe(200);
    // The token that the API takes is genuine too, but it is not meant for the stream, so it
    // counts as none.
    expect(await statusWith(await accessToken())).toBe(401);
  });

  it('has tokens for banned users, which open it as long as the ban lasts', async () => {
    const { api, userId } = await server.makePerson();
    // Exactly one of the two kinds is to be had at a time: without a ban the ordinary one, with a
    // ban the other.
    await expect(api.powersync.bannedCredentials.mutate()).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
    const { rows, store } = server.services;
    const ban = { id: randomUUID(), user_id: userId };
    store.transaction(() => rows.write('user_bans', ban));
    await expect(api.powersync.credentials.mutate()).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
    const { token } = await api.powersync.bannedCredentials.mutate();
    expect(await statusWith(token)).toBe(200);
    store.transaction(() => rows.remove('user_bans', ban.id));
    // It is the same token as before. Whether the ban lasts is looked up at each request, and not
    // only when the token is made.
    expect(await statusWith(token)).toBe(401);
  });

  it('has no token for a session that owes its second factor', async () => {
    const { userId, accessToken } = await server.makePerson();
    const { accounts, store } = server.services;
    // The session is a real one, so that the refusal below can't come from an unknown session.
    const session = await accounts.verifyAccessToken(await accessToken());
    // Signed by hand, because this state is needed exactly: a second factor is switched on, but
    // the session has only reached the first level. The expiry is in seconds, one minute ahead.
    const owesCode = await makeAccessTokens(store).sign(
      {
        sub: userId,
        session_id: session?.sessionId ?? '',
        aal: 'aal1',
        amr: [],
        mfa_enabled: true,
        exp: Date.now() / 1000 + 60,
      },
      server.url,
    );
    // Asked over plain HTTP, since the person's own client would send its ordinary token. The
    // status 403 means that the token was understood and still isn't enough.
    for (const procedure of ['credentials', 'bannedCredentials']) {
      const answer = await fetch(`${server.url}/trpc/powersync.${procedure}`, {
        method: 'POST',
        headers: { authorization: `Bearer ${owesCode}`, 'content-type': 'application/json' },
      });
      expect(answer.status).toBe(403);
    }
  });
});

it('leaves no price on a device whose user may not see it, also when that changes', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['doctor'], sami: ['doctor'] });
  const { store, rows } = server.services;
  const work = { id: randomUUID(), patient_profile_id: addPatient(organizationId, 'ليان'), notes: 'تاج' };
  // Values that hardly occur elsewhere, so that they can be searched for in everything a device
  // has stored.
  const price = { amount: 31415, currency: 'EUR', assigned_organization_member_profit_share: 0.27182 };
  // Writes the whole treatment under the same id, so only the member it is assigned to changes.
  const giveTo = (memberId: string) =>
    store.transaction(() => rows.write('treatments', { ...work, ...price, assigned_organization_member_id: memberId }));
  giveTo(members.rana.memberId);
  store.transaction(() =>
    rows.write('treatment_other_currency_amounts', { id: randomUUID(), treatment_id: work.id, amount: 16180 }),
  );

  const [rana, sami] = await Promise.all([openDevice(members.rana), openDevice(members.sami)]);
  const notes = (device: PowerSyncDatabase) => names(device, 'treatments', 'notes');
  /** Wherever the engine keeps them. Ids and checksums may have the same digits by chance. */
  const pricesOn = async (device: PowerSyncDatabase) => {
    const tables = await device.getAll<{ name: string }>("select name from sqlite_master where type = 'table'");
    const contents = await Promise.all(tables.map(({ name }) => device.getAll(`select * from "${name}"`)));
    return JSON.stringify(contents).match(/\b(31415|EUR|27182|16180)\b/g) ?? [];
  };
  // Expects both answers, a price where it is allowed and none where it isn't. The notes must be
  // on both devices each time, so the treatment itself never disappears along with its price.
  const expectPriceFor = async (isForRana: boolean, isForSami: boolean) => {
    await vi.waitFor(async () => expect((await pricesOn(rana)).length > 0).toBe(isForRana));
    await vi.waitFor(async () => expect((await pricesOn(sami)).length > 0).toBe(isForSami));
    expect([await notes(rana), await notes(sami)]).toEqual([['تاج'], ['تاج']]);
  };
  await expectPriceFor(true, false);

  const person = { user_id: members.sami.userId, organization_id: organizationId };
  // The override has a fixed id, so the second call turns the first into its opposite instead of
  // standing beside it.
  const mayRead = (effect: 'allow' | 'deny') =>
    store.transaction(() => {
      rows.write('permission_overrides', {
        id: organizationId,
        ...person,
        on: 'non_own_treatments',
        action: 'read_extra',
        effect,
      });
      resolveRights(rows, members.sami.userId, organizationId);
    });
  mayRead('allow');
  await expectPriceFor(true, true);
  mayRead('deny');
  await expectPriceFor(true, false);
  // Sami is still denied the prices of others' treatments, but this one is now his own. For Rana
  // it is the other way round.
  giveTo(members.sami.memberId);
  await expectPriceFor(false, true);
});

it('tells somebody in no clinic at once that they run the service, and that they no longer do', async () => {
  const person = await server.makePerson();
  const device = await openDevice(person);
  // A set, as one resource may have several rows, one for each thing that may be done with it.
  const resources = async () => new Set(await names(device, 'resolved_platform_permissions', 'resource'));
  setPlatformRoles(server.services, person.userId, ['superadmin_reseller']);
  const all = new Set(['organizations', 'team_members', 'users']);
  await expect.poll(resources).toEqual(all);
  // An empty list takes the roles away again; the open stream has to bring that as well.
  setPlatformRoles(server.services, person.userId, []);
  await expect.poll(resources).toEqual(new Set());
});

it('holds fifty streams open for each user, and closes the oldest for a new one', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const device = await openDevice(members.rana);
  const { token } = await members.rana.api.powersync.credentials.mutate();
  const abort = new AbortController();
  const headers = { authorization: `Token ${token}` };
  const ask = { method: 'POST', body: '{}', headers, signal: abort.signal };
  let open = 0;
  // Ten times as many as may stay open. Each fetch returns with the headers, so the streams open
  // one after another and it is clear which are the oldest.
  for (let count = 0; count < 500; count++) {
    const { body } = await fetch(`${server.url}/sync/stream`, ask);
    open++;
    // The body has to be read for its end to be noticed. A stream that the server cuts off makes
    // this promise fail, and that lowers the count.
    void body?.pipeTo(new WritableStream()).catch(() => {
      open--;
    });
  }
  await vi.waitFor(() => expect(open).toBeLessThanOrEqual(50));
  // The device lost its own line, and came back.
  addPatient(organizationId, 'ليان');
  await vi.waitFor(async () => expect(await names(device)).toEqual(['ليان']));
  // The other bound: the server makes room for new streams, but doesn't close many more than it
  // must.
  expect(open).toBeGreaterThan(40);
  abort.abort();
});

it('stays open while strangers behind the same address open thousands of connections, which are closed', async () => {
  const { members } = await server.makeClinic({ rana: ['owner'] });
  // A stream of its own with its own door, so that the crowd doesn't take up the places of the
  // shared server.
  const stream = makeSyncStream(server.services);
  const { receive } = makeStrangersLast(server.services);
  // Gathers what reaches the path of the stream: two devices and one silent stranger. A device
  // that lost its line and came back would add a fourth.
  const streams: ReceivedRequest[] = [];
  const door = createServer((request: ReceivedRequest, response) => {
    if (request.url === '/sync/stream') streams.push(request);
    void receive(request, response, () => stream.handleRequest(request, response));
  });
  door.on('upgrade', (request: ReceivedRequest, socket, head) => {
    streams.push(request);
    void receive(request, socket, () => stream.handleUpgrade(request, socket, head));
  });
  await new Promise<void>((resolve) => door.listen(0, '127.0.0.1', resolve));
  const address = `127.0.0.1:${(door.address() as AddressInfo).port}`;
  const open = (method: SyncStreamConnectionMethod) => openDevice(members.rana, method, `http://${address}`);
  const connected = [await open(SyncStreamConnectionMethod.WEB_SOCKET), await open(SyncStreamConnectionMethod.HTTP)];
  // Connects but never says who it is, so it counts among the strangers.
  const silent = new WebSocket(`ws://${address}/sync/stream`);
  await once(silent, 'open');

  // Real connections in such numbers would be slow, so each is a bare request that claims the same
  // address. `remoteAddress` has only a getter, which is why it is defined anew and not assigned.
  for (let count = 0; count < 4200; count++) {
    const socket = Object.defineProperty(new Socket(), 'remoteAddress', { value: '127.0.0.1' });
    const request = Object.assign(new IncomingMessage(socket), { url: '/sync/stream', complete: true });
    // Waits until the request is let in, so they arrive strictly one after another, each younger
    // than the silent one.
    await new Promise<void>((resolve) => void receive(request, socket, resolve));
  }
  // The silent connection is the oldest stranger and had to make way; the devices from the same
  // address, which have shown their tokens, did not.
  expect(silent.readyState).not.toBe(silent.OPEN);
  expect(connected.map(({ currentStatus }) => currentStatus.connected)).toEqual([true, true]);
  // None of them came again, nor keeps room from anybody.
  expect(streams.map(({ place }) => place?.take(0))).toEqual([false, false, false]);
  // Devices leave first, as they would otherwise try to return to the closed door.
  await Promise.all(connected.map((device) => device.disconnect()));
  stream.close();
  door.close();
});

/**
 * In megabytes. Garbage is collected first, so that only what is still held counts, and `external`
 * is added because buffers lie outside the heap. The flag works only for contexts made after it is
 * set, hence the new one.
 */
const measureMemory = () => {
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1_000_000;
};

it('unpacks no message before its end, and none that is longer than others may be', async () => {
  const open = async () => {
    const client = new WebSocket(`${server.url.replace('http', 'ws')}/sync/stream`);
    await once(client, 'open');
    return client;
  };
  const clients = await Promise.all(Array.from({ length: 50 }, open));
  // This process has the clients, too.
  const sent = Buffer.alloc(3_900_000);
  const before = measureMemory();
  // With `fin` false the message stays unfinished. Frames are read in order, so the pong shows
  // that the server has read what came before the ping; a close instead shows that it refused it.
  const send = async (client: WebSocket, bytes: number, fin: boolean) => {
    client.send(sent.subarray(0, bytes), { fin, compress: true });
    client.ping();
    return Promise.race([once(client, 'pong').then(() => 'read'), once(client, 'close').then(() => 'refused')]);
  };
  // Unpacked, these would be 50 times 3.9 MB, or 195 MB. Zeros pack to almost nothing, so less
  // than 50 MB more means that they are still held packed.
  const answers = await Promise.all(clients.map((client) => send(client, sent.length, false)));
  expect(new Set(answers)).toEqual(new Set(['read']));
  expect(measureMemory() - before).toBeLessThan(50);
  // The end of the message brings it to 4.1 million bytes, and only now is its length known to be
  // too much.
  expect(await send(clients[0] as WebSocket, 200_000, true)).toBe('refused');
  for (const client of clients) client.terminate();
});

it('keeps nothing of what a device names for as long as its stream is open', async () => {
  const { members } = await server.makeClinic({ rana: ['owner'] });
  const { token } = await members.rana.api.powersync.credentials.mutate();
  // None of these buckets exists, so nothing about them is worth remembering once the request has
  // been read.
  const buckets = Array.from({ length: 100_000 }, (_, index) => ({ name: `no bucket ${index}`, after: '0' }));
  const body = JSON.stringify({ buckets });
  const abort = new AbortController();
  const headers = { authorization: `Token ${token}` };
  // Measured after the body was built, so that the test's own copy isn't counted.
  const before = measureMemory();
  // Ten open streams name a million buckets in all. What `fetch` holds makes up about 30 of the 80
  // MB allowed below.
  for (let count = 0; count < 10; count++) {
    const answer = await fetch(`${server.url}/sync/stream`, { method: 'POST', body, headers, signal: abort.signal });
    void answer.body?.pipeTo(new WritableStream()).catch(() => {});
  }
  // This process also has what `fetch` has sent, 3 MB each.
  await vi.waitFor(() => expect(measureMemory() - before).toBeLessThan(80), { timeout: 5000, interval: 200 });
  abort.abort();
});

it('answers others between the large requests of somebody, and keeps none whose client has left', async () => {
  const { members } = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
  const stream = makeSyncStream(server.services);
  const answered: string[] = [];
  // Does the slow part in advance, the token and the body. The function it returns then asks
  // without waiting, so many requests can arrive within one turn of the event loop.
  const prepare = async (name: 'rana' | 'sami', count: number) => {
    const { token } = await members[name].api.powersync.credentials.mutate();
    const buckets = Array.from({ length: count }, (_, index) => ({ name: `no bucket ${index}`, after: '0' }));
    const rawBody = Buffer.from(JSON.stringify({ buckets }));
    return () => {
      // No network is involved: the socket is never connected, and the body is given as if it had
      // been received already.
      const request = Object.assign(new IncomingMessage(new Socket()), {
        method: 'POST',
        url: '/sync/stream',
        rawBody,
      });
      request.headers.authorization = `Token ${token}`;
      const response = new ServerResponse(request);
      // The stream sends the headers when it begins to answer, so this notes who was answered, and
      // in which order.
      vi.spyOn(response, 'flushHeaders').mockImplementation(() => void answered.push(name));
      stream.handleRequest(request, response);
      return request;
    };
  };
  const [askMuch, askLittle] = [await prepare('rana', 90_000), await prepare('sami', 1)];

  // All thirty are handed over before anything else can run, and Sami's only after them. Taken
  // strictly in order, he would wait for 2.7 million buckets.
  const large = Array.from({ length: 30 }, askMuch);
  askLittle();
  await setImmediate();
  expect(answered).toContain('sami');
  // A fast computer answers some of them within one share.
  expect(answered.length).toBeLessThan(large.length / 2);
  const last = large.at(-1);
  // The request has not had its turn yet when its client leaves, and its large body must be let go
  // at once, not when its turn comes.
  last?.socket.destroy();
  await setImmediate();
  expect(last?.rawBody).toBeUndefined();
  // Thirty answers are 29 of Rana's and the one of Sami's: the request whose client has left is
  // never answered.
  await vi.waitFor(() => expect(answered).toHaveLength(large.length), { timeout: 10_000 });
  stream.close();
});
