import { randomUUID } from 'node:crypto';
import { rm } from 'node:fs/promises';
import type { Enum } from '@quorvelane/domain/enums';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { applyChange } from '../sync/applyChange.ts';
import type { BackupDestination } from './backupSettings.ts';
import { copyPath, makeCopyFile } from './copyFiles.ts';

export type BackupOrder = {
  organizationId: string;
  destination: BackupDestination;
  trigger: Enum<'backup_trigger_type'>;
  /** Who asked for it; the history names them. */
  userId?: string;
};

/** Copies that are being made: one after the other, since each keeps a processor and the disk busy. */
export const copiesInWork = perStore(() => {
  const running = new Map<string, Promise<string>>();
  const ending = new AbortController();
  let last: Promise<unknown> = Promise.resolve();

  return {
    signal: ending.signal,
    isCopying: (organizationId: string) => [...running.keys()].some((key) => key.startsWith(`${organizationId}/`)),
    /** Who asks for what is being made already gets the same. */
    join: ({ organizationId, destination, trigger }: BackupOrder, make: () => Promise<string>): Promise<string> => {
      const key = `${organizationId}/${destination}/${trigger}`;
      const known = running.get(key);
      if (known) return known;
      const work = last.then(make).finally(() => running.delete(key));
      running.set(key, work);
      last = work.catch(() => {});
      return work;
    },
    end: async () => {
      ending.abort(new Error('The server ends'));
      await last;
    },
  };
});

type Outcome = Pick<StoredRow<'backup_records'>, 'status' | 'download_available' | 'table_count' | 'total_rows'>;

const FAILED: Outcome = { status: 'failed', download_available: 0, table_count: 0, total_rows: 0 };

const copy = async (services: Services, order: BackupOrder): Promise<string> => {
  const { store, rows } = services;
  const { organizationId, destination, trigger, userId } = order;
  const { signal } = copiesInWork(store);
  const id = randomUUID();
  const madeAt = new Date().toISOString();

  const record = (outcome: Outcome) =>
    store.transaction(() => {
      // It was deleted meanwhile, and its copy goes with it.
      if (!rows.read('organizations', organizationId)) throw new Error('The clinic is gone');
      const row = {
        organization_id: organizationId,
        destination_type: destination,
        trigger_type: trigger,
        created_at: madeAt,
        updated_at: new Date().toISOString(),
        ...outcome,
      };
      const actor = userId ? { userId, batchId: randomUUID() } : null;
      applyChange(services, actor, { table: 'backup_records', id, row });
    });

  try {
    const { tableCount, totalRows } = await makeCopyFile(store, { organizationId, backupId: id }, signal);
    record({ status: 'succeeded', download_available: 1, table_count: tableCount, total_rows: totalRows });
    return id;
  } catch (error) {
    await rm(copyPath(store, id), { force: true });
    if (!signal.aborted && rows.read('organizations', organizationId)) record(FAILED);
    throw error;
  }
};

/** Copies a clinic's data and answers the id of the copy; one that fails is recorded, too. */
export const makeBackup = (services: Services, order: BackupOrder): Promise<string> =>
  copiesInWork(services.store).join(order, () => copy(services, order));
