import { decodeXml } from './readTags';

export type CellValue = string | number | boolean | Date;

/** How the numbers of a cell are shown: as dates, or with the zeros in front that Excel doesn't keep. */
export type NumberLook = { isDate: boolean; minLength: number };

const DAY_MS = 86_400_000;
/** Day 0 of every spreadsheet. */
const EPOCH_MS = Date.UTC(1899, 11, 30);
/** Old ones from a Macintosh count from 1904. */
const DAYS_TO_1904 = 1462;
/** What is beyond them comes from reckoning with fractions. */
const PRECISION = 15;

/** The formats of dates and times that every program knows, some of them East Asian. */
const isBuiltInDate = (id: number) =>
  [
    [14, 22],
    [27, 36],
    [45, 47],
    [50, 58],
  ].some(([first = 0, last = 0]) => id >= first && id <= last);

/** Texts, colours and countries within a format; "[h]" are hours. */
const NOT_SHOWN = /"[^"]*"|\\.|_.|\*.|\[(?![hms]+\])[^\]]*\]/gi;

const MAX_CODE_LENGTH = 255;

export const toNumberLook = (id: number, code: string | undefined): NumberLook => {
  const [first = ''] = (code ?? '').slice(0, MAX_CODE_LENGTH).replace(NOT_SHOWN, '').split(';');
  return {
    isDate: code === undefined ? isBuiltInDate(id) : /[ymdhs]/i.test(first),
    minLength: /^0+$/.test(first) ? first.length : 0,
  };
};

const LAST_DAY = 2_958_465;

const toNumber = (text: string, look: NumberLook | undefined, is1904: boolean): CellValue | undefined => {
  const number = Number(text);
  if (text === '' || !Number.isFinite(number)) return undefined;
  if (look?.isDate && number >= 0 && number <= LAST_DAY)
    return new Date(EPOCH_MS + Math.round((number + (is1904 ? DAYS_TO_1904 : 0)) * DAY_MS));
  const plain = Number(number.toPrecision(PRECISION));
  const digits = String(plain);
  return look && digits.length < look.minLength && /^\d+$/.test(digits) ? digits.padStart(look.minLength, '0') : plain;
};

/** Excel writes a character that XML doesn't know as "_x000D_". */
export const decodeText = (text: string) =>
  decodeXml(text).replace(/_x([\da-f]{4})_/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));

/** "1990-03-05" or "1990-03-05T14:30:00": as clocks on the wall show it, wherever that is. */
const toDate = (text: string) => {
  const date = new Date(/T.*[^Z]$/.test(text) ? `${text}Z` : text);
  return Number.isNaN(date.getTime()) ? text : date;
};

export type WorkbookParts = { texts: readonly string[]; looks: readonly NumberLook[]; is1904: boolean };

/** What a cell holds: not what it shows, which may be "9.6E+11" for a phone number. Nothing for an error. */
export const toCellValue = (
  { type, style, text }: { type?: string; style: number; text: string },
  { texts, looks, is1904 }: WorkbookParts,
): CellValue | undefined => {
  switch (type) {
    case 's':
      return texts[Number(text)];
    case 'str':
    case 'inlineStr':
      return decodeText(text);
    case 'b':
      return text === '1' || text === 'true';
    case 'd':
      return toDate(text);
    case 'e':
      return undefined;
    default:
      return toNumber(text, looks[style], is1904);
  }
};
