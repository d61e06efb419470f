import { type RawBuilder, sql } from 'kysely';

/** Whether one of the conditions holds; there must be one. */
export const anyHolds = (conditions: readonly RawBuilder<boolean>[]) =>
  sql<boolean>`(${sql.join(conditions, sql` or `)})`;
