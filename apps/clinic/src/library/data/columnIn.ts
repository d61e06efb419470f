import { type RawBuilder, sql } from 'kysely';

/** The condition that a column holds one of the chosen values. There is none where nothing was chosen. */
export const columnIn = (
  column: string,
  chosen: readonly (string | null)[] | null | undefined,
): RawBuilder<boolean>[] => {
  const values = chosen?.filter(Boolean) ?? [];
  return values.length > 0 ? [sql`${sql.ref(column)} in (${sql.join(values)})`] : [];
};
