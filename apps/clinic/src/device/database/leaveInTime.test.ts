/*
 * Checks that a brief limit on a write lock also ends the wait when the writer's side is what
 * never answers. The engine's real adapter runs here over a fake writer.
 */
import { createRequire } from 'node:module';
import { DBAdapter, type DBLockOptions } from '@powersync/common';
import { expect, it } from 'vitest';
import { leaveInTime } from './leaveInTime';

/** The engine's own adapter, over a writer whose worker is busy with the sync for longer than anybody waits. */
const openBusyDatabase = async (): Promise<DBAdapter> => {
  const engine = createRequire(import.meta.url).resolve('@powersync/web');
  // The adapter class is loaded by its path next to the package's entry file.
  const { AsyncDbAdapter } = await import(engine.replace(/index\.js$/, 'db/adapters/AsyncWebAdapter.js'));
  const writer = Object.assign(Object.create(DBAdapter.prototype), {
    // Settles only when a limit arrives here, so the 1 ms of the test has to be handed on to this
    // writer.
    writeLock: (_: unknown, { timeoutMs }: DBLockOptions = {}) =>
      new Promise((_, reject) => {
        if (timeoutMs) setTimeout(() => reject(new Error('timed out')), timeoutMs);
      }),
  });
  return new AsyncDbAdapter(Promise.resolve({ writer, additionalReaders: [{}] }), 'rana.db');
};

it('gives up a wait for the writer also while the sync has it', async () => {
  const database = await openBusyDatabase();
  leaveInTime(database);
  await expect(database.writeLock(async () => {}, { timeoutMs: 1 })).rejects.toThrow('timed out');
});
