import { DEFAULT_PHONE_COUNTRY } from '@quorvelane/phone/phoneNumbers';
import { inSteps } from '#/utils/inSteps';
import type { ImportedContact } from '../ImportedContact';
import { type Column, findColumnKey, isOfCards, isOfNumbers, isTotal, maySayRowNumber } from './columnNames';
import { ROW_NUMBER, readContact, readPlaceInList } from './readContact';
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

/** A column under an unknown header numbers something only in longer lists: "الأولاد" may well be 1, then 2. */
const FEWEST_COUNTED = 5;

/**
 * Tells running numbers, which are of no use to a clinic, from those of its paper files, which can be 1, 2, 3 as well.
 * Passed over is a column that does nothing but count the rows, below a header that says no more. Some cells are empty.
 */
const judgeNumbers = (column: Column | undefined, cells: SheetRow, hasFileNumbers: boolean): Column | undefined => {
  const { header = '', key } = column ?? {};
  const texts = cells.map(toCellText);
  // Lists that were made for paper have their headers on every page, and a sum below.
  const places = texts.filter((text) => text !== header && !isTotal(text)).map(readPlaceInList);
  const isCounting = places.every((place, index) => place === index + 1);
  const isListed = isCounting && places.length >= (header ? FEWEST_COUNTED : 2);
  // One number alone, below "No", may be that of anything.
  const isNumbered = key === 'rowNumber' || isListed || isOfCards(header) || (isOfNumbers(header) && places.length > 1);
  if (!isNumbered || places.includes(undefined)) return column;
  if (isCounting && maySayRowNumber(header)) return { header: '', key: 'rowNumber' };
  // Numbers that begin anew on each page are nobody's.
  const isEachOnce = new Set(places).size === places.length;
  return isEachOnce && !hasFileNumbers ? { header, key: 'orgLocalId' } : column;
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
  const hasFileNumbers = named.some((column) => column?.key === 'orgLocalId');
  const columns = Array.from(named, (column, place): Column | undefined => {
    if (isExported && column?.header === CREATED_AT) return { header: ROW_NUMBER };
    if (column?.key && column.key !== 'rowNumber') return column;
    const cells = rows.slice(index + 1).flatMap((row) => row[place] ?? []);
    return judgeNumbers(column, cells, hasFileNumbers);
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
