import { access } from 'node:fs/promises';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { applyChange } from '../sync/applyChange.ts';
import { copiesInWork } from './copiesInWork.ts';
import { copyPath, makeCopyFile } from './copyFiles.ts';

/** The clinics of the demonstration: their copies have no file until somebody wants one. */
export const clinicsWithLateFiles = perStore(() => new Set<string>());

/**
 * Whether the file of a clinic's copy is there to be downloaded. One that is made only now changes what the copy says
 * is in it.
 */
export const provideFile = async (services: Services, organizationId: string, backupId: string): Promise<boolean> => {
  const { store, rows } = services;
  const readCopy = () => {
    const backup = rows.read('backup_records', backupId);
    return backup?.organization_id === organizationId && backup.download_available ? backup : undefined;
  };
  const isThere = () =>
    access(copyPath(store, backupId)).then(
      () => true,
      () => false,
    );
  if (!readCopy()) return false;
  if (await isThere()) return true;
  if (!clinicsWithLateFiles(store).has(organizationId)) return false;
  const copies = copiesInWork(store);
  await copies.join(organizationId, backupId, async () => {
    const { tableCount, totalRows } = await makeCopyFile(store, { organizationId, backupId }, copies.signal);
    const backup = readCopy();
    if (backup) {
      const row = { ...backup, table_count: tableCount, total_rows: totalRows };
      store.transaction(() => applyChange(services, null, { table: 'backup_records', id: backupId, row }));
    }
    return backupId;
  });
  return readCopy() !== undefined;
};
