import { sql } from 'kysely';

/** Whether a column holds one of these values. They are bound as one JSON list, since SQLite limits parameters. */
export const isAmong = (column: string, values: readonly unknown[]) =>
  sql<boolean>`${sql.ref(column)} in (select value from json_each(${JSON.stringify(values)}))`;
