/*
 * Carries a press on the download notification to the transfer engine. After a cold start the data
 * system may not exist yet, so the action waits for it for a limited time and is otherwise dropped
 * with a warning.
 */
import { when } from '@legendapp/state';
import { settleWithin } from '#/utils/settleWithin';
import { system$ } from '../data/system';
import { TransferKind } from '../files/vocabulary';
import { createLogger } from '../logging/createLogger';

export type TransferAction = 'pause' | 'resume';

const SYSTEM_WAIT_MS = 8000;

const logger = createLogger('TransferNotificationAction');

/** Does what was pressed on the notification about downloads, also when the press started the application. */
export const applyTransferNotificationAction = async (action: TransferAction): Promise<void> => {
  // A timeout is swallowed here; the `peek` that follows decides whether there is a system.
  await settleWithin(when(system$), SYSTEM_WAIT_MS, () => new Error('too late')).catch(() => {});
  const system = system$.peek();
  if (!system) return logger.warn(`no system after ${SYSTEM_WAIT_MS}ms; dropping "${action}"`);
  const engine = await system.ensureDocuments();
  await engine[`${action}All`](TransferKind.Download);
  logger.log(`applied "${action}" to the download queue`);
};
