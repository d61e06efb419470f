/*
 * Runs uploads against a real test server while a clinic is banned, and checks that changes are
 * answered at once, held back, and applied or refused once the ban is lifted. Each test makes its
 * own clinics, sends writes through a device or the API, bans, lifts, and then reads the server's
 * rows directly. The one server is shared by the tests and some of them restart it, so devices get
 * a function that looks up `server.services` instead of the object itself. Lifting has to be
 * awaited before rows are read, because waiting changes are applied asynchronously.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { banClinic, banUser, unbanClinic, unbanUser } from '../operators/bans.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { applyChange } from './applyChange.ts';
import { whenWaitingIsApplied } from './upload/applyWaiting.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const decision = { actorId: randomUUID(), note: 'خطأ', reason: 'other' } as const;
const ban = (clinic: string) => banClinic(server.services, clinic, decision);
/**
 * Lifting a ban returns before the waiting changes are in. The promise handed back is what a test
 * must await before it looks at rows.
 */
const lift = (clinic: string) => {
  unbanClinic(server.services, clinic, decision);
  return whenWaitingIsApplied(server.services);
};

/**
 * The id can be given so that a later write in the same test can refer to the patient. The default
 * is evaluated on each call, so patients without a given id stay distinct.
 */
const patient = (organization_id: string, first_name: string, id = randomUUID()): Write => [
  'insert',
  'patient_profiles',
  id,
  { organization_id, first_name },
];
/**
 * Reads past all rights, straight from the server's rows. Sorting makes the comparisons
 * independent of the order in which rows are found.
 */
const namesIn = (organization_id: string) =>
  server.services.rows
    .find('patient_profiles', { organization_id })
    .map(({ first_name }) => first_name)
    .sort();

it('keeps what a clinic sends during a ban, over a restart, and applies it in order when the ban is lifted', async () => {
  const clinic = await server.makeClinic({ rana: ['owner'] });
  const other = await server.makeClinic({ sami: ['owner'] });
  const { rana } = clinic.members;
  // Rana also becomes an owner of the second clinic, so that one device's queue holds changes for
  // a banned and an open clinic.
  applyChange(server.services, null, {
    table: 'user_organization_associations',
    id: randomUUID(),
    row: { user_id: rana.userId, organization_id: other.organizationId, roles: '["owner"]' },
  });
  const device = makeDevice(() => server.services, rana.userId);
  const [patientId, treatmentId] = [randomUUID(), randomUUID()];
  // The requests are drafted in the order of the device's queue but not sent yet. The treatment
  // needs the patient before it, and each update needs its insert, so applying them in another
  // order would fail or leave older values.
  const morning = [
    device.draft(patient(clinic.organizationId, 'ليان', patientId)),
    device.draft(['insert', 'treatments', treatmentId, { patient_profile_id: patientId, amount: 50, currency: 'USD' }]),
    device.draft(patient(other.organizationId, 'كريم')),
    device.draft(['update', 'patient_profiles', patientId, { first_name: 'ليان محمد' }]),
    device.draft(['update', 'treatments', treatmentId, { amount: 70 }]),
  ];
  ban(clinic.organizationId);
  // Every answer is a success that names the banned clinic, even the one to the change for the
  // open clinic. The device can thus drop the changes from its queue.
  for (const request of morning) {
    const { result } = await rana.api.sync.upload.mutate(request);
    expect(result).toEqual({ status: 'success', refused: [], banned_clinics: [clinic.organizationId] });
  }
  // The third request went through between held ones: a ban on one clinic doesn't stop the same
  // device's work for another.
  expect([namesIn(clinic.organizationId), namesIn(other.organizationId)]).toEqual([[], ['كريم']]);

  // The changes are still waiting here, so they survive only if they were stored and not just kept
  // in memory.
  await server.restart();
  // The last answer was lost.
  expect(device.deliver(morning.at(-1) as never)).toEqual([]);
  await lift(clinic.organizationId);
  // Insert 'ليان', then update to 'ليان محمد'; amount 50, then 70. The later values stand only if
  // the updates ran after the inserts, and the repeated delivery of the last one did no harm.
  expect(namesIn(clinic.organizationId)).toEqual(['ليان محمد']);
  expect(server.services.rows.read('treatments', treatmentId)?.amount).toBe(70);
  expect(device.send(patient(clinic.organizationId, 'سلمى'))).toEqual([]);
});

it("keeps colleagues' work while the clinic is closed because of its owner", async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], lina: ['doctor'] });
  // Rana is the only owner, so banning her as a user closes the clinic for Lina too, though Lina
  // herself isn't banned.
  banUser(server.services, members.rana.userId, decision);
  const device = makeDevice(() => server.services, members.lina.userId);
  expect(device.send(patient(organizationId, 'ليان'))).toEqual([]);
  expect(namesIn(organizationId)).toEqual([]);
  unbanUser(server.services, members.rana.userId, decision);
  await whenWaitingIsApplied(server.services);
  expect(namesIn(organizationId)).toEqual(['ليان']);
});

