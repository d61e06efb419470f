import type { CellValue } from './readWorkbook';

/** Invisible direction marks, which would keep a search from finding the text. */
const DIRECTION_MARKS = /[\u200e\u200f\u202a-\u202e\u2066-\u2069\ufeff]/g;
const NO_TIME = ' 00:00';
/** The date of a cell that holds only a time of day. */
const NO_DATE = /^1899-12-30 /;

const dateText = (date: Date) =>
  date.toISOString().slice(0, 16).replace('T', ' ').replace(NO_TIME, '').replace(NO_DATE, '');

/** A cell as text, with its line breaks: "1990-03-05 14:30" for a date. */
export const toCellText = (value: CellValue): string =>
  (value instanceof Date ? dateText(value) : String(value))
    .replace(DIRECTION_MARKS, '')
    .replace(/\r\n?/g, '\n')
    .replace(/[^\S\n]+/g, ' ')
    .trim();
