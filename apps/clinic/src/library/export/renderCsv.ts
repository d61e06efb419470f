import { inSteps, type Steps } from '../../utils/inSteps';
import type { ColumnType, ExportCell, ExportPayload } from './ExportConfig';
import { toExcelValue } from './formatCell';

/**
 * Spreadsheet programs run texts that begin like this as formulas (CSV injection), also after blanks, and in the
 * full-width forms of Asian keyboards.
 */
const FORMULA = /^\s*[=+\-@＝＋－＠]/;
/** Only ever a number: "-12.5", "+963944123456", or several phone numbers. */
const NUMBERS = /^[+-]?\d[\d.]*(, \+?\d+)*$/;
const NEEDS_QUOTES = /[",\r\n\ufeff]|^ | $/;

/** A text typed by anybody must not become a formula on the computer of whoever opens the file. */
const harmless = (text: string) => (FORMULA.test(text) && !NUMBERS.test(text) ? `'${text}` : text);

const quoted = (text: string) => (NEEDS_QUOTES.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

const textOf = (cell: ExportCell, type: ColumnType, locale: string) => {
  const { raw } = cell;
  if (type === 'currencyName') return String(toExcelValue(cell, type, locale) ?? '');
  if (raw === null || raw === undefined) return '';
  if (raw instanceof Date) return raw.toISOString();
  return typeof raw === 'string' ? harmless(raw) : String(raw);
};

/** The filters as remarks, then the table: commas between fields, CR LF between records. */
export const renderCsv = async (payload: ExportPayload, locale: string, steps?: Steps): Promise<string> => {
  const { columns, rows, filterSummary } = payload;
  const record = (texts: readonly string[]) => texts.map(quoted).join(',');
  const records = [record(columns.map(({ header }) => harmless(header)))];
  await inSteps(
    rows,
    (cells) => records.push(record(cells.map((cell, index) => textOf(cell, columns[index]?.type ?? 'text', locale)))),
    steps,
  );
  // A remark is one line, whatever names it holds.
  const remarks = filterSummary.map((line) => `# ${line.replaceAll(/[\r\n]+/g, ' ')}`);
  return [...remarks, ...(remarks.length > 0 ? [''] : []), records.join('\r\n')].join('\n');
};
