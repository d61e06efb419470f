/*
 * Runs the update policy and the operators' capability procedures against a real test server. The
 * first two tests share one server and change a single capability's level: one sets and clears it,
 * the other sends bad input and expects no override to be left. The last test starts a fresh
 * server, plants a known mix of sessions and checks the counts against it, so adding or removing a
 * sign-in there changes nearly every expected number.
 */
import { CLIENT_CAPABILITIES } from '@quorvelane/domain/clientCapabilities';
import { compareVersions } from '@quorvelane/domain/compareVersions';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';
import { knownBuildsOf } from '../../updates/knownBuilds.ts';

let server: TestServer;
let owner: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
});
afterAll(() => server.stop());

/**
 * Sorting with the arguments swapped puts the highest `since` first, so a client at this version
 * is new enough for every listed capability.
 */
const [current = ''] = Object.values(CLIENT_CAPABILITIES)
  .map(({ since }): string => since)
  .sort((one, other) => compareVersions(other, one));
const token = 'packed_uploads';
const reason = 'استيراد المرضى لا يصل';

/** Asks for the policy, as each build does at its start. */
const askAs = async (person: TestPerson, client: Partial<Record<string, string>>) => {
  // Turns { version: '0.0.9' } into the header x-quorvelane-version; a key left out sends no
  // header at all, which is how a silent build is imitated.
  const named = Object.entries(client).map(([name, value]) => [`x-quorvelane-${name}`, value]);
  const headers = { authorization: `Bearer ${await person.accessToken()}`, ...Object.fromEntries(named) };
  const answer = await fetch(`${server.url}/trpc/appUpdates.policy`, { headers });
  return (await answer.json()).result.data.json;
};

it('pushes old versions as hard as operators say, and the current one not at all', async () => {
  const person = await server.makePerson();
  const { setOverride, clearOverride, list } = owner.api.platform.clientCapabilities;
  const old = { version: '0.0.9', variant: 'android-play' };
  const readCapability = async () => (await list.query()).capabilities.find((capability) => capability.token === token);
  expect(await askAs(person, old)).toMatchObject({ level: 'optional' });

  // The loop runs once per character, so the same change is sent five times. The history checked
  // below still holds a single setOverride entry, because a level equal to the one already chosen
  // is not written again.
  for (const _ of 'twice') await setOverride.mutate({ token, level: 'required', reason });
  expect(await readCapability()).toMatchObject({ level: 'required', defaultLevel: 'optional', isOverridden: true });
  expect(await askAs(person, old)).toMatchObject({ level: 'required', pushing: [token] });
  // None of these is pushed even though the override is in force: the current version, a beta of
  // it with an unknown bundle, a client that says nothing, and a version that cannot be read.
  for (const client of [
    { version: current },
    { version: `${current}-beta`, bundle: 'elsewhere' },
    {},
    { version: 'x' },
  ])
    expect(await askAs(person, client)).toEqual({ level: 'none', missing: [] });

  for (const _ of 'twice') await clearOverride.mutate({ token, reason });
  expect(await readCapability()).toMatchObject({ level: 'optional', isOverridden: false });
  expect(await askAs(person, old)).toMatchObject({ level: 'optional' });
  // Newest first. The null in `before` and `after` means that no level was chosen, not that the
  // level was 'optional'; toMatchObject also compares the array's length, so a repeated entry
  // would fail here.
  expect(platformHistoryOf(server.services.store).about(token)).toMatchObject([
    { action: 'clientCapabilities.clearOverride', reason, details: { before: 'required', after: null } },
    { action: 'clientCapabilities.setOverride', reason, details: { before: null, after: 'required' } },
  ]);
});

// One field is wrong at a time: a token that is not in the registry, a level that is not in the
// list, and a reason that is empty once trimmed. The cast to never gets these past the type
// checker.
it.each([[{ token: 'flying' }], [{ level: 'at once' }], [{ reason: ' \n ' }]])(
  'refuses %o and writes nothing',
  async (wrong) => {
    const { setOverride, list } = owner.api.platform.clientCapabilities;
    const change = setOverride.mutate({ token, level: 'required', reason, ...wrong } as never);
    await expect(change).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
    // Holds only because the test before cleared its override again.
    expect((await list.query()).capabilities.some(({ isOverridden }) => isOverridden)).toBe(false);
  },
);

