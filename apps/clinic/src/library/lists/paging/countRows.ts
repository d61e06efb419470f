import { sql } from 'kysely';
import type { ListQuery, QuerySystem } from './ListQuery';

/** How many rows a query has, its limit aside. */
export const countRows = async ({ db }: Pick<QuerySystem, 'db'>, query: ListQuery<unknown>): Promise<number> => {
  const { rows } = await sql<{
    count: number;
  }>`SELECT count(*) AS count FROM ${query.clearOrderBy()} AS sub_query`.execute(db);
  return rows[0]?.count ?? 0;
};
