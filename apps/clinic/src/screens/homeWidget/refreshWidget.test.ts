/*
 * Follows a refresh of the widget from its trigger to the picture. The database is a test
 * database, while the home screen, the application's state and the data system are replaced by
 * mocks. `draw` reduces each picture to a word in `onScreen`, and `tell` and `tellStatus` let a
 * test play the part of the system. Time is faked, so delays can be checked to the millisecond.
 * The modules keep state between tests, which `beforeEach` and `afterEach` have to reset.
 */
import { ObservableHint } from '@legendapp/state';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type AppStateName, appState } from '#/device/appState';
import { homeWidget, type WidgetVariant } from '#/device/homeWidget';
import type { SystemStatus } from '#/library/data/syncStatus';
import { system$ } from '#/library/data/system';
import { explicitSignOut$, session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { openTestDatabase } from '#test/openTestDatabase';
import { initWidgetRefreshTriggers } from './initWidgetRefreshTriggers';
import { publishSignedOutWidget } from './publishWidget';
import { readWidgetRefreshMarker } from './refreshMarker';
import { runWidgetRefreshNow, widgetTaskDefinition } from './refreshWidget';

vi.mock('#/device/appState', () => ({ appState: { current: () => 'active', subscribe: vi.fn() } }));
vi.mock('#/device/homeWidget', () => ({ homeWidget: { publish: vi.fn() } }));
// `vi.mock` is moved above the imports, so the factory loads the library itself rather than use
// the import at the top.
vi.mock('#/library/data/system', async () => ({
  system$: (await import('@legendapp/state')).observable(null),
}));

const publish = vi.mocked(homeWidget as NonNullable<typeof homeWidget>).publish;
let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
let onScreen: string;
/**
 * This and `tellStatus` are assigned only when the triggers subscribe, so a test has to call
 * `initWidgetRefreshTriggers` first.
 */
let tell: (state: AppStateName) => void;
let tellStatus: () => void;
/**
 * Does nothing until a test starts the triggers, so that `afterEach` can call it in any case.
 */
let stop = () => {};

const START = new Date('2027-03-08T10:40Z');
/**
 * The asynchronous variant also lets promises settle between timers, which a refresh needs in
 * order to get from one step to the next.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const countOfPictures = () => publish.mock.calls.length;
const failToDraw = () => {
  publish.mockRejectedValueOnce(new Error('no room'));
  return runWidgetRefreshNow();
};
const addVisit = (id: string) =>
  clinic.insert('patient_appointments', {
    id,
    patient_profile_id: 'samer',
    starts_at: '2027-03-08T12:00:00.000Z',
    ends_at: '2027-03-08T13:00:00.000Z',
  });

/** Draws the widget as text, and notes whether it shows names. */
const draw = async (_id: string, layOut: () => readonly WidgetVariant[]) => {
  // One variant is enough, as all of them have the same content.
  const [variant] = layOut();
  const text = JSON.stringify(variant);
  onScreen = text.includes('سامر') ? 'names' : text.includes('تسجيل الدخول') ? 'signed out' : 'nothing';
};

const makeSystem = (details: object = {}) => ({
  isOpen: true,
  initialised: Promise.resolve(),
  currentStatus: { isFirstSyncCompleted: true },
  listenToStatusChange: (callback: (status: SystemStatus) => void) => {
    tellStatus = () => callback({} as SystemStatus);
  },
  db: clinic.db,
  ...details,
});
/**
 * `opaque` keeps the observable from looking into the system, so that its database and promise are
 * handed out as they are.
 */
const hold = (system: object | null) => system$.set(system && (ObservableHint.opaque(system) as never));

/** Lets this many reads of the database fail. */
const lock = (times: number, message = 'SqliteError: database is locked (5)') => {
  const { selectFrom } = clinic.db;
  const refused = vi.fn();
  vi.spyOn(clinic.db, 'selectFrom').mockImplementation(((...tables: Parameters<typeof selectFrom>) => {
    // Each refusal ends one attempt at its first read, so the number of refusals is also the
    // number of failed attempts.
    if (refused.mock.calls.length < times) {
      refused();
      throw new Error(message);
    }
    return selectFrom.apply(clinic.db, tables);
  }) as typeof selectFrom);
  return refused;
};

beforeEach(async () => {
  // Only these are faked. Microtasks and `setImmediate` stay real, so work that depends on them
  // goes on while the clock stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: START });
  clinic = await openTestDatabase();
  await clinic.insert('organizations', { id: 'here' });
  await clinic.insert('user_organization_associations', { id: 'm', user_id: 'rana', organization_id: 'here' });
  await clinic.insert('patient_profiles', { id: 'samer', first_name: 'سامر', organization_id: 'here' });
  await addVisit('visit');
  // Forget what an earlier test has drawn.
  await publishSignedOutWidget();
  onScreen = 'blank';
  // The reset also forgets the call just made by `publishSignedOutWidget`, so that counts start at
  // zero.
  publish.mockReset().mockImplementation(draw);
  vi.mocked(appState.subscribe).mockImplementation((listener) => {
    tell = listener;
    return () => {};
  });
  session$.set(makeSession('rana'));
  hold(makeSystem());
});
afterEach(async () => {
  // Before the database closes, so that no pending refresh reads from it afterwards.
  stop();
  explicitSignOut$.set(false);
  await clinic.powersync.close();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it('draws the next appointments, and records its progress', async () => {
  expect(await runWidgetRefreshNow()).toBe(true);
  expect(onScreen).toBe('names');
  const done = { origin: 'manual', triggeredAt: START.toISOString(), count: 1, ok: true };
  expect(readWidgetRefreshMarker()).toMatchObject(done);
  // A failed drawing makes the refresh resolve to false, not reject. The count is recorded all the
  // same, because reading had succeeded.
  expect(await failToDraw()).toBe(false);
  expect(readWidgetRefreshMarker()).toMatchObject({ count: 1, ok: false, error: 'no room' });
});

it('draws an empty widget without appointments', async () => {
  await clinic.db.deleteFrom('patient_appointments').execute();
  expect([await runWidgetRefreshNow(), onScreen]).toEqual([true, 'nothing']);
});

it('changes nothing until the first sync is complete', async () => {
  hold(makeSystem({ currentStatus: { isFirstSyncCompleted: false } }));
  // The task reports success although it drew nothing: 'blank' is the value from `beforeEach`.
  expect([await widgetTaskDefinition.run(), onScreen]).toEqual([true, 'blank']);
  expect(readWidgetRefreshMarker()).toMatchObject({ origin: 'background', error: 'not-synced' });
});

it('draws the signed-out widget without a user', async () => {
  // The session is still set here. Only the data system is absent, and the refresh waits 30
  // seconds for it before it gives up.
  hold(null);
  const refreshed = runWidgetRefreshNow();
  await pass(30_000);
  expect([await refreshed, onScreen]).toEqual([false, 'signed out']);
  expect(readWidgetRefreshMarker()).toMatchObject({ error: 'no-system', waitedMsForSystem: 30_000 });
});

it('tries a locked database up to four times, and doesn’t retry after other failures', async () => {
  const refusals = lock(3);
  const refreshed = runWidgetRefreshNow();
  // The pauses between attempts are 150, 400 and 900 ms. One millisecond before their sum of 1450,
  // three attempts have failed and the fourth is yet to come.
  await pass(150 + 400 + 899);
  expect([refusals.mock.calls.length, onScreen]).toEqual([3, 'blank']);
  await pass(1);
  expect([await refreshed, onScreen]).toEqual([true, 'names']);

  const more = lock(4);
  // The expectation is attached before time passes. Otherwise the promise would reject while
  // nobody handles it.
  const refused = expect(runWidgetRefreshNow()).rejects.toThrow('locked');
  await pass(1450);
  await refused;
  expect(more).toHaveBeenCalledTimes(4);
  lock(1);
  await expect(runWidgetRefreshNow({ retryOnLock: false })).rejects.toThrow('locked');
  lock(1, 'disk full');
  // The background task turns the failure into false, where the direct call rejects. No time has
  // to pass, as this error isn't retried.
  expect(await widgetTaskDefinition.run()).toBe(false);
});

it.each([
  ['signs out', () => explicitSignOut$.set(true)],
  ['was signed out from another device', () => session$.set(null)],
  ['was replaced by a colleague', () => hold(makeSystem())],
])('removes the names once the user %s, even during a refresh', async (_, leave) => {
  stop = initWidgetRefreshTriggers();
  await runWidgetRefreshNow();
  expect(onScreen).toBe('names');

  // While the data are read.
  const { selectFrom } = clinic.db;
  // Only the first read is replaced, so the user leaves after the refresh has begun and before it
  // has its data.
  vi.spyOn(clinic.db, 'selectFrom').mockImplementationOnce(((...tables: Parameters<typeof selectFrom>) => {
    leave();
    return selectFrom.apply(clinic.db, tables);
  }) as typeof selectFrom);
  expect([await runWidgetRefreshNow(), onScreen]).toEqual([false, 'signed out']);

  // While they are drawn.
  explicitSignOut$.set(false);
  session$.set(makeSession('rana'));
  publish.mockImplementationOnce(async (...picture) => {
    leave();
    // Lets the names arrive after any picture that the triggers draw in response. The refresh
    // itself then has to notice the change and replace them.
    await Promise.resolve();
    await draw(...picture);
  });
  expect([await runWidgetRefreshNow(), onScreen]).toEqual([false, 'signed out']);
});

it('removes the names at once at sign-out, and never shows them again after later changes', async () => {
  stop = initWidgetRefreshTriggers();
  await pass(0);
  await runWidgetRefreshNow();
  tellStatus();
  await pass(1000);
  // One second into the debounce, so a refresh is still pending. It falls due 500 ms later, and
  // going to the background starts another; neither may bring the names back.
  explicitSignOut$.set(true);
  await pass(0);
  expect(onScreen).toBe('signed out');
  await pass(500);
  tell('background');
  await pass(2000);
  expect(onScreen).toBe('signed out');
});

it('removes the names when a colleague signs in after the session expired', async () => {
  stop = initWidgetRefreshTriggers();
  await runWidgetRefreshNow();
  // A new session object for the same user, which must not count as a change of user.
  session$.set({ ...makeSession('rana') });
  expect(onScreen).toBe('names');
  session$.set(makeSession('omar'));
  // With the first sync incomplete, a refresh changes nothing. So it must be the change of session
  // that removes the names.
  hold(makeSystem({ currentStatus: { isFirstSyncCompleted: false } }));
  await pass(1500);
  expect(onScreen).toBe('signed out');
});

it('debounces changes, but refreshes at once when the application goes to the background', async () => {
  stop = initWidgetRefreshTriggers();
  // A second registration returns a function that does nothing. Calling it here must not end the
  // first one, on which the rest of the test relies.
  expect(initWidgetRefreshTriggers()).not.toThrow();
  await pass(0);
  tell('active');
  await pass(1000);
  tellStatus();
  // The status change at 1000 ms restarts the delay, so the refresh is due at 2500 ms and not at
  // 1500.
  await pass(1499);
  expect(countOfPictures()).toBe(0);
  await pass(1);
  await vi.waitFor(() => expect(countOfPictures()).toBe(1));
  tell('active');
  tell('inactive');
  tell('background');
  await pass(0);
  // Going to the background draws even though nothing has changed, whereas debounced refreshes
  // draw only changes. That is why an appointment is added before the next one.
  await vi.waitFor(() => expect(countOfPictures()).toBe(2));
  await addVisit('later');
  await pass(1500);
  await vi.waitFor(() => expect(countOfPictures()).toBe(3));
  await addVisit('last');
  tell('active');
  // Ends the triggers while a refresh is pending. The new appointment would have led to a fourth
  // picture.
  stop();
  await pass(1500);
  expect(countOfPictures()).toBe(3);
});

it.each<[string, number, () => unknown]>([
  ['nothing was changed', 0, () => {}],
  ['a patient has another name', 1, () => clinic.db.updateTable('patient_profiles').set('last_name', 'حداد').execute()],
  ['another day has begun', 1, () => vi.setSystemTime('2027-03-09T10:40Z')],
  ['the last picture could not be drawn', 1, failToDraw],
  ['the signed-out widget was drawn meanwhile', 1, publishSignedOutWidget],
])('if %s, a sync status change draws %i widgets', async (_, count, change) => {
  // The appointment now lasts until the 10th, so that it is still listed when a case moves the
  // clock to the 9th. Otherwise an empty list could not show that the new day alone causes a
  // drawing.
  await clinic.db.updateTable('patient_appointments').set('ends_at', '2027-03-10T13:00:00.000Z').execute();
  stop = initWidgetRefreshTriggers();
  await pass(0);
  await runWidgetRefreshNow();
  await change();
  // Forgets the pictures of the first refresh and of the change itself, so that only those after
  // the status change count.
  publish.mockClear();
  tellStatus();
  await pass(1500);
  // Taken before the wait, because `vi.waitFor` moves the fake clock while it polls.
  const triggeredAt = new Date().toISOString();
  // The marker shows that the refresh has read its data. Without this wait, a count of zero could
  // merely mean that it hadn't got that far.
  await vi.waitFor(() => expect(readWidgetRefreshMarker()).toMatchObject({ triggeredAt, count: 1 }));
  expect(countOfPictures()).toBe(count);
});

it('subscribes to changes only once the data system is ready', async () => {
  let open = () => {};
  const initialised = new Promise<void>((resolve) => {
    open = resolve;
  });
  const listenToStatusChange = vi.fn();
  // The system is there from the start, but `initialised` stays pending until `open` is called.
  hold(makeSystem({ initialised, listenToStatusChange }));
  stop = initWidgetRefreshTriggers();
  await pass(0);
  expect(listenToStatusChange).not.toHaveBeenCalled();
  open();
  await pass(0);
  expect(listenToStatusChange).toHaveBeenCalledOnce();
});
