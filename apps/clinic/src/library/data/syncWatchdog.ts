import { appState } from '../../device/appState';
import { createLogger } from '../logging/createLogger';
import { isTrulyOffline$ } from '../session/offline';
import type { PowerSyncSystem } from './PowerSyncSystem';
import { system$ } from './system';

const EXAMINATION_INTERVAL_MS = 45_000;

const logger = createLogger('syncWatchdog');

const examine = (check: 'reconnectIfStale' | 'reconnectIfStreamStalled') => {
  const system: PowerSyncSystem | null = system$.peek();
  system?.[check]().catch((error) => logger.warn('Reconnecting failed', error));
};

/** Notices a sync stream that died without a word. Called once, at start. */
export const startSyncWatchdog = () => {
  setInterval(() => {
    if (appState.current() === 'active') examine('reconnectIfStreamStalled');
  }, EXAMINATION_INTERVAL_MS);
  appState.subscribe((state) => {
    if (state === 'active') examine('reconnectIfStale');
  });
  isTrulyOffline$.onChange(({ value: isOffline }) => {
    if (!isOffline) examine('reconnectIfStale');
  });
};
