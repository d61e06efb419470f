import { type RawBuilder, sql } from 'kysely';

/**
 * Embeds SQL text with its parameters in a query of the query builder.
 *
 *     query.where('id', 'in', embedSql(...getSearchTableQuery(term, 'patient_profiles')))
 */
export const embedSql = <T = string>(text: string, parameters: readonly unknown[]): RawBuilder<T> => {
  const pieces = text
    .split('?')
    .flatMap((piece, index) => [...(index > 0 ? [sql`${parameters[index - 1]}`] : []), sql.raw(piece)]);
  return sql<T>`(${sql.join(pieces, sql.raw(''))})`;
};
