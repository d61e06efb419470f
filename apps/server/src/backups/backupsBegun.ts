/*
 * Reads and changes the table backups_begun through statements prepared up front. A row is added
 * whole and removed by its id; both changes run inside the store's transaction, while listing
 * reads directly.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { perStore } from '../store/perStore.ts';
import type { BackupDestination } from './backupSettings.ts';

/** A copy that is being made, or was when the server ended. */
export type BegunBackup = {
  id: string;
  organization_id: string;
  destination_type: BackupDestination;
  trigger_type: Enum<'backup_trigger_type'>;
  /** The moment whose data it holds. */
  created_at: string;
};

export const backupsBegunOf = perStore(({ sqlite, transaction }) => {
  const selectAll = sqlite.prepare<[], BegunBackup>('select * from backups_begun');
  // Values go in by position, so their order here must match the order of the table's columns.
  const insert = sqlite.prepare<BegunBackup>(
    'insert into backups_begun values (@id, @organization_id, @destination_type, @trigger_type, @created_at)',
  );
  const remove = sqlite.prepare('delete from backups_begun where id = ?');

  return {
    list: () => selectAll.all(),
    add: (backup: BegunBackup) => void transaction(() => insert.run(backup)),
    remove: (id: string) => void transaction(() => remove.run(id)),
  };
});
