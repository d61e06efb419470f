/*
 * Streams an .xlsx file, which is a zip archive of XML parts, while rows are still being added.
 * The fixed parts and the rows above the table are written at once; `addRow` then appends to the
 * text in `waiting`, which is compressed whenever it is long enough. Cells refer to texts and
 * number formats by index, so the parts that list these can be written only in `finish`, after the
 * last row. Call `finish` once, and `addRow` not again after it.
 */
import { strToU8, Zip, ZipDeflate } from 'fflate';
import { inSteps, type Steps } from '#/utils/inSteps';
import { joinBytes } from '#/utils/joinBytes';
import {
  countLines,
  escapeXml,
  keepArabicInOrder,
  LINE_HEIGHT,
  type Look,
  MAIN,
  MAX_HEIGHT,
  numberStyleOf,
  stylesOf,
  TITLE_HEIGHT,
  textStyleOf,
} from './sheetLooks';

/**
 * A string becomes a shared text and an object a number; null writes no cell but keeps its column,
 * so later cells do not move.
 */
export type SheetCell = string | { value: number; format?: string } | null;

/**
 * The most characters that Excel accepts in one cell; longer texts are cut.
 */
const MAX_CELL_LENGTH = 32_767;
/** Compressed in chunks of this size, so that no step blocks the screen for long. */
const PIECE_LENGTH = 65_536;
const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n';
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006';
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/**
 * Counts as spreadsheets do, without a zero: 25 is Z, and 26 is AA, because floor(26 / 26) - 1 = 0
 * gives the first A and 26 % 26 = 0 the second.
 */
const columnName = (index: number): string =>
  (index < 26 ? '' : columnName(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26));

/** Gives each different text an index, in the order of their first use. */
const createIndex = () => {
  // A Map keeps the order of insertion, and setting a known key again does not move it. So the
  // position of a text in `texts()` equals the index that `placeOf` returned.
  const places = new Map<string, number>();
  return {
    texts: () => [...places.keys()],
    placeOf: (text: string) => {
      const place = places.get(text) ?? places.size;
      places.set(text, place);
      return place;
    },
  };
};

/**
 * Ids follow the order of the list, from rId1. The workbook part names its sheet as rId1, so the
 * worksheet has to stay first there.
 */
const relations = (targets: readonly [type: string, target: string][]) =>
  `<Relationships xmlns="${PACKAGE}/relationships">${targets
    .map(([type, target], index) => `<Relationship Id="rId${index + 1}" Type="${OFFICE}/${type}" Target="${target}"/>`)
    .join('')}</Relationships>`;

const contentTypes = `<Types xmlns="${PACKAGE}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${[
  ['/xl/workbook.xml', 'sheet.main'],
  ['/xl/worksheets/sheet1.xml', 'worksheet'],
  ['/xl/styles.xml', 'styles'],
  ['/xl/sharedStrings.xml', 'sharedStrings'],
]
  .map(([part, type]) => `<Override PartName="${part}" ContentType="${TYPE}.${type}+xml"/>`)
  .join('')}</Types>`;

/** A4 in landscape format. The sheet is scaled until all its columns fit; its rows take as many pages as they need. */
const PAGE =
  '<pageMargins left="0.4" right="0.4" top="0.5" bottom="0.5" header="0.3" footer="0.3"/><pageSetup paperSize="9" orientation="landscape" fitToHeight="0"/>';

type Sheet = {
  sheetName: string;
  columns: readonly { header: string; width: number }[];
  /** Lines above the table, a row each; the first is its title. */
  about?: readonly string[];
};

/**
 * Writes a workbook of one right-to-left table, row by row. The usual libraries build the whole file at once, and the
 * screen freezes meanwhile. Its headings stay in sight, and stand on each printed page.
 */
