/*
 * Runs the background tasks against faked device modules and a replaceable data system: their
 * registration as the application's state changes, the wait for a usable system, and one whole
 * sync run. Tests put a system into the mocked `system$` with `hold` and choose the state through
 * `appState.current`. The clock is faked, so a timed wait ends only when a test advances it;
 * advancing by 0 merely lets pending promises go on.
 */
import { ObservableHint } from '@legendapp/state';
import { beforeEach, expect, it, vi } from 'vitest';
import { type AppStateName, appState } from '#/device/appState';
import { backgroundTasks } from '#/device/backgroundTasks';
import { clearSyncNotification, showSyncNotification } from '#/device/syncNotification';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import type { PowerSyncSystem } from '../PowerSyncSystem';
import { system$ } from '../system';
import { initializeBackgroundTasks } from './initializeBackgroundTasks';
import { syncTaskDefinition } from './syncTask';
import { waitForReadySystem } from './waitForReadySystem';

vi.mock('#/device/appState', () => ({ appState: { current: vi.fn(), subscribe: vi.fn() } }));
vi.mock('#/device/syncNotification', () => ({
  presentNotificationsQuietly: vi.fn(),
  showSyncNotification: vi.fn(async () => {}),
  clearSyncNotification: vi.fn(async () => {}),
}));
vi.mock('#/device/backgroundTasks', () => {
  // Created inside the factory, because vitest moves `vi.mock` above the imports, where variables
  // of this file don't exist yet. Remembering the names lets a second registration be noticed.
  const registered = new Set<string>();
  return {
    backgroundTasks: {
      define: vi.fn(),
      isRegistered: async ({ name }: { name: string }) => registered.has(name),
      register: vi.fn(async ({ name }: { name: string }) => void registered.add(name)),
      unregister: vi.fn(async ({ name }: { name: string }) => void registered.delete(name)),
    },
  };
});
vi.mock('../system', async () => ({ system$: (await import('@legendapp/state')).observable(null) }));

/**
 * Opaque, so that Legend-State keeps the system as one plain value and doesn't observe its fields.
 * Null passes through unchanged and stands for nobody signed in.
 */
const hold = (system: object | null) => system$.set(system && (ObservableHint.opaque(system) as never));
const makeSystem = (details: object) => ({
  isOpen: true,
  initialised: Promise.resolve(),
  init: vi.fn(async () => {}),
  currentStatus: { isFirstSyncCompleted: false },
  ...details,
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(appState.current).mockReturnValue('background');
  vi.mocked(clearSyncNotification).mockClear();
  hold(null);
});

it('asks for background work only while the application is out of sight', async () => {
  let tell: (state: AppStateName) => unknown = () => {};
  vi.mocked(appState.subscribe).mockImplementation((listener) => {
    tell = listener;
    return () => {};
  });
  vi.mocked(appState.current).mockReturnValue('active');
  const started = initializeBackgroundTasks();
  await vi.advanceTimersByTimeAsync(0);
  expect(backgroundTasks?.define).toHaveBeenCalledWith(syncTaskDefinition);
  expect(appState.subscribe).not.toHaveBeenCalled();
  authenticatedAppReady$.set(true);
  await started;
  await tell('background');
  // The name is in the set by now, so this one registers nothing.
  await tell('background');
  expect(backgroundTasks?.register).toHaveBeenCalledOnce();
  expect(clearSyncNotification).not.toHaveBeenCalled();
  await tell('active');
  expect(backgroundTasks?.unregister).toHaveBeenCalledOnce();
  // The system may have ended a run before it could do so.
  expect(clearSyncNotification).toHaveBeenCalledOnce();
});

it.each([
  ['nobody is signed in', null, {}, { status: 'not-ready', reason: 'no-system' }],
  ['the first download goes on', makeSystem({}), {}, { status: 'not-ready', reason: 'not-synced' }],
  ['the first download may go on', makeSystem({}), { requireFirstSync: false }, { status: 'ready' }],
])('reports whether the data system is ready when %s', async (_, system, options, expected) => {
  hold(system);
  const result = waitForReadySystem(options);
  // As long as the whole wait for a system, which the first case uses up; the other two find
  // theirs at once.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await result).toMatchObject(expected);
});

it('opens the database itself only where no screen does', async () => {
  const system = makeSystem({ isOpen: false });
  system.init.mockImplementation(async () => {
    system.isOpen = true;
  });
  hold(system);
  vi.mocked(appState.current).mockReturnValue('active');
  // On screen, `initialised` has resolved but the database stayed closed, and `init` is left to
  // the startup.
  expect(await waitForReadySystem({ requireFirstSync: false })).toEqual({ status: 'not-ready', reason: 'no-db' });
  vi.mocked(appState.current).mockReturnValue('background');
  // Nobody else would open it.
  system.initialised = new Promise(() => {});
  // `init` alone opens it now. A wait for `initialised` would hang, since it never settles and the
  // clock stands still.
  expect(await waitForReadySystem({ requireFirstSync: false })).toMatchObject({ status: 'ready' });
});

it('syncs until everything has arrived, then removes its notification', async () => {
  let tell = (_: object) => {};
  const powersync = {
    connected: false,
    registerListener: ({ statusChanged }: { statusChanged: typeof tell }) => {
      tell = statusChanged;
      return () => {};
    },
  } as unknown as PowerSyncSystem['powersync'];
  hold(makeSystem({ powersync }));
  // Showing the notification fails here, and the run must go on to `true` all the same.
  vi.mocked(showSyncNotification).mockRejectedValueOnce(new Error('not allowed'));
  vi.spyOn(console, 'warn').mockReturnValue();
  const done = vi.fn();
  void syncTaskDefinition.run().then(done);
  // Lets the run get as far as its listener; before that, `tell` is still the empty function.
  await vi.advanceTimersByTimeAsync(0);
  // A sync time alone isn't enough: an upload is still running, so the listener stays.
  tell({ lastSyncedAt: new Date(), dataFlowStatus: { uploading: true } });
  await vi.advanceTimersByTimeAsync(0);
  expect(done).not.toHaveBeenCalled();
  tell({ lastSyncedAt: new Date(), dataFlowStatus: {} });
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toHaveBeenCalledWith(true);
  expect(clearSyncNotification).toHaveBeenCalled();
});
