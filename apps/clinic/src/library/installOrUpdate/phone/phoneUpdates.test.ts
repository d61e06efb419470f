/*
 * Runs the phone update code against a fake device and looks at what stands in `updateState$`,
 * what was called and how often the application would have restarted. Device, analytics, policy
 * and package modules are replaced, while the code that checks, applies and listens is real. A
 * test sets its answers in `phone`, `policy` and `flags`, then calls `checkForUpdates` or
 * `applyUpdate`, or sets an observable that the listeners follow. Those listeners are registered
 * once for the whole file, so state inside the modules passes from one test to the next, and
 * `beforeEach` has to bring the phone back to a known start.
 */
import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { type AppStateName, appState } from '#/device/appState';
import { identity } from '#/device/identity';
import type { Bundle } from '#/device/updates';
import { isApkSelfUpdatesEnabled$ } from '#/library/flags/featureFlags';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { answerForInput, giveUpInput } from '#/library/unsavedInput';
import { RECHECK_INTERVAL_MS } from '../updatePolicy';
import { updateSource$ } from '../updateSource';
import { updateState$ } from '../updateState';
import { type ApkRelease, checkApkSource } from './apkSource';
import { channel$ } from './channels';
import { announcedRelease, phone, updates } from './fixtures/fakeUpdates';
import { openApkDownloadPage } from './openApkDownloadPage';
import { isOtaBundleReady } from './pendingBundle';
import { checkForUpdates } from './runCheck';
import { applyUpdate } from './runUpdate';
import { startUpdateChecks } from './startChecks';

/**
 * `vi.mock` calls are moved above the imports, so what their factories use must be created by
 * `vi.hoisted`. The objects are changed in place by the tests; replacing them would leave the
 * mocks with the old ones.
 */
const { policy, flags, listeners, download } = vi.hoisted(() => ({
  policy: { answer: null as UpdatePolicy | null },
  flags: { ota_cohort: undefined as unknown },
  listeners: [] as ((state: AppStateName) => void)[],
  download: vi.fn(async () => 'package.apk'),
}));
vi.mock('#/device/updates', () => import('./fixtures/fakeUpdates'));
// The fake restart only counts. The process and its module state live on afterwards, which is why
// tests can go on after a restart and see more than one.
vi.mock('#/device/appState', () => ({
  appState: {
    restart: vi.fn(async () => {}),
    // Kept in a list so that a test can play the return to the application by calling the
    // listeners itself.
    subscribe: (listener: (state: AppStateName) => void) => listeners.push(listener),
  },
}));
vi.mock('#/library/analytics/getAnalyticsClient', () => ({
  getAnalyticsClient: async () => ({
    reloadFeatureFlagsAsync: async () => {},
    getFeatureFlag: (key: 'ota_cohort') => flags[key],
  }),
}));
// A null answer stands for a policy that couldn't be refreshed: `fresh` is then false. Setting
// `policy.answer` to an object makes it true as well.
vi.mock('../updatePolicy', () => ({
  RECHECK_INTERVAL_MS: 14_400_000,
  refreshUpdatePolicy: vi.fn(async () => ({ policy: policy.answer, fresh: policy.answer !== null })),
}));
vi.mock('./apkSource', () => ({ checkApkSource: vi.fn(async () => null), installedVersionCode: () => 7 }));
vi.mock('./apkDownload', () => ({ downloadApk: download, sweepApkCache: vi.fn(async () => {}) }));
vi.mock('./openApkDownloadPage', () => ({ openApkDownloadPage: vi.fn() }));

/**
 * Each call makes a new `download` mock, so its calls are counted per bundle. The id stays `b2`
 * unless a test changes it, and that matters wherever the staged bundle or an earlier rollback is
 * compared by id.
 */
const bundle = (changes: Partial<Bundle> = {}): Bundle => ({
  id: 'b2',
  status: 'UPDATE',
  isBuiltIn: false,
  shouldForceUpdate: false,
  message: 'News',
  download: vi.fn(async () => true),
  ...changes,
});
const release: ApkRelease = { ...announcedRelease, mandatory: true, abi: 'universal' };
const requires = (change: Partial<UpdatePolicy>): UpdatePolicy => ({ level: 'required', missing: ['a'], ...change });

