import type { ExpressionBuilder } from 'kysely';

/** The condition of a query that must find nothing: `query.where(impossible)`. */
export const impossible = <Database, Table extends keyof Database>(eb: ExpressionBuilder<Database, Table>) =>
  eb(eb.lit<number>(1), '=', eb.lit<number>(0));
