import { type RawBuilder, sql } from 'kysely';

/** Whether one of the conditions holds. The list must not be empty. */
export const anyHolds = (conditions: readonly RawBuilder<boolean>[]) =>
  sql<boolean>`(${sql.join(conditions, sql` or `)})`;
