import { type Archive, openArchive } from './openArchive';
import { attributeReader, readTags } from './readTags';
import { SpreadsheetError } from './SpreadsheetError';
import { type CellValue, decodeText, type NumberLook, toCellValue, toNumberLook } from './toCellValue';

/** By column; a cell without a value is missing. */
export type SheetRow = CellValue[];

const OLD_FORMAT = [0xd0, 0xcf, 0x11, 0xe0];
/** In characters: what a phone can still hold. */
const MAX_TEXT_LENGTH = 100_000_000;
const MAX_COLUMNS = 16_384;

const idOf = attributeReader('id');
const typeOf = attributeReader('Type');
const targetOf = attributeReader('Target');
const placeOf = attributeReader('r');
const cellTypeOf = attributeReader('t');
const styleOf = attributeReader('s');
const formatIdOf = attributeReader('numFmtId');
const formatCodeOf = attributeReader('formatCode');
const epochOf = attributeReader('date1904');

type Relation = { id?: string; type: string; path: string };

/** The files that a file names: "xl/workbook.xml" has its list in "xl/_rels/workbook.xml.rels". */
const readRelations = async (archive: Archive, file: string) => {
  const folder = file.slice(0, file.lastIndexOf('/') + 1);
  const relations: Relation[] = [];
  await archive.readText(
    `${folder}_rels/${file.slice(folder.length)}.rels`,
    readTags((name, attributes) => {
      if (name !== 'Relationship') return;
      const target = targetOf(attributes) ?? '';
      relations.push({
        id: idOf(attributes),
        type: typeOf(attributes)?.replace(/.*\//, '') ?? '',
        path: target.startsWith('/') ? target.slice(1) : folder + target,
      });
    }),
  );
  return relations;
};

const createMeter = () => {
  let length = 0;
  return (text: string) => {
    length += text.length;
    if (length > MAX_TEXT_LENGTH)
      throw new SpreadsheetError('في الملف بيانات أكثر ممّا يمكن استيراده دفعة واحدة. قسّمه إلى ملفات أصغر.');
  };
};

/** Texts in pieces of different looks, without the signs above them that say how they are read. */
const textCollector = () => {
  let isReading = true;
  return (name: string, isEnd: boolean) => {
    if (name === 'rPh') isReading = isEnd;
    return isReading && !isEnd && name === 't';
  };
};

const readTexts = async (archive: Archive, path: string, measure: (text: string) => void) => {
  const texts: string[] = [];
  const isText = textCollector();
  await archive.readText(
    path,
    readTags((name, _, text, isEnd) => {
      if (name === 'si' && !isEnd) texts.push('');
      if (!isText(name, isEnd)) return;
      measure(text);
      texts[texts.length - 1] += decodeText(text);
    }),
  );
  return texts;
};

const readLooks = async (archive: Archive, path: string) => {
  const codes = new Map<number, string>();
  const looks: NumberLook[] = [];
  let isCellFormat = false;
  await archive.readText(
    path,
    readTags((name, attributes, _, isEnd) => {
      if (name === 'cellXfs') isCellFormat = !isEnd;
      if (isEnd) return;
      const id = Number(formatIdOf(attributes) ?? 0);
      if (name === 'numFmt') codes.set(id, formatCodeOf(attributes) ?? '');
      if (name === 'xf' && isCellFormat) looks.push(toNumberLook(id, codes.get(id)));
    }),
  );
  return looks;
};

/** "AB12" is in column 27. */
const columnOf = (place: string | undefined) => {
  const letters = /^[A-Z]{1,3}/.exec(place ?? '')?.[0];
  if (!letters) return undefined;
  return Array.from(letters).reduce((column, letter) => column * 26 + letter.charCodeAt(0) - 64, 0) - 1;
};

/** A workbook whose sheets are read in steps, so that the screen goes on; the usual libraries read it in one go. */
export const openWorkbook = async (bytes: Uint8Array) => {
  if (OLD_FORMAT.every((byte, index) => bytes[index] === byte))
    throw new SpreadsheetError(
      'الملف محميّ بكلمة مرور أو محفوظ بصيغة Excel قديمة. احفظه بصيغة XLSX دون كلمة مرور ثم اختره من جديد.',
    );
  const archive = openArchive(bytes);
  const measure = createMeter();
  const workbook = (await readRelations(archive, '')).find(({ type }) => type === 'officeDocument');
  if (!workbook) throw new Error('Not a workbook');
  const relations = await readRelations(archive, workbook.path);
  const pathOf = (type: string) => relations.find((relation) => relation.type === type)?.path ?? '';

  let is1904 = false;
  const sheets: string[] = [];
  await archive.readText(
    workbook.path,
    readTags((name, attributes) => {
      if (name === 'workbookPr') is1904 = /^(1|true)$/.test(epochOf(attributes) ?? '');
      const id = name === 'sheet' && idOf(attributes);
      const sheet = relations.find((relation) => relation.type === 'worksheet' && relation.id === id);
      if (sheet) sheets.push(sheet.path);
    }),
  );
  const context = {
    texts: await readTexts(archive, pathOf('sharedStrings'), measure),
    looks: await readLooks(archive, pathOf('styles')),
    is1904,
  };

  const readRows = async (path: string) => {
    const rows: SheetRow[] = [];
    const isText = textCollector();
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
          cell = { type: cellTypeOf(attributes) ?? '', style: Number(styleOf(attributes) ?? 0), text: '' };
        } else if (name === 'c') {
          const value = toCellValue(cell, context);
          if (value === undefined || value === '' || column >= MAX_COLUMNS) return;
          measure(String(value));
          row[column] = value;
        } else if (isText(name, isEnd) || (name === 'v' && !isEnd)) cell.text += text;
      }),
    );
    return rows;
  };

  /** Each sheet's rows that hold anything, in the order of the sheets. */
  return sheets.map((path) => () => readRows(path));
};
