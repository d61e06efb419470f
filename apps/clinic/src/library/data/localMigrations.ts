import type { Migration, MigrationProvider } from 'kysely';

const changeNothing: Migration = { up: async () => {}, down: async () => {} };

/** Changes to the database on the device that the table description does not make by itself. None so far. */
export class LocalMigrationsProvider implements MigrationProvider {
  async getMigrations(): Promise<Record<string, Migration>> {
    return { '001': changeNothing, '002': changeNothing, '003': changeNothing, '004': changeNothing };
  }
}
