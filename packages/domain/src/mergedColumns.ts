import { describe, type TableName } from './tables.ts';

/**
 * The columns in which the server merges what two devices have changed, entry by entry: lists, and the answers to a
 * form. An upload also tells what the device knew of them.
 */
export const mergedColumns = (table: TableName): string[] =>
  Object.entries(describe(table).columns).flatMap(([name, { kind }]) =>
    kind === 'list' || name === 'response_json' ? name : [],
  );