it('counts recent installs by what their builds lack, and unknown builds apart', async () => {
  // The sessions of the earlier tests would be counted too, so this one starts from an empty
  // server. Reassigning the shared variable lets afterAll stop the new one.
  await server.stop();
  server = await startTestServer();
  owner = await makeOperator(server);
  const { accounts, store } = server.services;
  const clinic = await server.makeClinic({ rana: ['owner'], sami: ['doctor'], gone: ['doctor'], left: ['doctor'] });
  const { rana, sami, gone, left } = clinic.members;
  // Opens another session for the same account, so one user can stand for several installs. The
  // copy carries its own access token, and the first session stays open.
  const signInAgain = async ({ userId, ...person }: TestPerson): Promise<TestPerson> => {
    const session = await accounts.startSession(accounts.requireAccount(userId), 'password');
    return { ...person, userId, accessToken: async () => session.access_token };
  };
  // Makes the build 'older' known as having whole_transactions but not packed_uploads, so the web
  // client below lacks one and not the other although its version is current.
  knownBuildsOf(store).note({ buildId: 'older', capabilities: ['whole_transactions'] });
  const old = { variant: 'android-play', version: '0.0.9', build: '9' };
  await askAs(rana, old);
  await askAs(await signInAgain(rana), old);
  await askAs(sami, { variant: 'web', version: current, build: 'older', bundle: 'older' });
  await askAs(await signInAgain(sami), { variant: 'ios', version: '0.0.9', build: '4' });
  await askAs(await signInAgain(sami), { variant: 'android-play', version: current, build: '12' });
  await askAs(await signInAgain(sami), { variant: 'a toaster' });
  await askAs(gone, old);
  // Moves the session 31 days back, one day beyond the window of 30, so it drops out of every
  // count. The next person drops out because the session is ended.
  store.sqlite.prepare('update sessions set seen_at = seen_at - 31 * 86400 where account_id = ?').run(gone.userId);
  await askAs(left, old);
  accounts.endSessions(left.userId);

  const { list, lagging } = owner.api.platform.clientCapabilities;
  // Seven installs: two of rana, four of sami and one of the owner, who make up the three users.
  // The toaster and the owner's device are the two unknown ones, and of their users only sami
  // belongs to a clinic.
  const { capabilities, ...answer } = await list.query();
  // The owner's own device, which says nothing of itself, is the second of the unknown ones.
  expect(answer).toEqual({
    windowDays: 30,
    active: { installs: 7, users: 3 },
    preRegistry: { sessions: 2, users: 2, organizations: 1, byVariant: { other: 2 } },
  });
  expect(capabilities.map((capability) => capability.token)).toEqual(Object.keys(CLIENT_CAPABILITIES));
  // Four installs lack the token: both of rana's, sami's ios one and the web one with the bundle
  // 'older'. The Android build 12 at the current version has it, hence minBuildNumber 12.
  expect(capabilities.find((capability) => capability.token === token)).toMatchObject({
    lacking: { byVariant: { 'android-play': 2, ios: 1, web: 1 } },
    releases: [
      {
        variant: 'android-play',
        store: { minVersion: current, minBuildNumber: 12, reachedDevices: true },
        otaBundles: 0,
        unfixable: 0,
      },
      { variant: 'ios', otaBundles: 0, unfixable: 1 },
      { variant: 'web', otaBundles: 0, unfixable: 0 },
      { variant: 'other', otaBundles: 0, unfixable: 0 },
    ],
  });

  // The group with the most installs comes first, here rana's two sessions, which share variant,
  // version and build and so make one group with one user.
  const groups = await lagging.query({ token });
  expect(groups[0]).toEqual({
    variant: 'android-play',
    appVersion: '0.0.9',
    bundleId: null,
    nativeBuild: '9',
    installs: 2,
    users: 1,
    lastSeenAt: expect.any(Date),
  });
  expect(groups).toHaveLength(3);
  // The web client is missing from this answer, since its build was noted as having
  // whole_transactions.
  expect((await lagging.query({ token: 'whole_transactions' })).map(({ variant }) => variant).sort()).toEqual([
    'android-play',
    'ios',
  ]);
});
