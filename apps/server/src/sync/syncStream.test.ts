import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { column, PowerSyncDatabase, Schema, SyncStreamConnectionMethod, Table } from '@powersync/node';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { resolveRights } from '../rights/resolveRights.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';

const schema = new Schema({
  patient_profiles: new Table({ organization_id: column.text, first_name: column.text }),
  treatments: new Table({ patient_profile_id: column.text, assigned_organization_member_id: column.text }),
  transactions: new Table({ organization_id: column.text, kind: column.text, amount: column.real }),
  organizations: new Table({ name: column.text }),
});

let server: TestServer;
let folder: string;
const devices = new Set<PowerSyncDatabase>();

beforeAll(async () => {
  server = await startTestServer();
  folder = mkdtempSync(join(tmpdir(), 'devices-'));
});
afterAll(async () => {
  await Promise.all([...devices].map((device) => device.close()));
  await server.stop();
  rmSync(folder, { recursive: true });
});

const openDevice = async (
  { api }: Pick<TestMember, 'api'>,
  connectionMethod = SyncStreamConnectionMethod.WEB_SOCKET,
) => {
  const device = new PowerSyncDatabase({
    schema,
    // Refused tokens and lost lines are what is tried here.
    logger: { log: () => {} },
    database: { dbFilename: `${randomUUID()}.db`, dbLocation: folder },
  });
  devices.add(device);
  void device.connect(
    {
      fetchCredentials: async () => ({ endpoint: server.url, ...(await api.powersync.credentials.mutate()) }),
      uploadData: async (database) => (await database.getNextCrudTransaction())?.complete(),
    },
    { connectionMethod, retryDelayMs: 100, crudUploadThrottleMs: 10 },
  );
  await device.waitForFirstSync();
  return device;
};

const names = async (device: PowerSyncDatabase, table = 'patient_profiles', shown = 'first_name') =>
  (await device.getAll<Record<string, string>>(`select ${shown} from ${table} order by 1`)).map((row) => row[shown]);

const addPatient = (organizationId: string, first_name: string) => {
  const id = randomUUID();
  const { store, rows } = server.services;
  store.transaction(() => rows.write('patient_profiles', { id, organization_id: organizationId, first_name }));
  return id;
};

describe.each([
  ['WebSocket', SyncStreamConnectionMethod.WEB_SOCKET],
  ['HTTP', SyncStreamConnectionMethod.HTTP],
])('over %s a device', (_, method) => {
  it('gets its clinic, every change to it, and nothing of another clinic', async () => {
    const clinic = await server.makeClinic({ rana: ['owner'] });
    const other = await server.makeClinic({ sami: ['owner'] });
    const id = addPatient(clinic.organizationId, 'ليان');
    addPatient(other.organizationId, 'غريب');
    const device = await openDevice(clinic.members.rana, method);
    expect(await names(device)).toEqual(['ليان']);

    addPatient(clinic.organizationId, 'محمّد');
    await vi.waitFor(async () => expect(await names(device)).toEqual(['ليان', 'محمّد']));

    const { store, rows } = server.services;
    store.transaction(() => rows.remove('patient_profiles', id));
    await vi.waitFor(async () => expect(await names(device)).toEqual(['محمّد']));
  });

  it('drops a local row that the server did not take, once the upload is confirmed', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const device = await openDevice(members.rana, method);
    await device.execute('insert into patient_profiles (id, first_name) values (uuid(), ?)', ['مرفوض']);
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    addPatient(organizationId, 'مقبول');
    await vi.waitFor(async () => expect(await names(device)).toEqual(['مقبول']));
  });
});

describe('a member', () => {
  it('has the rows that the rights allow, and loses them with the right', async () => {
    const { organizationId, members } = await server.makeClinic({ lina: ['doctor'], omar: ['doctor'] });
    const { store, rows } = server.services;
    const patient = addPatient(organizationId, 'كريم');
    const treatment = randomUUID();
    const pay = (values: object) =>
      rows.write('transactions', { id: randomUUID(), organization_id: organizationId, ...values });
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
    expect(await names(omar, 'transactions', 'amount')).toEqual([]);

    // The treatment changes hands, and its payment goes with it.
    store.transaction(() =>
      rows.write('treatments', {
        id: treatment,
        patient_profile_id: patient,
        assigned_organization_member_id: members.omar.memberId,
      }),
    );
    await vi.waitFor(async () => expect(await names(omar, 'transactions', 'amount')).toEqual([50]));
    await vi.waitFor(async () => expect(await names(lina, 'transactions', 'amount')).toEqual([]));

    store.transaction(() => {
      const deny = { user_id: members.omar.userId, organization_id: organizationId, effect: 'deny' };
      rows.write('permission_overrides', { id: randomUUID(), ...deny, on: 'patients', action: 'view' });
      resolveRights(rows, members.omar.userId, organizationId);
    });
    await vi.waitFor(async () => expect(await names(omar)).toEqual([]));
    expect(await names(lina)).toEqual(['كريم']);
  });

  it('gains a clinic and loses it again while the stream stays open', async () => {
    const first = await server.makeClinic({ lina: ['doctor'] });
    const second = await server.makeClinic({ rana: ['owner'] });
    addPatient(second.organizationId, 'نور');
    const { lina } = first.members;
    const device = await openDevice(lina);
    const { store, rows } = server.services;
    const membership = { id: randomUUID(), user_id: lina.userId, organization_id: second.organizationId };
    const join = (values: object) =>
      store.transaction(() => {
        rows.write('user_organization_associations', { ...membership, roles: '["doctor"]', ...values });
        resolveRights(rows, lina.userId, second.organizationId);
      });

    join({});
    await vi.waitFor(async () => expect(await names(device)).toEqual(['نور']));
    expect(await names(device, 'organizations', 'id')).toHaveLength(2);
    join({ disabled_at: new Date().toISOString() });
    await vi.waitFor(async () => expect(await names(device)).toEqual([]));
    expect(await names(device, 'organizations', 'id')).toEqual([first.organizationId]);
  });

  it('whose session was ended gets nothing more', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const device = await openDevice(members.rana);
    server.services.accounts.endSessions(members.rana.userId);
    await vi.waitFor(() => expect(device.currentStatus.connected).toBe(false));
    addPatient(organizationId, 'بعد الخروج');
    await expect(names(device)).resolves.toEqual([]);
  });
});

it('goes on where it was after the server was away, also when its log was tidied meanwhile', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { store, rows } = server.services;
  const id = addPatient(organizationId, '0');
  const device = await openDevice(members.rana);
  store.transaction(() => {
    for (let count = 1; count <= 1500; count++) {
      rows.write('patient_profiles', { id, organization_id: organizationId, first_name: String(count) });
    }
  });
  await vi.waitFor(async () => expect(await names(device)).toEqual(['1500']));

  const operations = () =>
    server.services.store.sqlite.prepare('select count(*) from sync_operations where data is not null').pluck().get();
  const before = Number(operations());
  await server.restart();
  expect(before - Number(operations())).toBeGreaterThanOrEqual(1500);

  addPatient(organizationId, 'جديد');
  const newcomer = await openDevice(members.rana);
  expect(await names(newcomer)).toEqual(['1500', 'جديد']);
  await vi.waitFor(async () => expect(await names(device)).toEqual(['1500', 'جديد']), { timeout: 5000 });
});
