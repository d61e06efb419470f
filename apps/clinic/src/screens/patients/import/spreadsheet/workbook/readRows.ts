import type { Measure } from './createMeter';
import { createTextFilter } from './createTextFilter';
import type { Archive } from './openArchive';
import { attributeReader, readTags } from './readTags';
import { type CellValue, toCellValue, type WorkbookParts } from './toCellValue';

/** By column; a cell without a value is missing. */
export type SheetRow = CellValue[];

const placeOf = attributeReader('r');
const typeOf = attributeReader('t');
const styleOf = attributeReader('s');

/** Nobody fills in more, but a file may name the last one in every row. */
const MAX_COLUMNS = 1000;

/** "AB12" is in column 27. */
const columnOf = (place: string | undefined) => {
  const letters = /^[A-Z]{1,3}/.exec(place ?? '')?.[0];
  if (!letters) return undefined;
  return Array.from(letters).reduce((column, letter) => column * 26 + letter.charCodeAt(0) - 64, 0) - 1;
};

/** The rows of a sheet that hold anything. */
export const readRows = async (archive: Archive, path: string, parts: WorkbookParts, measure: Measure) => {
  const rows: SheetRow[] = [];
  const isText = createTextFilter();
  let row: SheetRow = [];
  let column = -1;
  let cell = { type: '', style: 0, text: '' };
  await archive.readText(
    path,
    readTags((name, attributes, text, isEnd) => {
      if (name === 'row') {
        if (isEnd && row.length > 0) rows.push(row);
        row = [];
        column = -1;
      } else if (name === 'c' && !isEnd) {
        column = columnOf(placeOf(attributes)) ?? column + 1;
        cell = { type: typeOf(attributes) ?? '', style: Number(styleOf(attributes) ?? 0), text: '' };
      } else if (name === 'c') {
        const value = toCellValue(cell, parts);
        if (value === undefined || value === '' || column >= MAX_COLUMNS) return;
        measure(String(value));
        row[column] = value;
      } else if (isText(name, isEnd) || (name === 'v' && !isEnd)) cell.text += text;
    }),
  );
  return rows;
};
