/*
 * Stores backup settings by organization and converts between a flat table row and a nested shape
 * that groups the retention rules. Reading passes through `toSettings`, while saving spreads both
 * levels back into columns and adds the time. An organization without a row reads as the initial
 * settings, but does not appear in the lists of all settings or clinics.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { perStore } from '../store/perStore.ts';

export type BackupDestination = Enum<'backup_destination_type'>;
export type Retention = { policy: Enum<'backup_retention_policy'>; count: number; days: number };
export type BackupSettings = {
  /** Null: only by hand. */
  interval: Enum<'backup_schedule_interval'> | null;
  destination: BackupDestination;
  retention: Retention;
};

type SettingsRow = {
  organization_id: string;
  interval: BackupSettings['interval'];
  destination: BackupDestination;
  policy: Retention['policy'];
  count: number;
  days: number;
  saved_at: string;
};

/**
 * The same object is handed to each organization without a row, so a caller must not alter it.
 */
const INITIAL: BackupSettings = {
  interval: null,
  destination: 'supabase_storage',
  retention: { policy: 'count', count: 30, days: 30 },
};

const toSettings = ({ interval, destination, policy, count, days }: SettingsRow): BackupSettings => ({
  interval,
  destination,
  retention: { policy, count, days },
});

/** How often each clinic's data is copied, where to, and how long the copies stay. */
export const backupSettingsOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], SettingsRow>('select * from backup_settings where organization_id = ?');
  const selectAll = sqlite.prepare<[], SettingsRow>('select * from backup_settings');
  // Values are bound by name but reach the columns by position: this order must match the order of
  // the columns in the table.
  const save = sqlite.prepare<SettingsRow>(`
    insert or replace into backup_settings
    values (@organization_id, @interval, @destination, @policy, @count, @days, @saved_at)
  `);
  const remove = sqlite.prepare('delete from backup_settings where organization_id = ?');

  return {
    read: (organizationId: string): BackupSettings => {
      const row = select.get(organizationId);
      return row ? toSettings(row) : INITIAL;
    },
    savedAt: (organizationId: string): string => select.get(organizationId)?.saved_at ?? '',
    list: () => selectAll.all().map((row) => ({ organizationId: row.organization_id, ...toSettings(row) })),
    // The whole row is replaced, so `saved_at` is renewed by each save, even when no setting
    // differs.
    save: (organizationId: string, { retention, ...settings }: BackupSettings): void =>
      void transaction(() =>
        save.run({
          organization_id: organizationId,
          ...settings,
          ...retention,
          saved_at: new Date().toISOString(),
        }),
      ),
    clinics: () => selectAll.all().map(({ organization_id }) => organization_id),
    remove: (organizationId: string) => void transaction(() => remove.run(organizationId)),
  };
});
