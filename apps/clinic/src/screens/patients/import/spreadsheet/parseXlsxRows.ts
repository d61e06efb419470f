import { DEFAULT_PHONE_COUNTRY } from '@quorvelane/phone/phoneNumbers';
import { inSteps } from '#/utils/inSteps';
import type { ImportedContact } from '../ImportedContact';
import { type Column, findColumnKey, isTotal } from './columnNames';
import { ROW_NUMBER, readContact } from './readContact';
import type { SheetRow } from './readWorkbook';
import { toCellText } from './toCellText';

export type ParseOptions = {
  /** The country by which phone numbers without a calling code are read. */
  defaultCountry?: string;
};

/** The headers are looked for in so many rows: above them may stand titles and the filters of an export. */
const MAX_ROWS_TO_HEADER = 20;

const toColumns = (row: SheetRow) =>
  row.map((cell): Column => {
    const header = typeof cell === 'string' ? toCellText(cell).replace(/\s+/g, ' ') : '';
    return { header, key: findColumnKey(header) };
  });

const countKeys = (columns: readonly Column[]) => new Set(columns.map(({ key }) => key).filter(Boolean)).size;

/** The row that names most columns: a title may hold the name of one. */
const findHeader = (rows: readonly SheetRow[]) => {
  let best = { index: -1, count: 0, columns: [] as readonly Column[] };
  for (const [index, row] of rows.slice(0, MAX_ROWS_TO_HEADER).entries()) {
    const columns = toColumns(row);
    const count = countKeys(columns.filter(Boolean));
    if (count > best.count) best = { index, count, columns };
  }
  return best;
};

/** A column with a header numbers the rows only in longer lists: in a shorter one, "الأولاد" may well be 1, then 2. */
const FEWEST_COUNTED = 5;

/** Whether a column does nothing but count the rows; some are left empty. */
const countsRows = (rows: readonly SheetRow[], place: number, fewest: number) => {
  const cells = rows.flatMap((row) => row[place] ?? []);
  return cells.length >= fewest && cells.every((cell, index) => Number(cell) === index + 1);
};

/** The column of our own exports that says when a patient was added, which is no remark on anybody. */
const CREATED_AT = 'تاريخ الإنشاء';

/** The sum below a list is no patient. It is called so at the beginning of its row, or in place of a name. */
const isSum = (row: SheetRow, columns: readonly (Column | undefined)[]) => {
  const texts = Array.from(row, (cell) => toCellText(cell ?? ''));
  const first = texts.findIndex(Boolean);
  const isName = (place: number) => ['name', 'firstName'].includes(columns[place]?.key ?? '');
  return texts.some((text, place) => (place === first || isName(place)) && isTotal(text));
};

/** Whether a sheet has a column of names, and anything below. */
export const namesPatients = (rows: readonly SheetRow[]) => {
  const { index, columns } = findHeader(rows);
  return index + 1 < rows.length && columns.some(({ key }) => key === 'name' || key === 'firstName');
};

/** The contacts of a sheet, in its order; none where no row has names of columns. */
export const parseXlsxRows = async (
  rows: readonly SheetRow[],
  { defaultCountry = DEFAULT_PHONE_COUNTRY }: ParseOptions = {},
): Promise<ImportedContact[]> => {
  const { index, columns: named } = findHeader(rows);
  if (index < 0) return [];
  const isExported = named.some((column) => column?.header === ROW_NUMBER);
  const columns = Array.from(named, (column, place): Column | undefined => {
    if (isExported && column?.header === CREATED_AT) return { header: ROW_NUMBER };
    return !column?.key && countsRows(rows.slice(index + 1), place, column?.header ? FEWEST_COUNTED : 2)
      ? { header: '', key: 'rowNumber' }
      : column;
  });
  // Lists that were made for paper have the headers on every page.
  const isHeader = (row: SheetRow) => row.every((cell, column) => cell === rows[index]?.[column]);
  const contacts: ImportedContact[] = [];
  await inSteps(rows.slice(index + 1), (row) => {
    const contact = isHeader(row) || isSum(row, columns) ? null : readContact(row, columns, defaultCountry);
    if (contact) contacts.push(contact);
  });
  return contacts;
};
