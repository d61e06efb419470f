import { describe, type TableName } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { closedToMembersOf } from '../store/placesOf.ts';
import { syncLogOf } from '../store/syncLog.ts';
import { hiddenFrom } from './readRights.ts';
import { scopesOf } from './scopesOf.ts';

/**
 * Which columns of a stored row a user's devices get. No answer may depend on any other: whoever can try guesses
 * soon knows the value. So an upload that changes nothing is passed over only where the sender's devices have the value;
 * elsewhere it is judged like any change.
 */
export type Reader = (table: TableName, id: string) => (column: string) => boolean;

export const makeReader = ({ store, rows }: Pick<Services, 'store' | 'rows'>, userId: string): Reader => {
  const log = syncLogOf(store);
  let scopes: ReturnType<typeof scopesOf> | undefined;
  return (table, id) => {
    scopes ??= scopesOf(rows, userId);
    const hidden = log
      .placesOf(table, id)
      .filter(({ scope, audience }) => !closedToMembersOf(audience) && scopes?.get(scope)?.(audience))
      .map(({ audience }) => hiddenFrom(audience, table));
    return (column) =>
      !describe(table).columns[column]?.withheld && hidden.some((columns) => !columns.includes(column));
  };
};
