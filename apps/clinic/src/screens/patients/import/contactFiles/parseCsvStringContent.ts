import Papa, { type ParseResult, type Parser } from 'papaparse';
import { yieldToScreen } from '#/utils/inSteps';
import { joinNote } from '../joinNote';
import { MAX_CONTACTS, readBatch } from './readBatch';
import { readBirthdays } from './readBirthdays';

type Row = Readonly<Record<string, string | undefined>>;

/** The length of a chunk that is parsed within a frame. */
const CHUNK_CHARACTERS = 32_768;
/** Longer tables are refused: an unclosed quote makes each chunk longer than the one before. */
const MAX_CHARACTERS = 20_000_000;

const readRows = (text: string) =>
  new Promise<Row[]>((resolve, reject) => {
    const rows: Row[] = [];
    Papa.parse<Row>(text, {
      header: true,
      skipEmptyLines: 'greedy',
      chunkSize: CHUNK_CHARACTERS,
      chunk: ({ data, errors }: ParseResult<Row>, parser: Parser) => {
        for (const row of data) rows.push(row);
        // All that follows an unclosed quote would be one cell.
        if (rows.length > MAX_CONTACTS || errors.some(({ code }) => code === 'MissingQuotes')) {
          reject(new Error('The table is damaged or too long'));
          return parser.abort();
        }
        parser.pause();
        void yieldToScreen().then(() => parser.resume());
      },
      complete: () => resolve(rows),
    });
  });

const PHONE = /^Phone \d+ - Value$/;
const EMAIL = /^E-?mail \d+ - Value$/;

/** A cell may hold several values. */
const valuesOf = (row: Row, column: RegExp) =>
  Object.keys(row)
    .filter((name) => column.test(name))
    .flatMap((name) => row[name]?.split(' ::: ') ?? [])
    .map((value) => value.trim())
    .filter(Boolean);

const unique = (texts: readonly string[]) => [...new Set(texts)].filter(Boolean);

const addressOf = (row: Row, place: number) => {
  const line = (...names: string[]) => {
    const parts = names.map((name) => row[`Address ${place} - ${name}`]?.trim()).filter(Boolean);
    const texts = parts.join(' ').split(/\s?:::\s?/);
    return unique(texts.map((text) => text.replaceAll(',', '').trim())).join(' ');
  };
  const lines = [
    line('PO Box', 'Extended Address', 'Street'),
    line('Postal Code', 'City'),
    line('Region'),
    line('Country'),
  ];
  return unique(lines).join('\n');
};

const LABEL = /^(.+ \d+) - (?:Label|Type)$/;

/** Values to which the user gave a label of their own, as "زمرة الدم". */
const otherDetailsOf = (row: Row) =>
  Object.keys(row).flatMap((name) => {
    const value = `${LABEL.exec(name)?.[1]} - Value`;
    return row[name] && row[value] && !PHONE.test(value) && !EMAIL.test(value) ? `${row[name]}: ${row[value]}` : [];
  });

const readRow = (row: Row) => {
  const cell = (name: string) => row[name] ?? '';
  const { dateOfBirth, others } = readBirthdays([cell('Birthday').trim()]);
  return {
    firstName: [cell('First Name'), cell('Middle Name')].filter(Boolean).join(' '),
    lastName: cell('Last Name'),
    tel: valuesOf(row, PHONE),
    email: valuesOf(row, EMAIL),
    adr: unique([1, 2, 3].map((place) => addressOf(row, place))),
    note: joinNote([cell('Note'), cell('Notes'), otherDetailsOf(row).join('\n')], {
      'يُعرف باسم': [cell('Nickname')],
      'تاريخ الميلاد': others,
      'جهة العمل': [cell('Organization Name'), cell('Organization Department')],
      المهنة: [cell('Organization Title')],
    }),
    dateOfBirth,
  };
};

/** Reads a table of contacts in the format of Google Contacts. */
export const parseCsvStringContent = async (text: string) => {
  if (text.length > MAX_CHARACTERS) throw new Error('The table is too long');
  const rows = await readRows(text);
  // Other address books have other names for the columns: each of their contacts would seem to lack a number.
  const isOfContacts = ['First Name', 'Phone 1 - Value'].every((name) => rows[0]?.[name] !== undefined);
  return readBatch(isOfContacts ? rows : [], readRow, ({ firstName, tel }) => Boolean(firstName && tel?.length));
};
