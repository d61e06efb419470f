import { csvRecord, harmlessText } from '@quorvelane/domain/csv';
import { roundToCents } from '@quorvelane/domain/currencies';
import { inSteps, type Steps } from '#/utils/inSteps';
import { aboutList } from './aboutList';
import type { ColumnType, ExportCell, ExportPayload } from './ExportConfig';
import { toExcelValue } from './formatCell';

const textOf = (cell: ExportCell, type: ColumnType, locale: string) => {
  const { raw } = cell;
  if (type === 'currencyName') return String(toExcelValue(cell, type, locale) ?? '');
  if (raw === null || raw === undefined) return '';
  if (raw instanceof Date) return raw.toISOString();
  // Converted amounts are stored with more digits than there are cents.
  if (type === 'currency' && typeof raw === 'number') return String(roundToCents(raw));
  return typeof raw === 'string' ? harmlessText(raw) : String(raw);
};

/** Without a byte order mark, Excel doesn't read the file as UTF-8, and shows other letters for Arabic ones. */
const BYTE_ORDER_MARK = '\ufeff';

/** Remarks on the list, then the table: commas between fields, CR LF between records. */
export const renderCsv = async (payload: ExportPayload, locale: string, steps?: Steps): Promise<string> => {
  const { columns, rows } = payload;
  const records = [csvRecord(columns.map(({ header }) => harmlessText(header)))];
  await inSteps(
    rows,
    (cells) =>
      records.push(csvRecord(cells.map((cell, index) => textOf(cell, columns[index]?.type ?? 'text', locale)))),
    steps,
  );
  // A remark is one cell on one line, whatever names it holds.
  const remarks = aboutList(payload).map((line) => csvRecord([`# ${line.replaceAll(/[\r\n]+/g, ' ')}`]));
  return BYTE_ORDER_MARK + [...remarks, '', records.join('\r\n')].join('\n');
};