it('refuses nothing because the server itself failed, and tries again', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], lina: ['doctor'] });
  // Mapping gives a plain array, whose elements may be undefined to the type checker; hence the
  // `?.` on both devices below.
  const [rana, lina] = [members.rana, members.lina].map(({ userId }) => makeDevice(() => server.services, userId));
  const id = randomUUID();
  ban(organizationId);
  rana?.send(patient(organizationId, 'ليان', id));
  // This treatment refers to the patient whose insert will fail, so it must neither be refused nor
  // lost while that patient is missing.
  rana?.send(['insert', 'treatments', randomUUID(), { patient_profile_id: id, amount: 50, currency: 'USD' }]);
  lina?.send(patient(organizationId, 'كريم'));
  const { sqlite } = server.services.store;
  // The trigger aborts the insert of this one name with a database error, which is not a refusal.
  // Other patients still go in.
  sqlite.exec(
    "create trigger fault before insert on patient_profiles when new.first_name = 'ليان' begin select raise(abort, 'fault'); end",
  );
  // Silences the expected error and counts it. Rana has two changes waiting, yet one report is
  // expected.
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  await lift(organizationId);
  expect(report).toHaveBeenCalledOnce();
  report.mockRestore();
  // A failure in Rana's changes doesn't keep Lina's from being applied.
  expect(namesIn(organizationId)).toEqual(['كريم']);

  // With the cause gone, the restart alone has to take up the waiting changes again; the ban was
  // lifted long before.
  sqlite.exec('drop trigger fault');
  await server.restart();
  await whenWaitingIsApplied(server.services);
  expect(namesIn(organizationId)).toEqual(['كريم', 'ليان']);
  expect(server.services.rows.find('treatments', { patient_profile_id: id })).toHaveLength(1);
});

it('tells the device afterwards what was refused, once and with its values', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], lina: ['doctor'] });
  const { lina } = members;
  const clientDbId = randomUUID();
  const device = makeDevice(() => server.services, lina.userId, clientDbId);
  // `after` is the number of the last refusal that the device has seen; 0 asks for all of them.
  const late = (after = 0) => lina.api.sync.lateRefusals.query({ clientDbId, after });
  ban(organizationId);
  device.send(patient(organizationId, 'ليان'));
  // Nothing has been refused yet, but a change is still waiting, so the device has to ask again.
  expect(await late()).toEqual({ refused: [], isMoreExpected: true });

  const { rows } = server.services;
  const membership = rows.read('user_organization_associations', lina.memberId);
  // Lina loses her membership while her change waits. What counts is her rights when the change is
  // applied, not when she sent it.
  const row = { ...membership, disabled_at: new Date().toISOString() };
  applyChange(server.services, null, { table: 'user_organization_associations', id: lina.memberId, row });
  await lift(organizationId);
  expect(namesIn(organizationId)).toEqual([]);
  const { refused, isMoreExpected } = await late();
  expect(isMoreExpected).toBe(false);
  expect(refused).toEqual([
    expect.objectContaining({
      client_change_id: 1,
      operation: 'insert',
      code: 'forbidden',
      table_name: 'patient_profiles',
    }),
  ]);
  expect(JSON.parse(refused[0]?.value ?? '')).toMatchObject({ first_name: 'ليان' });
  // Asking from the refusal's own number on leaves it out. Were that number undefined, `after`
  // would fall back to 0 and the refusal would come again.
  expect((await late(refused[0]?.number)).refused).toEqual([]);
});

it('holds back a transaction for two clinics until both are open, and what builds on it', async () => {
  const open = await server.makeClinic({ rana: ['owner'] });
  const closed = await server.makeClinic({ sami: ['owner'] });
  const { userId } = open.members.rana;
  applyChange(server.services, null, {
    table: 'user_organization_associations',
    id: randomUUID(),
    row: { user_id: userId, organization_id: closed.organizationId, roles: '["owner"]' },
  });
  const device = makeDevice(() => server.services, userId);
  ban(closed.organizationId);
  const id = randomUUID();
  // Both patients go in one transaction, so the one for the open clinic has to wait along with the
  // other.
  device.send(patient(closed.organizationId, 'كريم'), patient(open.organizationId, 'ليان', id));
  // Concerns the open clinic alone, but its row is still held back. Applied now, it would find no
  // patient to update.
  expect(device.send(['update', 'patient_profiles', id, { first_name: 'ليان محمد' }])).toEqual([]);
  expect(device.send(patient(open.organizationId, 'سلمى'))).toEqual([]);
  expect(namesIn(open.organizationId)).toEqual(['سلمى']);

  // Banning the open clinic before lifting the other ban leaves no moment at which both are open.
  ban(open.organizationId);
  await lift(closed.organizationId);
  expect(namesIn(closed.organizationId)).toEqual([]);
  await lift(open.organizationId);
  // Both patients arrive together, and the waiting update has followed its insert.
  expect([namesIn(closed.organizationId), namesIn(open.organizationId)]).toEqual([['كريم'], ['سلمى', 'ليان محمد']]);
});

it('has a device try again later with the photos of the clinic', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const photo = { organizationId, fileId: randomUUID(), sizeBytes: 10, contentType: 'image/jpeg' };
  const send = () => members.rana.api.uploads.init.mutate(photo);
  ban(organizationId);
  // Unlike rows, a photo is not taken and held: the call fails with a code that tells the device
  // to come back later.
  await expect(send()).rejects.toMatchObject({ data: { code: 'SERVICE_UNAVAILABLE' } });
  await lift(organizationId);
  expect(await send()).toMatchObject({ mode: 'single' });
});

it('answers strangers the same during a ban, so that they learn nothing of it', async () => {
  const { organizationId } = await server.makeClinic({ rana: ['owner'] });
  const stranger = await server.makeClinic({ sami: ['owner'] });
  const device = makeDevice(() => server.services, stranger.members.sami.userId);
  // The refusal from before the ban is the yardstick: code and message must be the same during it.
  const before = device.send(patient(organizationId, 'ليان'));
  ban(organizationId);
  const [refusal] = device.send(patient(organizationId, 'ليان'));
  expect(refusal).toMatchObject({ code: before[0]?.code, message: before[0]?.message });
});
