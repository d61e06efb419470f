import type { Enum } from '@quorvelane/domain/enums';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';

export type BackupHistoryRecord = {
  id: string;
  /** Any status but "failed" means success: the server records a backup only once it has ended. */
  status: string;
  destinationType: Enum<'backup_destination_type'>;
  /** Whether a backup on the server can still be downloaded. */
  downloadAvailable: boolean;
  triggerType: Enum<'backup_trigger_type'>;
  createdAt: Date;
  tableCount: number;
  totalRows: number;
};

/** Hourly backups make thousands of rows in a year. */
const MOST_SHOWN = 100;

export const createBuildBackupRecordsQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('backup_records')
    .select([
      'id',
      'status',
      'destination_type',
      'download_available',
      'trigger_type',
      'created_at',
      'table_count',
      'total_rows',
    ])
    .where('organization_id', '=', organizationId)
    .orderBy('created_at', 'desc')
    .limit(MOST_SHOWN);

/** The clinic's latest backups, from the device's database: also without a network. */
export const useBackupRecords = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildBackupRecordsQuery(organizationId), [organizationId]);
  const { data, isLoading } = useLiveQuery(build, 'backups:records');
  const records = useMemo(
    () =>
      (data ?? []).map(
        (row): BackupHistoryRecord => ({
          id: row.id,
          status: row.status ?? '',
          destinationType: (row.destination_type ?? 'supabase_storage') as BackupHistoryRecord['destinationType'],
          downloadAvailable: Boolean(row.download_available),
          triggerType: (row.trigger_type ?? 'automatic') as BackupHistoryRecord['triggerType'],
          createdAt: new Date(row.created_at ?? 0),
          tableCount: row.table_count ?? 0,
          totalRows: row.total_rows ?? 0,
        }),
      ),
    [data],
  );
  return { records, isLoading };
};
