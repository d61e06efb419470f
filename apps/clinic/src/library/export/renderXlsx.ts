import { DAY_MS } from '@quorvelane/domain/durations';
import { inSteps, type Steps, stage } from '#/utils/inSteps';
import { createWorkbook, type SheetCell } from './createWorkbook';
import type { ExportPayload } from './ExportConfig';
import { cellType, toExcelFormat, toExcelValue } from './formatCell';

const MAX_SHEET_NAME_LENGTH = 31;
const MIN_WIDTH = 12;
/** How much of the work the rows are; their texts follow. */
const ROWS_WRITTEN = 0.7;
/** Day 0 of every spreadsheet. */
const EPOCH_MS = Date.UTC(1899, 11, 30);

/** Excel refuses these in the name of a sheet, and an apostrophe at its ends. */
const sheetNameOf = (title: string) =>
  title
    .replaceAll(/[:\\/?*[\]]/g, ' ')
    .slice(0, MAX_SHEET_NAME_LENGTH)
    .replaceAll(/^'|'$/g, ' ');

/** A workbook whose dates and amounts can be reckoned with. */
export const renderXlsx = async (payload: ExportPayload, locale: string, steps: Steps = {}): Promise<Uint8Array> => {
  const { title, columns, rows, filterSummary } = payload;
  const workbook = createWorkbook({
    sheetName: sheetNameOf(title),
    widths: columns.map(({ header, width }) => width ?? Math.max(MIN_WIDTH, header.length * 2)),
  });
  for (const line of filterSummary) workbook.addRow([line]);
  if (filterSummary.length > 0) workbook.addRow([]);
  workbook.addRow(columns.map(({ header }) => header));

  const currencies = columns.map(({ type }, index) =>
    type === 'currency' ? rows.find((row) => row[index]?.currency)?.[index]?.currency : undefined,
  );
  await inSteps(
    rows,
    (cells) =>
      workbook.addRow(
        cells.map((cell, index): SheetCell => {
          const type = cellType(cell, columns[index]?.type ?? 'text');
          const value = toExcelValue(cell, type, locale);
          if (value === null || typeof value === 'string') return value;
          const serial = value instanceof Date ? (value.getTime() - EPOCH_MS) / DAY_MS : value;
          return { value: serial, format: toExcelFormat(type, serial, cell.currency ?? currencies[index], locale) };
        }),
      ),
    stage(steps, 0, ROWS_WRITTEN),
  );
  return workbook.finish(stage(steps, ROWS_WRITTEN, 1));
};
