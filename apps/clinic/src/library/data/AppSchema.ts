import { column, Schema, Table } from '@powersync/common';
import { type ColumnKind, describe, MONEY_PAIRS, type TableName, tableNames } from '@quorvelane/domain/tables';

const columnOf = (kind: ColumnKind) =>
  kind === 'integer' || kind === 'boolean' ? column.integer : kind === 'real' ? column.real : column.text;

const tableOf = (name: TableName) => {
  const { columns, indexes, localOnly, wholeFor } = describe(name);
  const money = MONEY_PAIRS.find((pair) => pair.every((column) => column in columns));
  const known = [...(money ?? []), ...['transfer_group_id', 'response_json'].filter((column) => column in columns)];
  return new Table(Object.fromEntries(Object.entries(columns).map(([key, { kind }]) => [key, columnOf(kind)])), {
    indexes: Object.fromEntries(Object.entries(indexes ?? {}).map(([key, indexed]) => [key, [...indexed]])),
    localOnly,
    // The upload completes what was changed in part, and tells which hours or answers the user knew and replaced.
    trackPrevious: wholeFor ? true : known.length > 0 && { columns: known },
  });
};

/** The tables of the user's database on the device, in PowerSync's own description. */
export const AppSchema = new Schema(Object.fromEntries(tableNames.map((name) => [name, tableOf(name)])));
