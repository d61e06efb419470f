import type { CommonPowerSyncDatabase } from '@powersync/common';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Migration, MigrationProvider } from 'kysely';
import { createLogger } from '../logging/createLogger';

const changeNothing: Migration = { up: async () => {}, down: async () => {} };

/** Changes to the database on the device that the table description does not make by itself. None so far. */
export class LocalMigrationsProvider implements MigrationProvider {
  async getMigrations(): Promise<Record<string, Migration>> {
    return { '001': changeNothing, '002': changeNothing, '003': changeNothing, '004': changeNothing };
  }
}

export const migrateLocally = async (powersync: CommonPowerSyncDatabase, db: Kysely<ClinicDatabase>) => {
  const provider = new LocalMigrationsProvider();
  const wanted = Object.keys(await provider.getMigrations());
  // The migrator reads the description of every table, only to find that there is nothing to do.
  const done = await powersync.getAll<{ name: string }>('SELECT name FROM kysely_migration').catch(() => []);
  if (wanted.every((name) => done.some((migration) => migration.name === name))) return;
  const { Migrator } = await import('kysely');
  const { error } = await new Migrator({ db, provider }).migrateToLatest().catch((failure) => ({ error: failure }));
  if (error) createLogger('PowerSync').warn('A local migration failed', error);
};
