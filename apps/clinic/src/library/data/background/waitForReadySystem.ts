import { when } from '@legendapp/state';
import { appState } from '#/device/appState';
import { createLogger } from '#/library/logging/createLogger';
import { pause } from '#/utils/pause';
import type { PowerSyncSystem } from '../PowerSyncSystem';
import { system$ } from '../system';

const SYSTEM_WAIT_MS = 30_000;
const DATABASE_WAIT_MS = 15_000;

const logger = createLogger('Background Task/System');

export type ReadySystemResult =
  { status: 'ready'; system: PowerSyncSystem } | { status: 'not-ready'; reason: 'no-system' | 'no-db' | 'not-synced' };

const within = (limitMs: number, event: Promise<unknown>) => Promise.race([event, pause(limitMs)]);

const waitForSystem = async (): Promise<PowerSyncSystem | null> => {
  if (!system$.peek()) {
    logger.log('system$ not hydrated yet (expected in a headless context) — waiting…');
    await within(SYSTEM_WAIT_MS, when(system$));
  }
  return system$.peek() as PowerSyncSystem | null;
};

/** The data system of the signed-in user, also where the application was started without a screen. */
export const waitForReadySystem = async ({ requireFirstSync = true } = {}): Promise<ReadySystemResult> => {
  const system = await waitForSystem();
  if (!system) return { status: 'not-ready', reason: 'no-system' };
  if (appState.current() === 'active') {
    if (!system.isOpen) await within(DATABASE_WAIT_MS, system.initialised);
    if (!system.isOpen) logger.log('local DB not open and the app is active — leaving startup alone.');
  } else {
    // Without a screen, nobody else starts the sync. Time is short: the system ends background work, and a new widget
    // stays blank meanwhile.
    if (!system.isOpen) logger.log('local DB not open (headless) — initializing PowerSync.');
    await system.init();
  }
  if (!system.isOpen) return { status: 'not-ready', reason: 'no-db' };
  if (!requireFirstSync || system.currentStatus.isFirstSyncCompleted) return { status: 'ready', system };
  logger.log('initial sync still in progress — not touching the local DB.');
  return { status: 'not-ready', reason: 'not-synced' };
};
