import { sql } from 'kysely';

/** Whether a column holds one of these values. Bound one by one, thousands would be more than the database takes. */
export const isAmong = (column: string, values: readonly unknown[]) =>
  sql<boolean>`${sql.ref(column)} in (select value from json_each(${JSON.stringify(values)}))`;
