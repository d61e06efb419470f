import { toWesternDigits } from '@quorvelane/domain/arabic';
import { readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';
import { nameGender } from '#/records/patients/nameGender';
import { createId } from '#/utils/createId';
import type { ImportedContact } from '../ImportedContact';
import type { Column, ColumnKey } from './columnNames';
import { normaliseDate } from './normaliseDate';
import { normaliseGender } from './normaliseGender';
import type { CellValue, SheetRow } from './readWorkbook';
import { toCellText } from './toCellText';
import { type NameCells, toNames } from './toNames';

/** The header above the row numbers of our own exports. Without a key, such a column is passed over. */
export const ROW_NUMBER = '#';
/** A row number: "7", "7-", "7.". A longer one under "ت" is a phone number. */
const PLACE_IN_LIST = /^\d{1,5}(?=[.)-]?$)/;

export const readPlaceInList = (text: string): number | undefined => {
  const [place] = PLACE_IN_LIST.exec(toWesternDigits(text)) ?? [];
  return place && Number(place) ? Number(place) : undefined;
};

/** What people write into a cell instead of leaving it empty. */
const NOTHING = /^[-–—_.]*$/;
/** Longer texts aren't searched for phone numbers: a long row of digits can be split in too many ways. */
const MAX_PHONES_LENGTH = 200;
/** Separates several values in one cell. */
const BETWEEN_VALUES = /\n|[,;،/]| ::: /;

const splitValues = (text: string) =>
  text
    .split(BETWEEN_VALUES)
    .map((part) => part.trim())
    .filter(Boolean);

const lineOf = (header: string | undefined, text: string) => (header ? `${header}: ${text}` : text);

/** A number with at least so many digits includes a calling code. */
const LEAST_INTERNATIONAL_LENGTH = 11;

/** The numbers in a part of a cell, whatever is written around them; Excel drops a "+" and zeros in front. */
const readPhones = (text: string, country: string): string[] => {
  const digits = toWesternDigits(text)
    .replace(/[^\d+]+/g, ' ')
    .trim();
  const numbers = readPhoneNumbers(digits, country);
  return numbers.length > 0 || digits.length < LEAST_INTERNATIONAL_LENGTH || !/^\d+$/.test(digits)
    ? numbers
    : readPhoneNumbers(`+${digits}`, country);
};

type SingleField = 'dateOfBirth' | 'gender' | 'orgLocalId';

/** One row as a contact. What has no place in a patient's record, or can't be read, is kept in the note. */
export const readContact = (
  row: SheetRow,
  columns: readonly (Column | undefined)[],
  country: string,
): ImportedContact | null => {
  const names: NameCells = {};
  const lists = { tel: [] as string[], email: [] as string[], adr: [] as string[] };
  const single: { [Field in SingleField]?: { value: string; line: string } } = {};
  const notes: string[] = [];
  const others: string[] = [];

  const takeName = (key: keyof NameCells, text: string) => {
    const known = names[key];
    // Of two columns for the first name, the one that comes first counts.
    const isOther =
      known !== undefined || (key === 'firstName' && names.name && !`${names.name} `.startsWith(`${text} `));
    if (!isOther) names[key] = text;
    return !isOther || known === text;
  };

  const takePhones = (text: string) => {
    if (text.length > MAX_PHONES_LENGTH) return false;
    const parts = splitValues(text).map((part) => readPhones(part, country));
    // "011/2223344" is a single number, though neither part is one.
    const numbers = parts.some(({ length }) => length > 0) ? parts : [readPhones(text, country)];
    lists.tel.push(...numbers.flat());
    // With letters beside it, which may say whose number it is, the text is kept in the note, too.
    return numbers.every(({ length }) => length > 0) && !/\p{L}/u.test(text);
  };

  /** Of several columns the last one counts. */
  const takeSingle = (field: SingleField, value: string | undefined, line: string) => {
    if (!value) return false;
    const former = single[field];
    if (former && former.value !== value) others.push(former.line);
    single[field] = { value, line };
    return true;
  };

  /** False for what must be kept in the note. */
  const take = (key: ColumnKey | undefined, cell: CellValue, text: string, line: string): boolean => {
    switch (key) {
      case 'name':
      case 'firstName':
      case 'lastName':
        return takeName(key, text.replace(/\s+/g, ' '));
      case 'phone':
        return takePhones(text);
      case 'email':
        return lists.email.push(...splitValues(text)) > 0;
      case 'address':
        return lists.adr.push(text) > 0;
      case 'note':
        return notes.push(text) > 0;
      case 'dateOfBirth':
        return takeSingle(key, normaliseDate(typeof cell === 'string' ? text : cell), line);
      case 'gender':
        return text === nameGender('unset') || takeSingle(key, normaliseGender(text), line);
      case 'orgLocalId':
        return takeSingle(key, text, line);
      case 'rowNumber':
      case undefined:
        return false;
    }
  };

  let isEmpty = true;
  row.forEach((cell, index) => {
    const { header = '', key } = columns[index] ?? {};
    const text = toCellText(cell);
    if (NOTHING.test(text) || (header === ROW_NUMBER && !key)) return;
    // A row with nothing but its number is empty: lists may be numbered in advance.
    if (key === 'rowNumber' && readPlaceInList(text)) return;
    isEmpty = false;
    const line = lineOf(header, text);
    if (!take(key, cell, text, line)) others.push(line);
  });
  if (isEmpty) return null;

  const [firstName, lastName] = toNames(names);
  const data = {
    firstName,
    lastName,
    ...lists,
    note: [...notes, ...others].join('\n\n'),
    dateOfBirth: single.dateOfBirth?.value,
    gender: single.gender?.value as 'm' | 'f' | undefined,
    orgLocalId: single.orgLocalId?.value,
  };
  const entries = Object.entries(data).filter(([, value]) => value?.length);
  return { id: createId(), data: Object.fromEntries(entries) };
};
