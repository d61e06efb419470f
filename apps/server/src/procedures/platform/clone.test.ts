/*
 * Drives the clone procedures of a running test server from end to end: what is refused, a copy
 * that is interrupted, and the ways in which copies are deleted. The tests share one server, two
 * filled clinics and two operators, of whom `basil` has just the first clinic in his care.
 * `copies()` looks through the whole database, so each test has to leave no clinic marked as a
 * copy, or the next ones would count it. The work happens in background jobs, which is why the
 * tests start something and then poll with `reached` until the job has the expected status.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { CloneJob } from '@quorvelane/superadmin-db/clones';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { jobsOf } from '../../jobs/jobs.ts';
import { simulationFor } from '../../onboarding/simulationFor.ts';
import { clinicAssignmentsOf } from '../../operators/clinicAssignments.ts';
import { setPlatformRoles } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { type FilledClinic, makeFilledClinic } from '../../test/makeFilledClinic.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { makeAuthClient, startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

/**
 * Added to the one patient that a filled clinic already has, hence the `PATIENTS + 1` in the
 * checks. The number has to be large enough for a restart to fall in the middle of copying.
 */
const PATIENTS = 150;

let server: TestServer;
let nadir: TestPerson;
/** Sees only the clinics in his care. */
let basil: TestPerson;
let clinic: FilledClinic;
let other: FilledClinic;

