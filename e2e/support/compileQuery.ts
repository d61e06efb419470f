/*
 * Compiles typed Kysely queries into SQLite text and a list of its parameters, so that something
 * other than Kysely can execute them.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  type CompiledQuery,
  DummyDriver,
  Kysely,
  SqliteAdapter,
  SqliteIntrospector,
  SqliteQueryCompiler,
} from 'kysely';

export type Query = { sql: string; parameters: unknown[] };

/** Builds queries and runs none. */
export const builder = new Kysely<ClinicDatabase>({
  dialect: {
    createAdapter: () => new SqliteAdapter(),
    // Executing a query on this builder would not fail: the dummy driver answers with no rows.
    createDriver: () => new DummyDriver(),
    createIntrospector: (kysely) => new SqliteIntrospector(kysely),
    createQueryCompiler: () => new SqliteQueryCompiler(),
  },
});

export const toQuery = (query: { compile(): CompiledQuery }): Query => {
  const { sql, parameters } = query.compile();
  return { sql, parameters: [...parameters] };
};