const offer = (change: Partial<typeof phone>) => Object.assign(phone, change);
const state = () => updateState$.peek();
/**
 * Advancing by zero fires no later timer, but lets pending promises run on. Tests use it after
 * actions whose promise they can't await, such as a check started by a listener.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const restarts = () => vi.mocked(appState.restart).mock.calls.length;

// Fake timers come first, so that the times noted by the checks follow the fake clock. Setting the
// ready flag starts a first check through the listener; `beforeEach` lets it end.
beforeAll(() => {
  vi.useFakeTimers();
  startUpdateChecks();
  authenticatedAppReady$.set(true);
});

beforeEach(async () => {
  // A test may leave a check under way, for example by setting `updateSource$` back to `auto` in
  // its last line. It has to end before the answers below are replaced.
  await settle();
  identity.variant = 'android-standalone';
  // With no bundle, store update or package on offer, the check below finds no candidate, and
  // `runCheck` then drops the staged id.
  offer({ bundle: null, store: { updateAvailable: false }, channel: 'standalone-production', cohort: '500' });
  policy.answer = null;
  flags.ota_cohort = undefined;
  isApkSelfUpdatesEnabled$.set(true);
  vi.mocked(checkApkSource).mockResolvedValue(null);
  // What an earlier test has staged is forgotten.
  await checkForUpdates();
  // Comes last, so that the check above isn't counted in the test. Only recorded calls are
  // cleared; a lasting answer given with `mockResolvedValue` or `mockRejectedValue` stays in
  // place.
  vi.clearAllMocks();
});

it('tells whether all sources have answered when it finds no update', async () => {
  await checkForUpdates();
  expect(state()).toEqual({
    state: 'check_for_updates_done',
    result: null,
    policyFresh: false,
    policyRequired: false,
  });
  policy.answer = requires({});
  // Returning null alone means that there is no newer package. The call of `onFailure` is what
  // tells a source that failed from one that has nothing, and so leads to `incomplete`.
  vi.mocked(checkApkSource).mockImplementation(async (_, { onFailure } = {}) => {
    onFailure?.();
    return null;
  });
  updates.bundles.check.mockRejectedValueOnce(new Error('No network'));
  await checkForUpdates();
  expect(state()).toMatchObject({ incomplete: true, policyFresh: true, policyRequired: true });
});

it('downloads a bundle once, and starts it when somebody wants it', async () => {
  const found = bundle();
  offer({ bundle: found });
  // The policy spells the id `B2` and the bundle has `b2`: the offer must still become required,
  // so letter case may not decide.
  policy.answer = requires({ satisfiedBy: { ota: { bundleIds: ['B2'] } } });
  await checkForUpdates();
  expect(state()).toMatchObject({
    state: 'done',
    result: { type: 'ota', id: 'b2', message: 'News', level: 'required', missing: ['a'], shouldForceUpdate: true },
  });
  // The second check finds `b2` staged already, so `offerBundle` publishes it without another
  // download. The press finds it staged too and goes straight to the restart.
  await checkForUpdates({ background: true });
  expect(found.download).toHaveBeenCalledOnce();
  expect(restarts()).toBe(0);
  await applyUpdate();
  expect(found.download).toHaveBeenCalledOnce();
  expect(updates.bundles.reload).toHaveBeenCalledOnce();
  expect(restarts()).toBe(1);
});

it('keeps a known result in sight while it checks in the background', async () => {
  offer({ bundle: bundle() });
  await checkForUpdates();
  const seen: string[] = [];
  const stop = updateState$.onChange(({ value }) => void seen.push(value.state));
  // An installable result is known by now, so the background check skips the in-progress state.
  // The check after it runs in the foreground and shows that state although the result is the
  // same.
  await checkForUpdates({ background: true });
  expect(seen).not.toContain('check_for_updates_in_progress');
  await checkForUpdates();
  expect(seen).toContain('check_for_updates_in_progress');
  stop();
});

it.each([
  ['throws', () => Promise.reject(new Error('Cut off')), 'Cut off'],
  ['is refused', async () => false, 'Bundle download failed'],
])('tells when the download of a bundle %s, and tries again on a press', async (_, fail, message) => {
  const found = bundle({ download: vi.fn(fail) });
  offer({ bundle: found });
  await checkForUpdates();
  expect(state()).toMatchObject({ state: 'check_for_updates_error', error: new Error(message) });
  expect(isOtaBundleReady()).toBe(false);
  // The function held by `holdBundle` calls `bundle.download` anew on each press, so the new
  // answer reaches it. The state is then set by hand, because after the error no result is left
  // for `applyUpdate` to act on.
  vi.mocked(found.download).mockResolvedValue(true);
  updateState$.set({
    state: 'done',
    result: { type: 'ota', status: 'UPDATE', level: 'optional', missing: [], shouldForceUpdate: false },
  });
  await applyUpdate();
  expect(restarts()).toBe(1);
});

it('goes back to an earlier bundle at once, but never over what somebody types', async () => {
  const rollback = bundle({ status: 'ROLLBACK', shouldForceUpdate: true });
  offer({ bundle: rollback });
  await checkForUpdates();
  await settle();
  expect(restarts()).toBe(1);
  const closeForm = answerForInput(() => true);
  // Another id makes this a new rollback. One that has already led to a restart is not forced
  // again, as the next test shows.
  offer({ bundle: { ...rollback, id: 'b1' } });
  await checkForUpdates();
  await settle();
  expect(restarts()).toBe(1);
  expect(state()).toEqual({ state: 'idle' });
  closeForm();
  await vi.advanceTimersByTimeAsync(1250);
  expect(restarts()).toBe(2);
});

it('restarts only once for a rollback that does not take effect, and offers it from then on', async () => {
  offer({ bundle: bundle({ id: 'b0', status: 'ROLLBACK', shouldForceUpdate: true }) });
  await checkForUpdates();
  await settle();
  // The phone still offers `b0` after its restart, so the rollback was in vain. The second check
  // takes the ordinary way instead: download, then an offer with the default level `optional`.
  await checkForUpdates();
  await settle();
  expect(restarts()).toBe(1);
  expect(state()).toMatchObject({ state: 'done', result: { id: 'b0', level: 'optional' } });
});

it('lets the newer of two checks have the last word', async () => {
  identity.variant = 'android-play';
  let answerFirst = (_: Bundle | null) => {};
  // Only the first request hangs. The second check waits for its turn behind it, and so sees the
  // store update that is offered before the first one is let go.
  updates.bundles.check.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  const first = checkForUpdates();
  const second = checkForUpdates();
  await settle();
  offer({ store: { updateAvailable: true, storeVersion: '21' } });
  answerFirst(bundle());
  await Promise.all([first, second]);
  expect(state()).toMatchObject({ state: 'done', result: { type: 'native', message: '21' } });
});

it('ends every check, whatever the sources answer', async () => {
  identity.variant = 'android-play';
  const { check } = updates.store;
  // This source never answers, so the check can end only by giving up on it within the 20 seconds
  // that are advanced. The function is replaced by hand and must be put back by hand.
  updates.store.check = () => new Promise(() => {});
  const checked = checkForUpdates();
  await vi.advanceTimersByTimeAsync(20_000);
  await checked;
  expect(state()).toMatchObject({ state: 'check_for_updates_done', incomplete: true });
  updates.store.check = check;

  offer({ bundle: bundle() });
  // The cast hides that `missing` is absent. The check breaks off on such a policy, and the error
  // state must replace the busy one, or users couldn't start another check.
  policy.answer = { level: 'required' } as UpdatePolicy;
  await checkForUpdates();
  expect(state()).toMatchObject({ state: 'check_for_updates_error' });
});

it('offers a rollback that is not urgent, and none to the installed bundle', async () => {
  offer({ bundle: bundle({ status: 'ROLLBACK' }) });
  await checkForUpdates();
  expect(state()).toMatchObject({ state: 'done', result: { status: 'ROLLBACK', level: 'optional' } });
  offer({ bundle: bundle({ status: 'ROLLBACK', isBuiltIn: true, shouldForceUpdate: true }) });
  await checkForUpdates();
  expect(state()).toMatchObject({ state: 'check_for_updates_done' });
  expect(restarts()).toBe(0);
});

it('waits with the restart for what was typed during the download, but not for what was given up', async () => {
  const closeForm = answerForInput(() => true);
  offer({ bundle: bundle() });
  await checkForUpdates();
  const applied = applyUpdate();
  await settle();
  expect(restarts()).toBe(0);
  // The first press is still waiting for the form. The second runs with the input given up, skips
  // that wait and restarts at once; the first follows after the form closes, which makes two
  // restarts.
  await giveUpInput(applyUpdate);
  expect(restarts()).toBe(1);
  closeForm();
  await vi.advanceTimersByTimeAsync(1250);
  await applied;
  expect(restarts()).toBe(2);
});

it('downloads a package ahead, and hands it to the installer', async () => {
  vi.mocked(checkApkSource).mockResolvedValue(release);
  await checkForUpdates();
  expect(download).toHaveBeenCalledOnce();
  const { versionCode, downloadUrl, sha256, sizeBytes, releaseNotesUrl, abi } = release;
  expect(state()).toMatchObject({
    state: 'done',
    result: {
      type: 'apk',
      level: 'required',
      humanReadableVersion: '2.0',
      apk: { versionCode, downloadUrl, sha256, sizeBytes, releaseNotesUrl, abi },
    },
  });
  // The fake download answers with `package.apk` both for the check and for the press, and that
  // file name is what the installer must receive.
  await applyUpdate();
  expect(updates.packages.install).toHaveBeenCalledWith('package.apk');
  expect(openApkDownloadPage).not.toHaveBeenCalled();
});

// The failing download fails twice, ahead of time and on the press, yet the release is still
// offered. With packages switched off nothing is downloaded, and the press goes directly to the
// page.
it.each<[string, () => void]>([
  ['the download fails', () => download.mockRejectedValue(new Error('No space'))],
  ['the installer does not open', () => updates.packages.install.mockRejectedValueOnce(new Error('Forbidden'))],
  ['packages are switched off', () => isApkSelfUpdatesEnabled$.set(false)],
])('opens the page with the package where %s', async (_, fail) => {
  vi.mocked(checkApkSource).mockResolvedValue(release);
  fail();
  await checkForUpdates();
  expect(state()).toMatchObject({ state: 'done', result: { type: 'apk' } });
  await applyUpdate();
  expect(openApkDownloadPage).toHaveBeenCalledOnce();
  expect(state()).toMatchObject({ state: 'done', result: { type: 'apk' } });
  // `vi.clearAllMocks` would leave the rejection in place for later tests.
  download.mockResolvedValue('package.apk');
});

it.each([
  ['android-play', 'auto', 'play'],
  ['android-play', 'apk', 'play'],
  ['android-standalone', 'auto', 'apk'],
  ['android-standalone', 'play', 'play'],
  ['ios', 'play', undefined],
] as const)('asks from %s with "%s" only what may install there', async (variant, source, expected) => {
  identity.variant = variant;
  offer({ store: { updateAvailable: true, storeVersion: '21', serverUpdateType: 'FLEXIBLE' } });
  vi.mocked(checkApkSource).mockResolvedValue(release);
  updateSource$.set(source);
  await checkForUpdates();
  const found = state();
  const type = found.state === 'done' && found.result.type;
  // Translates the table: `play` is expected as type `native`, `apk` as `apk`, and undefined as
  // false, which is what `type` holds when no result was found.
  expect(type).toBe(expected === 'play' ? 'native' : (expected ?? false));
  expect(vi.mocked(checkApkSource).mock.calls.length > 0).toBe(expected === 'apk');
  updateSource$.set('auto');
});

it('prefers the update of the store that covers the application, so that nobody types meanwhile', async () => {
  identity.variant = 'android-play';
  offer({ store: { updateAvailable: true, storeVersion: 'x', serverUpdateType: 'IMMEDIATE' } });
  await checkForUpdates();
  expect(state()).toMatchObject({ result: { type: 'native', level: 'required', message: 'x' } });
  await applyUpdate();
  expect(updates.store.start.mock.calls).toEqual([[true]]);
  updates.store.start.mockResolvedValueOnce(false);
  await applyUpdate();
  // The first press needs one call, since the immediate kind opens. In the second it is refused,
  // so a call without arguments follows, which gives three calls in all.
  expect(updates.store.start.mock.calls).toEqual([[true], [true], []]);
  updates.store.start.mockResolvedValueOnce(false).mockResolvedValueOnce(false);
  await expect(applyUpdate()).rejects.toThrow('تعذّر بدء التحديث');
});

// Numbers count from 1 to 1000 and lose leading zeros, and names are put in lower case. Anything
// else, including a name of 65 letters or a value that is no string, leaves the phone in its own
// cohort `500`.
it.each([
  ['1000', '1000'],
  ['007', '7'],
  ['1001', '500'],
  ['0', '500'],
  ['Beta-1', 'beta-1'],
  ['ب', '500'],
  ['a'.repeat(65), '500'],
  [true, '500'],
])('given the cohort %s, belongs to the cohort %s', async (flag, expected) => {
  flags.ota_cohort = flag;
  await checkForUpdates();
  await checkForUpdates();
  expect(phone.cohort).toBe(expected);
  flags.ota_cohort = undefined;
  await checkForUpdates();
  expect(phone.cohort).toBe('500');
  // An accepted flag sets the cohort once, although two checks see it, and once more to return to
  // `500` when the flag is gone. A rejected flag never touches the cohort.
  expect(updates.bundles.setCohort).toHaveBeenCalledTimes(expected === '500' ? 0 : 2);
});

it('checks on return after four hours', async () => {
  const comeBack = () => {
    for (const tell of listeners) tell('active');
    return settle();
  };
  // The check in `beforeEach` set the time of the last check. One millisecond short of 14,400,000
  // the return is ignored; at exactly that number it counts as due.
  await vi.advanceTimersByTimeAsync(RECHECK_INTERVAL_MS - 1);
  await comeBack();
  expect(updates.bundles.check).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await comeBack();
  expect(updates.bundles.check).toHaveBeenCalledOnce();
});

// Leaving production for another channel needs only a check. Leaving `standalone-beta` needs a
// reset and a restart, because the updater can switch only from the built-in channel.
it('follows a chosen channel, and starts anew to leave it', async () => {
  channel$.set('standalone-beta');
  await settle();
  expect(updates.bundles.check).toHaveBeenLastCalledWith('standalone-beta', expect.any(Function));
  expect(restarts()).toBe(0);
  offer({ channel: 'standalone-beta' });
  channel$.set('');
  await settle();
  expect(updates.bundles.resetChannel).toHaveBeenCalledOnce();
  expect(restarts()).toBe(1);
  channel$.set('standalone-beta');
  await settle();
  expect(restarts()).toBe(1);
});

it('checks when a tester chooses another source', async () => {
  updateSource$.set('play');
  await settle();
  expect(updates.bundles.check).toHaveBeenCalledOnce();
  updateSource$.set('auto');
});

it('forgets a channel that never took effect when the application opens, without a restart', async () => {
  channel$.set('standalone-beta');
  await settle();
  vi.clearAllMocks();
  authenticatedAppReady$.set(false);
  // The change to true runs the opening steps again. They set `channel$` to the channel that is
  // really running, and the listener must not take this correction for a choice, hence one check
  // and no reset.
  authenticatedAppReady$.set(true);
  await settle();
  expect(channel$.peek()).toBe('standalone-production');
  expect(updates.bundles.check).toHaveBeenCalledOnce();
  expect(updates.bundles.resetChannel).not.toHaveBeenCalled();
  expect(restarts()).toBe(0);
});

it('leaves a channel of the other kind of build before it checks', async () => {
  offer({ channel: 'play-beta' });
  await checkForUpdates();
  expect(updates.bundles.resetChannel).toHaveBeenCalledOnce();
});
