import { describe, type TableName } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { closedToMembersOf } from '../store/bucketsOf.ts';
import { syncLogOf } from '../store/syncLog.ts';
import { hiddenFrom } from './readRights.ts';
import { scopesOf } from './scopesOf.ts';

/**
 * Tells which columns of a stored row a user's devices get. An answer must never depend on any other column: whoever
 * sends guesses would soon know its value. So a change without effect is skipped only if the sender can read the
 * column, and is otherwise checked like any other.
 */
export type Reader = (table: TableName, id: string) => (column: string) => boolean;

export const makeReader = ({ store, rows }: Pick<Services, 'store' | 'rows'>, userId: string): Reader => {
  const log = syncLogOf(store);
  let scopes: ReturnType<typeof scopesOf> | undefined;
  return (table, id) => {
    scopes ??= scopesOf(rows, userId);
    const hidden = log
      .bucketsOf(table, id)
      .filter(({ scope, audience }) => !closedToMembersOf(audience) && scopes?.get(scope)?.(audience))
      .map(({ audience }) => hiddenFrom(audience, table));
    return (column) =>
      !describe(table).columns[column]?.withheld && hidden.some((columns) => !columns.includes(column));
  };
};
