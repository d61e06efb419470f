import { column, Schema, Table } from '@powersync/common';
import { mergedColumns } from '@quorvelane/domain/mergedColumns';
import { type ColumnKind, describe, MONEY_PAIRS, type TableName, tableNames } from '@quorvelane/domain/tables';

const columnOf = (kind: ColumnKind) =>
  kind === 'integer' || kind === 'boolean' ? column.integer : kind === 'real' ? column.real : column.text;

const tableOf = (name: TableName) => {
  const { columns, indexes, localOnly, wholeFor } = describe(name);
  const moneyPair = MONEY_PAIRS.find((pair) => pair.every((key) => key in columns));
  const transfer = 'transfer_group_id' in columns ? ['transfer_group_id'] : [];
  const remembered = [...(moneyPair ?? []), ...transfer, ...mergedColumns(name)];
  return new Table(Object.fromEntries(Object.entries(columns).map(([key, { kind }]) => [key, columnOf(kind)])), {
    indexes: Object.fromEntries(Object.entries(indexes ?? {}).map(([key, indexed]) => [key, [...indexed]])),
    localOnly,
    // The values before a change, which the upload needs: it sends an amount together with its currency, and tells the
    // server which hours, answers or entries of a list the user replaced.
    trackPrevious: wholeFor ? true : remembered.length > 0 && { columns: remembered },
  });
};

/** The tables of the user's database on the device, in PowerSync's own description. */
export const AppSchema = new Schema(Object.fromEntries(tableNames.map((name) => [name, tableOf(name)])));
