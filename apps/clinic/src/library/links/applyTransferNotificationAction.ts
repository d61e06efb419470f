import { when } from '@legendapp/state';
import { settleWithin } from '../../utils/settleWithin';
import type { PowerSyncSystem } from '../data/PowerSyncSystem';
import { system$ } from '../data/system';
import { createLogger } from '../logging/createLogger';

export type TransferAction = 'pause' | 'resume';

/** The part of the documents engine that moves files. A system without documents has none. */
type TransferQueue = Record<`${TransferAction}All`, (kind: 'download') => Promise<void>>;
type SystemWithDocuments = { ensureDocuments?: () => Promise<TransferQueue> };

const SYSTEM_WAIT_MS = 8000;

const logger = createLogger('TransferNotificationAction');

/** Does what was pressed on the notification about downloads, also when the press started the application. */
export const applyTransferNotificationAction = async (action: TransferAction): Promise<void> => {
  await settleWithin(when(system$), SYSTEM_WAIT_MS, () => new Error('too late')).catch(() => {});
  const system = system$.peek() as (PowerSyncSystem & SystemWithDocuments) | null;
  if (!system) return logger.warn(`no system after ${SYSTEM_WAIT_MS}ms; dropping "${action}"`);
  if (!system.ensureDocuments) return logger.warn(`system has no documents engine; dropping "${action}"`);
  const queue = await system.ensureDocuments();
  await queue[`${action}All`]('download');
  logger.log(`applied "${action}" to the download queue`);
};
