import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { Steps } from '#/utils/inSteps';

export type ColumnType = 'integer' | 'text' | 'share' | 'date' | 'datetime' | 'currency' | 'currencyName';
export type CellValue = string | number | boolean | Date | null | undefined;

export type ExportColumn<Row> = {
  header: string;
  accessor: (row: Row) => CellValue;
  type?: ColumnType;
  /** The width of the column in workbooks, in characters. */
  width?: number;
  /** The currency of an amount, where each row has its own. */
  currencyAccessor?: (row: Row) => string | null | undefined;
};

export type ClosingLine = Readonly<Record<string, CellValue>>;

/** Adds up the rows of a file one by one, and then says how it ends. */
export type Totals<Row> = { add(row: Row): void; lines(): readonly ClosingLine[] };

/**
 * Reads every row that a list would show, not only the pages that it has loaded, and keeps what `toItem` makes of each:
 * the rows themselves would fill the memory.
 */
export type FetchRows<Row> = <Item>(toItem: (row: Row) => Item, steps: Steps) => Promise<Item[]>;

type Line = string | null | undefined;
/** Describes a filter that is set, in a line of the exported file. */
export type DescribeFilter<Value> = (
  value: Value,
  db: Kysely<ClinicDatabase>,
  organizationId: string,
) => Line | Promise<Line>;

/** How a list is exported: its file, its columns, and what its filters are called. */
export type ExportConfig<Row, Filters extends object = object> = {
  title: string;
  /** In Latin letters, without an extension. */
  filename: string;
  columns: Readonly<Record<string, ExportColumn<Row>>>;
  /** The last rows, such as the totals: their values by the names of their columns. */
  closingLines?: (filters: Filters) => Totals<Row> | undefined;
  /** Null for a filter of which the file says nothing. */
  filterDescribers: { readonly [Key in keyof Filters]-?: DescribeFilter<NonNullable<Filters[Key]>> | null };
};

export type ExportCell = { raw: CellValue; currency?: string };

/** The content of an export, whatever its file format. */
export type ExportPayload = {
  title: string;
  filename: string;
  columns: { header: string; type: ColumnType; width?: number }[];
  rows: ExportCell[][];
  /** What the list leaves out: the filters that are set, and before them what the reader must know of it otherwise. */
  filterSummary: string[];
  organizationName: string;
  exportDate: string;
};
