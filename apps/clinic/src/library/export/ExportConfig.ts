import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export type ColumnType = 'integer' | 'text' | 'number' | 'date' | 'datetime' | 'currency' | 'currencyName';
export type CellValue = string | number | boolean | Date | null | undefined;

export type ExportColumn<Row> = {
  header: string;
  accessor: (row: Row) => CellValue;
  type?: ColumnType;
  /** In characters, for workbooks. */
  width?: number;
  /** The currency of an amount, where each row has its own. */
  currencyAccessor?: (row: Row) => string | null | undefined;
};

type Line = string | null | undefined;
/** The line that tells readers of the file what a filter left in it. */
export type DescribeFilter<Value> = (
  value: Value,
  db: Kysely<ClinicDatabase>,
  organizationId: string,
) => Line | Promise<Line>;

/** How a list is exported: its file, its columns, and what its filters are called. */
export type ExportConfig<Row, Filters extends object = object> = {
  title: string;
  /** Without an ending; Latin letters. */
  filename: string;
  columns: Readonly<Record<string, ExportColumn<Row>>>;
  /** A last line below the rows, such as what they add up to: what it says in which column. */
  closingLine?: (rows: readonly Row[], filters: Filters) => Readonly<Record<string, CellValue>> | null;
  filterDescribers: { readonly [Key in keyof Filters]?: DescribeFilter<NonNullable<Filters[Key]>> };
};

export type ExportCell = { raw: CellValue; currency?: string };

/** An export ready to be written, whatever the form of its file. */
export type ExportPayload = {
  title: string;
  filename: string;
  columns: { header: string; type: ColumnType; width?: number }[];
  rows: ExportCell[][];
  filterSummary: string[];
  organizationName: string;
  exportDate: string;
};
