import { sql } from 'kysely';
import type { ListQuery, QuerySystem } from './ListQuery';

/** How many rows a query has without its limit. The selected columns are left out, so they cost nothing. */
export const countRows = async ({ db }: Pick<QuerySystem, 'db'>, query: ListQuery<unknown>): Promise<number> => {
  const bare = query.clearOrderBy().clearSelect().select(sql.lit(1).as('row'));
  // The driver takes a query for a change, and has it wait for the sync, unless it begins with `selectFrom`.
  const counted = await db
    .selectFrom(sql`${bare}`.as('sub_query'))
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .executeTakeFirst();
  return counted?.count ?? 0;
};