beforeAll(async () => {
  server = await startTestServer();
  nadir = await makeOperator(server);
  basil = await makeOperator(server, {
    roles: ['superadmin_support'],
    overrides: [
      { on: 'demo_accounts', action: 'read', effect: 'allow' },
      { on: 'demo_accounts', action: 'create', effect: 'allow' },
    ],
  });
  clinic = await makeFilledClinic(server);
  other = await makeFilledClinic(server);
  const { rows, store } = server.services;
  store.transaction(() => {
    for (let index = 0; index < PATIENTS; index += 1) {
      rows.write('patient_profiles', { id: randomUUID(), organization_id: clinic.organizationId, first_name: 'سلمى' });
    }
  });
  const assignment = { operator_id: basil.userId, assigned_by: nadir.userId, reason: 'يتابعها' };
  // `other` is left unassigned on purpose of the checks below: a request by `basil` that includes
  // it must fail as a whole.
  clinicAssignmentsOf(store).add({ ...assignment, organization_id: clinic.organizationId });
});
afterAll(() => server.stop());
afterEach(() => {
  // Undone here and not at the end of a test, so that a failing test can't leave its false clock
  // or spies to the next one.
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const reason = 'تتبّع خلل أبلغت عنه العيادة';
/**
 * Reads `server.services` anew at each call, since the tests restart the server in between.
 */
const copies = () => server.services.rows.find('organizations', { simulation: 'copy' });
const statusOf = (jobId: string) => nadir.api.platform.clone.status.query({ jobId });
/**
 * Repeats the query until the status matches, and fails with the last mismatch after 20 seconds.
 */
const reached = (jobId: string, status: CloneJob['status']) =>
  vi.waitFor(async () => expect(await statusOf(jobId)).toMatchObject({ status }), 20_000);

it('refuses what it must not copy, and begins nothing', async () => {
  const { start } = nadir.api.platform.clone;
  const copy = randomUUID();
  const { rows, store } = server.services;
  store.transaction(() => rows.write('organizations', { id: copy, name: 'عيادة ١٢ (نسخة)', simulation: 'copy' }));
  const own = clinic.organizationId;
  // Each entry is a call already under way, with the code it must fail with. The six random ids
  // belong to no clinic, yet expect BAD_REQUEST and not FORBIDDEN: the input is refused for its
  // length before any clinic is looked up. The list with a real and an unknown clinic shows that
  // one bad id is enough to refuse all.
  const refused: [Promise<unknown>, string][] = [
    [start.mutate({ organizationIds: Array.from({ length: 6 }, () => randomUUID()), reason }), 'BAD_REQUEST'],
    [start.mutate({ organizationIds: [own], reason: ' خل ' }), 'BAD_REQUEST'],
    [start.mutate({ organizationIds: [own, own], reason }), 'BAD_REQUEST'],
    [start.mutate({ organizationIds: [own, copy], reason }), 'BAD_REQUEST'],
    [start.mutate({ organizationIds: [own, randomUUID()], reason }), 'FORBIDDEN'],
    [basil.api.platform.clone.start.mutate({ organizationIds: [own, other.organizationId], reason }), 'FORBIDDEN'],
  ];
  // All at once: one that is refused before it is waited for would count as unhandled.
  await Promise.all(refused.map(([call, code]) => expect(call).rejects.toMatchObject({ data: { code } })));
  expect(jobsOf(server.services.store).list('clone')).toEqual([]);

  const find = async ({ api }: TestPerson, search = '') =>
    (await api.platform.clone.clonableOrganizations.query({ search, limit: 25 })).data;
  // `nadir` sees every clinic, so the copy is missing here because it can't be cloned, not because
  // it is out of his sight. Both sides are sorted, as the order doesn't matter.
  expect((await find(nadir)).map(({ id }) => id).sort()).toEqual([own, other.organizationId].sort());
  expect(await find(basil, 'الاختبار')).toMatchObject([{ id: own, patientCount: PATIENTS + 1, memberCount: 2 }]);
  // Later tests take every clinic marked as a copy for one of their own.
  store.transaction(() => rows.remove('organizations', copy));
});

it('makes one whole copy although the server ends meanwhile, lets people in by code, and deletes all of it', async () => {
  const { clone } = basil.api.platform;
  // As on a slow machine, where each row takes a step of its own.
  let time = 0;
  // Each reading of the clock is a second later than the one before, so work that is limited by
  // elapsed time gets little done per step and is still going on at the restart.
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000));
  const { jobId } = await clone.start.mutate({ organizationIds: [clinic.organizationId], reason });
  // The two clinics start with 152 patients between them, and a whole copy adds 151. More than 170
  // therefore means that copying is under way, but not yet through.
  await vi.waitFor(() =>
    expect(server.services.rows.find('patient_profiles', {}).length).toBeGreaterThan(PATIENTS + 20),
  );
  await server.restart();
  // The job is kept in the store, so the restarted server takes it up again instead of losing it.
  expect((await clone.status.query({ jobId })).status).toBe('running');
  vi.restoreAllMocks();
  await reached(jobId, 'succeeded');

  const [copy, ...more] = copies();
  // A second clinic here would mean that the job had begun anew after the restart instead of going
  // on.
  expect(more).toEqual([]);
  const { rows, store } = server.services;
  // Fewer rows would mean that the restart lost some, more that it copied some twice.
  expect(rows.find('patient_profiles', { organization_id: copy?.id })).toHaveLength(PATIENTS + 1);
  expect(platformHistoryOf(store).about(clinic.organizationId)).toMatchObject([{ actor_id: basil.userId, reason }]);

  const { accounts, expiresAt } = await clone.status.query({ jobId });
  // Copies are kept for a week; asking for more than six days leaves room for the time since the
  // job ran.
  expect(Date.parse(expiresAt ?? '') - Date.now()).toBeGreaterThan(6 * DAY_MS);
  const [{ email = '', type = '' } = {}] = accounts;
  expect([accounts.length, type]).toEqual([1, 'مالك']);
  // The address of the copied owner is the operator's own with a tag: `name@host` becomes
  // something like `name+owner-3f@host`. Mail for it can thus reach the operator.
  expect(email).toMatch(new RegExp(`^${basil.email.replace('@', '\\+owner-[0-9a-f]+@')}$`));
  const auth = makeAuthClient(server.url);
  // Without `shouldCreateUser: false`, signing in could itself make the account, and the test
  // would no longer show that the clone job made it.
  await auth.signInWithOtp({ email, options: { shouldCreateUser: false } });
  const { data } = await auth.verifyOtp({ type: 'email', email, token: server.readCode(email) });
  const userId = data.user?.id ?? '';
  const rights = rows.find('resolved_permissions', { user_id: userId, organization_id: copy?.id });
  expect(rights.length).toBeGreaterThan(20);
  expect(simulationFor(store, userId)).toBe('copy');

  await clone.cleanup.mutate({ jobId, reason: 'انتهى العرض' });
  await reached(jobId, 'cleaned');
  expect(copies()).toEqual([]);
  expect(server.services.accounts.findAccount({ email })).toBeUndefined();
  // The source must come out of the cleanup with all its patients.
  expect(rows.find('patient_profiles', { organization_id: clinic.organizationId })).toHaveLength(PATIENTS + 1);
});

