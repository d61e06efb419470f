import { sql } from 'kysely';
import type { ListQuery, QuerySystem } from './ListQuery';

/** How many rows a query has without its limit. The selected columns are left out, so they cost nothing. */
export const countRows = async ({ db }: Pick<QuerySystem, 'db'>, query: ListQuery<unknown>): Promise<number> => {
  const bare = query.clearOrderBy().clearSelect().select(sql.lit(1).as('row'));
  const { rows } = await sql<{
    count: number;
  }>`SELECT count(*) AS count FROM ${bare} AS sub_query`.execute(db);
  return rows[0]?.count ?? 0;
};
