import type { StoredRow, TableName } from '@quorvelane/domain/tables';

/**
 * The columns of a table that a form edits, each with the way in which its value is stored. A record has one such list:
 * what its form holds, what its writer stores and what counts as a change follow from it, so that a new column is added
 * there and forgotten nowhere.
 *
 *     export const LAB_COLUMNS = { name: storedText, email: storedText } satisfies EditedColumns<'labs'>;
 *     export type LabValues = ColumnValues<typeof LAB_COLUMNS>; // { name?: string | null; email?: string | null }
 *     storedColumns(LAB_COLUMNS, { name: ' مخبر النور ' }); // { name: 'مخبر النور' }
 */
export type EditedColumns<Table extends TableName> = {
  readonly [Column in keyof StoredRow<Table>]?: (value: never) => StoredRow<Table>[Column];
};
type AnyColumns = Readonly<Record<string, (value: never) => unknown>>;

/** The values of the columns in a form. */
export type ColumnValues<Columns extends AnyColumns> = {
  [Column in keyof Columns]?: Parameters<Columns[Column]>[0];
};

/**
 * A form's values with none left out. Functions that read a stored row into a form return this type: a forgotten column
 * is then a type error, and not a field that opens empty.
 */
export type Complete<Values> = { [Name in keyof Required<Values>]: Values[Name] };

/** The values of the columns in the database. */
export type StoredValues<Columns extends AnyColumns> = { [Column in keyof Columns]?: ReturnType<Columns[Column]> };

/** Converts a form's values to stored ones. Columns that the form leaves undefined are left out, and so not written. */
export const storedColumns = <Columns extends AnyColumns>(
  columns: Columns,
  values: ColumnValues<Columns>,
): StoredValues<Columns> =>
  Object.fromEntries(
    Object.entries(columns).flatMap(([name, store]) =>
      values[name] === undefined ? [] : [[name, store(values[name] as never)]],
    ),
  ) as StoredValues<Columns>;
