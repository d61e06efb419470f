/*
 * Gathers a list's rows, closing lines and filter descriptions into one payload that does not
 * depend on a file format. Rows come as an array or from a function that reads them; both go
 * through the same callback, which numbers each row, adds it to the totals and keeps only its
 * cells. Closing lines follow once all rows are read, and the filters are described last.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { inSteps, type Steps } from '#/utils/inSteps';
import { safeFileName } from '../files/sharing/fileNameOf';
import { describeFilters } from './describeFilters';
import type { ExportCell, ExportColumn, ExportConfig, ExportPayload, FetchRows } from './ExportConfig';

type Options<Row, Filters extends object> = {
  config: ExportConfig<Row, Filters>;
  /** The patient, member or lab to whom all of the rows belong. */
  whose?: string;
  /** What the head of the file says before the filters. */
  remarks?: readonly string[];
  /**
   * An array is walked in steps; a function does its own reading and must call back once for each
   * row, or the numbers and totals go wrong.
   */
  rows: readonly Row[] | FetchRows<Row>;
  filters: Filters;
  db: Kysely<ClinicDatabase>;
  organizationId: string;
  organizationName: string;
  locale: string;
};

/**
 * For a `currencyName` column the value is itself the currency, so 'USD' gives both `raw` and
 * `currency`. An amount without a currency of its own leaves `currency` undefined.
 */
const cellOf = <Row>({ accessor, type, currencyAccessor }: ExportColumn<Row>, row: Row): ExportCell => {
  const raw = accessor(row);
  if (type === 'currencyName') return { raw, currency: String(raw ?? '') };
  if (type === 'currency' && currencyAccessor) return { raw, currency: currencyAccessor(row) ?? undefined };
  return { raw };
};

/**
 * Gives an array the shape of `FetchRows`, so that the code below knows one way of reading.
 */
const mapInSteps =
  <Row>(rows: readonly Row[]): FetchRows<Row> =>
  async (toItem, steps) => {
    const items: ReturnType<typeof toItem>[] = [];
    await inSteps(rows, (row) => items.push(toItem(row)), steps);
    return items;
  };

/** Turns rows and filters into the content that all file formats are written from. */
export const buildExportPayload = async <Row, Filters extends object>(
  options: Options<Row, Filters>,
  steps: Steps = {},
): Promise<ExportPayload> => {
  const { config, whose, remarks = [], rows, organizationName, locale } = options;
  const columns = Object.values(config.columns);
  const totals = config.closingLines?.(options.filters);
  const fetchRows = typeof rows === 'function' ? rows : mapInSteps(rows);
  let count = 0;
  const cells = await fetchRows((row): ExportCell[] => {
    totals?.add(row);
    count += 1;
    return [{ raw: count }, ...columns.map((column) => cellOf(column, row))];
  }, steps);
  // An export without rows gets no closing lines. `lines` may be called only here, after the last
  // `add`.
  for (const line of (count > 0 && totals?.lines()) || []) {
    // Goes by the keys of the columns, so a value missing from the line leaves an empty cell and
    // the others stay in place. No `currencyAccessor` is passed on: a closing amount carries no
    // currency.
    const closingCells = Object.entries(config.columns).map(([name, { type }]) =>
      cellOf({ header: '', type, accessor: () => line[name] }, null),
    );
    cells.push([{ raw: null }, ...closingCells]);
  }
  const date = new Intl.DateTimeFormat(locale, {
    year: 'numeric',
    month: 'long',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  return {
    title: whose ? `${config.title} - ${whose}` : config.title,
    filename: whose
      ? safeFileName(`${config.filename}-${whose.replaceAll(/[\s.]+/g, '-')}`, config.filename)
      : config.filename,
    columns: [
      { header: '#', type: 'integer' },
      ...columns.map(({ header, type = 'text', width }) => ({ header, type, ...(width && { width }) })),
    ],
    rows: cells,
    filterSummary: [...remarks, ...(await describeFilters({ ...options, describers: config.filterDescribers }))],
    organizationName,
    exportDate: date.format(new Date()),
  };
};
