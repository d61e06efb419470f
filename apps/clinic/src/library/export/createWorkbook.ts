import { strToU8, Zip, ZipDeflate } from 'fflate';
import { inSteps, type Steps } from '#/utils/inSteps';
import { joinBytes } from '#/utils/joinBytes';

export type SheetCell = string | { value: number; format?: string } | null;

const MAX_CELL_LENGTH = 32_767;
/** Compressed in chunks of this size, so that no step blocks the screen for long. */
const PIECE_LENGTH = 65_536;
const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n';
const MAIN = 'xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"';
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006';
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** XML has no way to write these: control characters, and halves of a character. */
const UNWRITABLE = /[^\P{Cc}\t\n\r]|[\p{Cs}\ufffe\uffff]/gu;
const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

const escapeXml = (text: string) =>
  text.replaceAll(UNWRITABLE, '').replaceAll(/[&<>"]/g, (character) => ENTITIES[character] ?? character);

const columnName = (index: number): string =>
  (index < 26 ? '' : columnName(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26));

/** The place of each different text in a list, in the order of their first use. */
const createIndex = () => {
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

const FIRST_OWN_FORMAT = 164;

const stylesOf = (formats: readonly string[]) =>
  `<styleSheet ${MAIN}><numFmts count="${formats.length}">${formats
    .map((format, index) => `<numFmt numFmtId="${FIRST_OWN_FORMAT + index}" formatCode="${escapeXml(format)}"/>`)
    .join(
      '',
    )}</numFmts><fonts count="1"><font><sz val="11"/><name val="Calibri"/></font></fonts><fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills><borders count="1"><border/></borders><cellStyleXfs count="1"><xf/></cellStyleXfs><cellXfs count="${formats.length}">${formats
    .map((_, index) => `<xf numFmtId="${index === 0 ? 0 : FIRST_OWN_FORMAT + index}" applyNumberFormat="1"/>`)
    .join(
      '',
    )}</cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>`;

/**
 * Writes a workbook of one right-to-left sheet, row by row. The usual libraries build the whole file at once, and the
 * screen freezes meanwhile.
 */
export const createWorkbook = ({ sheetName, widths }: { sheetName: string; widths: readonly number[] }) => {
  const packed: Uint8Array[] = [];
  const archive = new Zip((error, data) => {
    if (error) throw error;
    packed.push(data);
  });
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
    `<workbook ${MAIN} xmlns:r="${OFFICE}"><bookViews><workbookView/></bookViews><sheets><sheet name="${escapeXml(sheetName)}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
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
  formats.placeOf('General');
  const sheet = open('xl/worksheets/sheet1.xml');
  const columns = widths.map(
    (width, index) => `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`,
  );
  let waiting = `${DECLARATION}<worksheet ${MAIN}><sheetViews><sheetView rightToLeft="1" workbookViewId="0"/></sheetViews><cols>${columns.join('')}</cols><sheetData>`;
  let rowNumber = 0;

  const cellXml = (cell: SheetCell, index: number) => {
    if (cell === null) return '';
    const place = `r="${columnName(index)}${rowNumber}"`;
    if (typeof cell === 'string')
      return `<c ${place} t="s"><v>${texts.placeOf(cell.slice(0, MAX_CELL_LENGTH))}</v></c>`;
    const style = cell.format ? ` s="${formats.placeOf(cell.format)}"` : '';
    return `<c ${place}${style}><v>${cell.value}</v></c>`;
  };

  return {
    addRow: (cells: readonly SheetCell[]) => {
      rowNumber += 1;
      waiting += `<row r="${rowNumber}">${cells.map(cellXml).join('')}</row>`;
      if (waiting.length < PIECE_LENGTH) return;
      sheet.push(strToU8(waiting));
      waiting = '';
    },
    finish: async (steps?: Steps): Promise<Uint8Array> => {
      sheet.push(strToU8(`${waiting}</sheetData></worksheet>`), true);
      add('xl/styles.xml', stylesOf(formats.texts()));
      const strings = open('xl/sharedStrings.xml');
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
      strings.push(strToU8(`${waiting}</sst>`), true);
      archive.end();
      return joinBytes(packed);
    },
  };
};
