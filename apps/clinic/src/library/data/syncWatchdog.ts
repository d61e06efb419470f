import { appState } from '#/device/appState';
import { createLogger } from '../logging/createLogger';
import { isTrulyOffline$ } from '../session/offline';
import type { PowerSyncSystem } from './PowerSyncSystem';
import { system$ } from './system';

/** The global lets end-to-end tests shorten the interval. */
const examinationIntervalMs = () =>
  (globalThis as { __SYNC_LIVENESS_TICK_MS__?: number }).__SYNC_LIVENESS_TICK_MS__ || 45_000;

const logger = createLogger('syncWatchdog');

const examine = (check: 'reconnectIfStale' | 'reconnectIfStreamStalled') => {
  const system: PowerSyncSystem | null = system$.peek();
  system?.[check]().catch((error) => logger.warn('Reconnecting failed', error));
};

/** Notices a sync stream that is dead without having been closed. Called once, at start. */
export const startSyncWatchdog = () => {
  setInterval(() => {
    if (appState.current() === 'active') examine('reconnectIfStreamStalled');
  }, examinationIntervalMs());
  appState.subscribe((state) => {
    if (state === 'active') examine('reconnectIfStale');
  });
  isTrulyOffline$.onChange(({ value: isOffline }) => {
    if (!isOffline) examine('reconnectIfStale');
  });
};
