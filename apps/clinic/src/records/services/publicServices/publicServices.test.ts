/*
 * Drives the pending requests, their retries and their resumption with a fake server `call`, and
 * checks the lookup of onboarding services in a real test database. Pending requests and
 * remembered choices are kept per user and clinic, so fresh ids for each test keep them apart. The
 * signed-in session is shared by all tests, and is set before each one and restored at the end.
 */
import { TRPCClientError } from '@trpc/client';
import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { describeSystemStatus, snapshotPowerSyncStatus } from '#/library/data/syncStatus';
import { type AuthSession, session$ } from '#/library/session/state';
import { forgetUserMemories } from '#/library/storage/userMemory';
import { createId } from '#/utils/createId';
import { openTestDatabase } from '#test/openTestDatabase';
import { hasActiveOnboardingServices } from './hasActiveOnboardingServices';
import { type OnboardingServicesSnapshot, onboardingServicesMemory } from './onboardingServicesMemory';
import { HIDE_PENDING_TTL_MS, publicServicesPending } from './publicServicesPending';
import {
  isResumeTrigger,
  resumePendingHidePublicServices,
  startHidePublicServicesResume,
} from './resumePublicServices';
import { hidePublicServicesInBackground, showPublicServicesInBackground } from './setPublicServicesInBackground';

const signIn = (id: string) => session$.set({ user: { id } } as AuthSession);
const session = session$.peek();
afterAll(() => session$.set(session));

let userId: string;
let clinicId: string;
beforeEach(() => {
  userId = createId();
  clinicId = createId();
  signIn(userId);
});

/**
 * Gives the answers in turn and then repeats the last one for good. An `Error` is thrown, and a
 * plain false stands for a server that has not confirmed the request yet.
 */
const answers = (...given: (boolean | Error)[]) =>
  vi.fn(async (_clinic: string, _hidden: boolean) => {
    const answer = given.length > 1 ? given.shift() : given[0];
    if (answer instanceof Error) throw answer;
    return answer ?? false;
  });
const noLine = new Error('Failed to fetch');
/**
 * The client error takes its `data` from `result.error`, so the code has to be nested this deep to
 * be found.
 */
const forbidden = new TRPCClientError('forbidden', { result: { error: { data: { code: 'FORBIDDEN' } } } } as never);
/**
 * The number of delays limits the number of calls, the first included. Zeros keep the tests from
 * waiting.
 */
const tries = (count: number) => ({ userId, delaysMs: Array(count).fill(0) });

/**
 * Adds a row that is not selected and a leading space to each name, so a snapshot is right only if
 * it filters and trims.
 */
const choose = (...names: string[]) =>
  onboardingServicesMemory.set(userId, clinicId, {
    rows: [...names, 'غير مختارة'].map((name) => ({
      id: name,
      category: 'surgery',
      preset: true,
      name: ` ${name}`,
      selected: names.includes(name),
      amount: null,
      currency: 'USD',
      unit: null,
    })),
    ownedTreatmentTypeIds: names.map((name) => `id of ${name}`),
  });

describe('a request to hide the public services', () => {
  it('is retried until the server has confirmed it, then never again', async () => {
    choose('زرعة');
    const call = answers(noLine, false, true);
    // Not awaited yet, so that the stored request can be inspected while it is still under way.
    const done = hidePublicServicesInBackground(clinicId, { ...tries(5), call });
    expect(publicServicesPending.get(userId, clinicId)?.services).toEqual({
      treatmentTypeIds: ['id of زرعة'],
      names: ['زرعة'],
    });
    expect(await done).toBe(true);
    // The confirmed request is remembered, so this returns true without another call. The three
    // calls counted below all belong to the first request: one failed, one unconfirmed, one
    // confirmed.
    expect(await hidePublicServicesInBackground(clinicId, { ...tries(5), call })).toBe(true);
    expect(call.mock.calls).toEqual(Array(3).fill([clinicId, true]));
    expect(publicServicesPending.get(userId, clinicId)).toBeUndefined();
  });

  it('is replaced by the opposite request, whatever the server still answers', async () => {
    // The condition on `hidden` keeps the opposite request, which uses this same function, from
    // starting another one.
    const call = vi.fn(async (_clinic: string, hidden: boolean) => {
      await Promise.resolve();
      // The owner went back and chose nothing, while this was on its way.
      if (hidden) void showPublicServicesInBackground(clinicId, { ...tries(1), call });
      return true;
    });
    expect(await hidePublicServicesInBackground(clinicId, { ...tries(5), call })).toBe(true);
    // The late confirmation of the first request neither repeats it nor leaves an entry behind.
    expect(call.mock.calls.map(([, hidden]) => hidden)).toEqual([true, false]);
    expect(publicServicesPending.list(userId)).toEqual([]);
  });

  it('is dropped if the server refuses it, and kept if the server can’t be reached', async () => {
    const refused = answers(forbidden);
    expect(await hidePublicServicesInBackground(clinicId, { ...tries(5), call: refused })).toBe(false);
    // One call although five were allowed: a refusal is final, unlike a lost connection.
    expect(refused).toHaveBeenCalledTimes(1);
    expect(publicServicesPending.list(userId)).toEqual([]);

    const lost = answers(noLine);
    expect(await hidePublicServicesInBackground(clinicId, { ...tries(3), call: lost })).toBe(false);
    expect(lost).toHaveBeenCalledTimes(3);
    // The entry outlives the used-up tries, so a later resume can take it up again.
    expect(publicServicesPending.list(userId)).toEqual([{ organizationId: clinicId, hidden: true }]);
  });

  it('is not retried after another user has signed in', async () => {
    const call = vi.fn(async () => {
      // The session changes during the first call, so its failure finds another user signed in and
      // the two remaining tries are not used. The entry stays with the first user.
      signIn('somebody else');
      throw noLine;
    });
    expect(await hidePublicServicesInBackground(clinicId, { ...tries(3), call })).toBe(false);
    expect(call).toHaveBeenCalledTimes(1);
    expect(publicServicesPending.list(userId)).toHaveLength(1);
  });

  it('is valid for 30 days after the first request', () => {
    publicServicesPending.set(userId, clinicId, true, 1000);
    publicServicesPending.set(userId, clinicId, true, 2000);
    // Repeating a request does not extend its life; the time of the first one is kept.
    expect(publicServicesPending.get(userId, clinicId)?.since).toBe(1000);
    // The limit itself still counts as valid, and one millisecond more does not.
    expect(publicServicesPending.list(userId, 1000 + HIDE_PENDING_TTL_MS)).toHaveLength(1);
    expect(publicServicesPending.list(userId, 1001 + HIDE_PENDING_TTL_MS)).toEqual([]);
    expect(publicServicesPending.get(userId, clinicId)).toBeUndefined();
  });

  it('is forgotten with the chosen services when the user signs out', () => {
    choose('زرعة');
    publicServicesPending.set(userId, clinicId, false);
    forgetUserMemories(userId);
    expect(onboardingServicesMemory.get(userId, clinicId)).toBeUndefined();
    expect(publicServicesPending.list(userId)).toEqual([]);
  });
});

