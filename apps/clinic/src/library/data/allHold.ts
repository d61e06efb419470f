import { type RawBuilder, sql } from 'kysely';

/** Whether all conditions hold. Those that are null are left out. */
export const allHold = (conditions: readonly (RawBuilder<unknown> | null)[]) => {
  const asked = conditions.filter((condition) => condition !== null);
  return asked.length > 0 ? sql<boolean>`(${sql.join(asked, sql` and `)})` : sql<boolean>`1`;
};