it('leaves a dismissed operator no copy, neither a finished one nor one that had to wait', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { api, userId } = await makeOperator(server);
  const organizationIds = [other.organizationId];
  const { jobId: finished } = await api.platform.clone.start.mutate({ organizationIds, reason });
  await reached(finished, 'succeeded');
  const input = { organizationIds, secret: randomUUID() };
  // Put into the store directly, not through `start`. No `await` stands between this and the loss
  // of the roles, so the job can't be carried out while the operator still has them.
  const waiting = jobsOf(server.services.store).add({ kind: 'clone', requested_by: userId, input });
  setPlatformRoles(server.services, userId, []);
  await reached(waiting, 'failed');
  await server.restart();
  await reached(finished, 'cleaned');
  // What is left of a failed one is looked for again.
  await reached(waiting, 'cleaned');
  expect(copies()).toEqual([]);
});

it('deletes copies by itself after a week, and tells whose they are, but not to others', async () => {
  const { rows, store } = server.services;
  const organizationIds = [other.organizationId, clinic.organizationId];
  const names = ['عيادة الأمل', 'عيادة الورد'];
  store.transaction(() => {
    // Known names are needed because the accounts are described by their source clinics, not by
    // the copies.
    for (const [index, id] of organizationIds.entries())
      rows.write('organizations', { ...rows.read('organizations', id), id, name: names[index] });
    // The only owner of the second clinic is one of several in the first.
    rows.write('user_organization_associations', {
      id: randomUUID(),
      organization_id: other.organizationId,
      user_id: clinic.members.owner.userId,
      roles: '["owner"]',
      created_at: '2100-01-01T00:00:00.000Z',
    });
  });
  const { jobId } = await nadir.api.platform.clone.start.mutate({ organizationIds, reason });
  await expect(basil.api.platform.clone.status.query({ jobId })).rejects.toMatchObject({ data: { code: 'NOT_FOUND' } });
  // The same answer as for a job that doesn't exist, although one of the cloned clinics is in the
  // care of `basil`: the job isn't his.
  const cleanup = basil.api.platform.clone.cleanup.mutate({ jobId, reason });
  await expect(cleanup).rejects.toMatchObject({ data: { code: 'NOT_FOUND' } });
  await reached(jobId, 'succeeded');
  expect(copies()).toHaveLength(2);
  // The owner of the second clinic also belongs to the first, so his one account names both,
  // joined by the Arabic "and".
  expect((await statusOf(jobId)).accounts.map((account) => account.clinic)).toEqual([
    'عيادة الأمل',
    'عيادة الأمل وعيادة الورد',
  ]);

  // Without fake timers this moves only the date. Timers go on running, which `vi.waitFor` relies
  // on.
  vi.setSystemTime(Date.now() + 7 * DAY_MS);
  await server.restart();
  // Read from the store, so the check doesn't depend on a signed-in call while the date is a week
  // ahead.
  await vi.waitFor(() => expect(jobsOf(server.services.store).find(jobId)?.status).toBe('cleaned'), 20_000);
  expect(copies()).toEqual([]);
});
