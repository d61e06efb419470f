import { sql } from 'kysely';

/** Words of our own to compare a column with, written into the statement: the database then knows them as it plans. */
export const among = (words: readonly string[]) => sql`(${sql.join(words.map((word) => sql.lit(word)))})`;
