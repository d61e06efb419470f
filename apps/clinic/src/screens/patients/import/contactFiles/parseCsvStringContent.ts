import Papa, { type ParseResult, type Parser } from 'papaparse';
import { pause } from '../../../../utils/inSteps';
import { joinNote } from './joinNote';
import { MAX_CONTACTS, readBatch } from './readBatch';

type Row = Readonly<Record<string, string | undefined>>;

/** Read within a frame. */
const CHUNK_CHARACTERS = 32_768;
/** An open quote makes each piece longer than the one before. */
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
        // All that follows an open quote would be one cell.
        if (rows.length > MAX_CONTACTS || errors.some(({ code }) => code === 'MissingQuotes')) {
          reject(new Error('The table is damaged or too long'));
          return parser.abort();
        }
        parser.pause();
        void pause().then(() => parser.resume());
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

const addressOf = (row: Row) => {
  const part = (name: string) => row[`Address 1 - ${name}`]?.trim() ?? '';
  const place = ['Extended Address', 'Street', 'Postal Code', 'City'].map(part).filter(Boolean).join(' ');
  const lines = [place, part('Region'), part('Country')].map((line) =>
    unique(line.split(/\s?:::\s?/).map((text) => text.replaceAll(',', '').trim())).join(' '),
  );
  return unique(lines).join('\n');
};

const readRow = (row: Row) => {
  const cell = (name: string) => row[name] ?? '';
  return {
    firstName: [cell('First Name'), cell('Middle Name')].filter(Boolean).join(' '),
    lastName: cell('Last Name'),
    tel: valuesOf(row, PHONE),
    email: valuesOf(row, EMAIL),
    adr: unique([addressOf(row)]),
    note: joinNote([cell('Note'), cell('Notes')], {
      'يُعرف باسم': [cell('Nickname')],
      'تاريخ الميلاد': [cell('Birthday')],
      'جهة العمل': [cell('Organization Name')],
      المهنة: [cell('Organization Title')],
    }),
  };
};

/** Reads a table of contacts as address books export it. */
export const parseCsvStringContent = async (text: string) => {
  if (text.length > MAX_CHARACTERS) throw new Error('The table is too long');
  const rows = await readRows(text);
  const isOfContacts = rows[0]?.['First Name'] !== undefined;
  return readBatch(isOfContacts ? rows : [], readRow, ({ firstName, tel }) => Boolean(firstName && tel?.length));
};