it('retries whenever the server can be reached again or an upload has finished', () => {
  const status = (connected: boolean, uploading = false) => ({ connected, uploading });
  // The first known status counts if it is connected, as do a new connection and the end of an
  // upload. The start of an upload and a lost connection do not.
  expect(
    [
      [undefined, status(true)],
      [status(false), status(true)],
      [status(true, true), status(true)],
      [status(true), status(true, true)],
      [status(true), status(false)],
    ].map(([before, after]) => isResumeTrigger(before, after as ReturnType<typeof status>)),
  ).toEqual([true, true, true, false, false]);
});

it('retries a pending request after the services could not be checked', async () => {
  publicServicesPending.set(userId, clinicId, true, Date.now(), { treatmentTypeIds: ['crown'], names: [] });
  // Replaced by the real listener once the resume has subscribed, so that the test can report a
  // status itself.
  let tell: Parameters<PowerSyncSystem['listenToStatusChange']>[0] = () => {};
  const call = answers(true);
  // Fails on the first check and succeeds on later ones.
  const hasOnboardingServices = vi.fn().mockRejectedValueOnce(new Error('Closed')).mockResolvedValue(true);
  const stop = startHidePublicServicesResume(
    userId,
    {
      listenToStatusChange: (listener) => {
        tell = listener;
      },
    },
    { hasOnboardingServices, call, delaysMs: [0] },
  );
  // The first check runs at the start, without a change of status. Its failure must neither reach
  // the server nor drop the request.
  await vi.waitFor(() => expect(hasOnboardingServices).toHaveBeenCalledTimes(1));
  expect(call).not.toHaveBeenCalled();
  // Reports a connected system, which triggers the second check; that one succeeds and lets the
  // request go out.
  tell(describeSystemStatus({ ...snapshotPowerSyncStatus(), connected: true }, true, () => true, 0));
  await vi.waitFor(() => expect(publicServicesPending.list(userId)).toEqual([]));
  expect(call).toHaveBeenCalledTimes(1);
  stop();
});

it('drops a pending request to hide the public services once the clinic’s own are gone', async () => {
  const call = answers(true);
  publicServicesPending.set(userId, clinicId, true, Date.now(), { treatmentTypeIds: ['crown'], names: [] });
  // With none of the chosen services left, the request is dropped before the server is asked.
  await resumePendingHidePublicServices(userId, { hasOnboardingServices: async () => false, call });
  expect(call).not.toHaveBeenCalled();
  expect(publicServicesPending.list(userId)).toEqual([]);
});

it('finds the services of the onboarding by id, even if renamed, or by name', async () => {
  const { db, powersync } = await openTestDatabase();
  const type = (id: string, name: string) =>
    db.insertInto('treatment_types').values({ id, name, organization_id: clinicId }).execute();
  const settle = (treatment_type_id: string, values: { name?: string; archived: number }) =>
    db
      .insertInto('treatment_type_organization_customizations')
      .values({ id: createId(), treatment_type_id, organization_id: clinicId, ...values })
      .execute();
  await type('crown', 'تاج');
  await settle('crown', { name: 'تاج زيركون', archived: 0 });
  await type('implant', 'زرعة');
  // Has no name of its own, so the general name applies, but it is archived.
  await settle('implant', { archived: 1 });
  const has = hasActiveOnboardingServices(db);
  // The old name of the renamed service finds nothing, and being archived outweighs a match by
  // both id and name. The last two cases set an empty snapshot apart from a missing one.
  const cases: [OnboardingServicesSnapshot | undefined, boolean][] = [
    [{ treatmentTypeIds: ['crown'], names: [] }, true],
    [{ treatmentTypeIds: [], names: ['تاج زيركون'] }, true],
    [{ treatmentTypeIds: [], names: ['تاج'] }, false],
    [{ treatmentTypeIds: ['implant'], names: ['زرعة'] }, false],
    [{ treatmentTypeIds: [], names: [] }, false],
    [undefined, true],
  ];
  for (const [services, expected] of cases) {
    expect(await has(clinicId, services), JSON.stringify(services)).toBe(expected);
  }
  // Even without a snapshot, only services that belong to the given clinic count.
  expect(await has('another clinic')).toBe(false);
  await powersync.close();
});
