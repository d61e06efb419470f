import { DAY_MS } from '@quorvelane/domain/durations';
import { inSteps, type Steps, stage } from '#/utils/inSteps';
import { aboutList } from './aboutList';
import { createWorkbook, type SheetCell } from './createWorkbook';
import type { ColumnType, ExportCell, ExportPayload } from './ExportConfig';
import { cellType, toExcelFormat, toExcelValue } from './formatCell';

const MAX_SHEET_NAME_LENGTH = 31;
const MAX_WIDTH = 30;
const PADDING = 2;
/** The progress once the columns are measured, and once the rows are written; the shared texts take the rest. */
const MEASURED = 0.2;
const ROWS_WRITTEN = 0.7;
/** Day 0 of every spreadsheet. */
const EPOCH_MS = Date.UTC(1899, 11, 30);

/** Replaces what Excel refuses in a sheet's name: these characters, and an apostrophe at either end. */
const sheetNameOf = (title: string) =>
  title
    .replaceAll(/[:\\/?*[\]]/g, ' ')
    .slice(0, MAX_SHEET_NAME_LENGTH)
    .replaceAll(/^'|'$/g, ' ');

/** Room for thousands separators and the currency's sign. */
const SIGNS_LENGTH = 6;

const shownLength = (cell: ExportCell, type: ColumnType, locale: string) => {
  const value = toExcelValue(cell, type, locale);
  if (value instanceof Date) return toExcelFormat(type, null, undefined, locale)?.length ?? 0;
  return String(value ?? '').length + (type === 'currency' ? SIGNS_LENGTH : 0);
};

/** An Excel file whose dates and amounts can be calculated with. */
export const renderXlsx = async (payload: ExportPayload, locale: string, steps: Steps = {}): Promise<Uint8Array> => {
  const { title, columns, rows } = payload;
  // Columns are as narrow as their cells allow: the sheet is scaled to the page, so empty room makes letters smaller.
  const longest = columns.map(({ header }) => header.length);
  await inSteps(
    rows,
    (cells) => {
      for (const [index, cell] of cells.entries()) {
        const length = shownLength(cell, columns[index]?.type ?? 'text', locale);
        if (length > (longest[index] ?? 0)) longest[index] = length;
      }
    },
    stage(steps, 0, MEASURED),
  );
  const workbook = createWorkbook({
    sheetName: sheetNameOf(title),
    columns: columns.map(({ header, type, width = MAX_WIDTH }, index) => {
      const needed = (longest[index] ?? 0) + PADDING;
      // Only texts can wrap.
      return { header, width: type === 'text' ? Math.min(needed, Math.max(width, header.length + PADDING)) : needed };
    }),
    about: aboutList(payload),
  });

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
    stage(steps, MEASURED, ROWS_WRITTEN),
  );
  return workbook.finish(stage(steps, ROWS_WRITTEN, 1));
};
