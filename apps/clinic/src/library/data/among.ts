import { sql } from 'kysely';

/**
 * A list for `in (…)`, written into the SQL instead of bound as parameters: SQLite's query planner can then use the
 * values. Only for constants of this code.
 */
export const among = (words: readonly string[]) => sql`(${sql.join(words.map((word) => sql.lit(word)))})`;