export const createWorkbook = ({ sheetName, columns, about = [] }: Sheet) => {
  // One empty row separates the lines from the table: three lines fill rows 1 to 3, and the
  // headings stand in row 5.
  const headingsRow = about.length > 0 ? about.length + 2 : 1;
  // Inside a quoted sheet name an apostrophe is written twice; otherwise it would end the name.
  const headingsPlace = `'${sheetName.replaceAll("'", "''")}'!$${headingsRow}:$${headingsRow}`;
  const packed: Uint8Array[] = [];
  const archive = new Zip((error, data) => {
    if (error) throw error;
    packed.push(data);
  });
  // The entry stays open until a push marked as final, so that the sheet can grow row by row.
  const open = (name: string) => {
    const entry = new ZipDeflate(name);
    archive.add(entry);
    return entry;
  };
  const add = (name: string, xml: string) => open(name).push(strToU8(DECLARATION + xml), true);

  add('[Content_Types].xml', contentTypes);
  add('_rels/.rels', relations([['officeDocument', 'xl/workbook.xml']]));
  add(
    'xl/workbook.xml',
    `<workbook ${MAIN} xmlns:r="${OFFICE}"><bookViews><workbookView/></bookViews><sheets><sheet name="${escapeXml(sheetName)}" sheetId="1" r:id="rId1"/></sheets><definedNames><definedName name="_xlnm.Print_Titles" localSheetId="0">${escapeXml(headingsPlace)}</definedName></definedNames></workbook>`,
  );
  add(
    'xl/_rels/workbook.xml.rels',
    relations([
      ['worksheet', 'worksheets/sheet1.xml'],
      ['styles', 'styles.xml'],
      ['sharedStrings', 'sharedStrings.xml'],
    ]),
  );

  const texts = createIndex();
  const formats = createIndex();
  // Takes index 0 before any cell is written, whatever format the first number has.
  formats.placeOf('General');
  const sheet = open('xl/worksheets/sheet1.xml');
  const widths = columns.map(({ width }) => width);
  const widthsXml = widths.map(
    (width, index) => `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`,
  );
  let waiting = `${DECLARATION}<worksheet ${MAIN}><sheetPr><pageSetUpPr fitToPage="1"/></sheetPr><sheetViews><sheetView rightToLeft="1" workbookViewId="0"><pane ySplit="${headingsRow}" topLeftCell="A${headingsRow + 1}" activePane="bottomLeft" state="frozen"/></sheetView></sheetViews><sheetFormatPr defaultRowHeight="${LINE_HEIGHT}"/><cols>${widthsXml.join('')}</cols><sheetData>`;
  let rowNumber = 0;

  // Relies on `writeRow` having already raised `rowNumber`.
  const cellXml = (cell: SheetCell, index: number, look: Look) => {
    if (cell === null) return '';
    const place = `${columnName(index)}${rowNumber}`;
    if (typeof cell !== 'string')
      return `<c r="${place}" s="${numberStyleOf(formats.placeOf(cell.format ?? 'General'))}"><v>${cell.value}</v></c>`;
    // The text is cut before it gets its index, so the list of shared texts holds the shortened
    // form too.
    return `<c r="${place}" s="${textStyleOf(cell, look)}" t="s"><v>${texts.placeOf(keepArabicInOrder(cell).slice(0, MAX_CELL_LENGTH))}</v></c>`;
  };
  const writeRow = (cells: readonly SheetCell[], look: Look, widths: readonly number[]) => {
    rowNumber += 1;
    // A row is as high as its fullest cell, up to MAX_HEIGHT. Numbers count as one line.
    const lines = cells.map((cell, index) => (typeof cell === 'string' ? countLines(cell, widths[index] ?? 1) : 1));
    // Not every program makes a row high enough for wrapped text by itself.
    const height = Math.min(MAX_HEIGHT, Math.max(...lines) * (look === 'text' ? LINE_HEIGHT : TITLE_HEIGHT));
    // A row of ordinary height says nothing, since the sheet has that height as its default.
    const room = height > LINE_HEIGHT ? ` ht="${height}"` : '';
    waiting += `<row r="${rowNumber}"${room}>${cells.map((cell, index) => cellXml(cell, index, look)).join('')}</row>`;
  };

  const wholeWidth = widths.reduce((sum, width) => sum + width, 0);
  // Each line is measured against the width of the whole table, because its cell is merged across
  // all columns further down.
  for (const [index, line] of about.entries()) writeRow([line], index === 0 ? 'title' : 'text', [wholeWidth]);
  // Skips the empty row, since `writeRow` adds one: with three lines this sets 4 and the headings
  // get row 5. Without lines it stays 0.
  rowNumber = headingsRow - 1;
  writeRow(
    columns.map(({ header }) => header),
    'heading',
    widths,
  );
  // The lines above the table span all of its columns.
  const merged = about.map(
    (_, index) => `<mergeCell ref="A${index + 1}:${columnName(columns.length - 1)}${index + 1}"/>`,
  );

  return {
    addRow: (cells: readonly SheetCell[]) => {
      writeRow(cells, 'text', widths);
      // The rest stays in `waiting` until a later row or `finish` takes it.
      if (waiting.length < PIECE_LENGTH) return;
      sheet.push(strToU8(waiting));
      waiting = '';
    },
    finish: async (steps?: Steps): Promise<Uint8Array> => {
      const mergedXml = merged.length > 0 ? `<mergeCells count="${merged.length}">${merged.join('')}</mergeCells>` : '';
      // Merged cells must follow the rows, and the page setup must follow them: the format fixes
      // this order. The final push closes the entry.
      sheet.push(strToU8(`${waiting}</sheetData>${mergedXml}${PAGE}</worksheet>`), true);
      add('xl/styles.xml', stylesOf(formats.texts()));
      const strings = open('xl/sharedStrings.xml');
      // The buffer is used again for the shared texts, which is possible only because the sheet's
      // last text has been pushed.
      waiting = `${DECLARATION}<sst ${MAIN}>`;
      await inSteps(
        texts.texts(),
        (text) => {
          waiting += `<si><t xml:space="preserve">${escapeXml(text)}</t></si>`;
          if (waiting.length < PIECE_LENGTH) return;
          strings.push(strToU8(waiting));
          waiting = '';
        },
        steps,
      );
      // Also writes the closing tag when the last step has just emptied the buffer.
      strings.push(strToU8(`${waiting}</sst>`), true);
      // Writes the archive's directory. `ZipDeflate` compresses synchronously, so `packed` is
      // complete when the next line joins it.
      archive.end();
      return joinBytes(packed);
    },
  };
};
