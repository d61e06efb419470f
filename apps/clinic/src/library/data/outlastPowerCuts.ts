import type { CommonPowerSyncDatabase } from '@powersync/common';
import { pause } from '#/utils/pause';
import { createLogger } from '../logging/createLogger';

const TRY_AGAIN_MS = 1000;

/**
 * The engine numbers all changes that wait to be sent, and the server takes one whose number it knows for a repeat. But
 * a database can be older than what was sent from it: after a power cut, or in a copy of a browser's profile. So at
 * each opening the numbers go on somewhere further ahead. Not by the clock, which is wrong after some cuts.
 */
const skipUsedNumbers = async (powersync: CommonPowerSyncDatabase, closed: AbortSignal): Promise<void> => {
  try {
    await powersync.writeTransaction(async (tx) => {
      await tx.execute(`
        INSERT INTO main.sqlite_sequence
        SELECT 'ps_crud', 0 WHERE 'ps_crud' NOT IN (SELECT name FROM main.sqlite_sequence)
      `);
      await tx.execute("UPDATE main.sqlite_sequence SET seq = seq + abs(random() % 4294967296) WHERE name = 'ps_crud'");
    });
  } catch (error) {
    // On a full device, the clinic opens all the same. Once something can be saved again, this can, too.
    createLogger('PowerSync').warn('Numbers of changes may be used again', error);
    void pause(TRY_AGAIN_MS).then(() => (closed.aborted ? undefined : skipUsedNumbers(powersync, closed)));
  }
};

/** To run before anything can be saved. */
export const outlastPowerCuts = async (powersync: CommonPowerSyncDatabase, closed: AbortSignal) => {
  // Each save waits for the disk. The engine's own setting lets the system write it some seconds later.
  await powersync.execute('PRAGMA synchronous = FULL');
  await skipUsedNumbers(powersync, closed);
};
