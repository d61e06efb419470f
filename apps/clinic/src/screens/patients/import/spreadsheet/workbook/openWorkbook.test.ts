/*
 * Builds tiny workbooks from handwritten XML and checks what openWorkbook makes of them. Most
 * tests go through one packing helper, which fills in the relations, styles and shared texts
 * around a sheet, and then read the rows of the first worksheet. The rest pass bytes that must be
 * refused, or markup that never closes.
 */
import { strToU8, zipSync } from 'fflate';
import { expect, it } from 'vitest';
import { openWorkbook } from './openWorkbook';

const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';

/**
 * The parts differ on purpose in how they are written: a target with a leading slash, attributes
 * in another order and in single quotes, and a sheet stored as "XL\Sheet.xml" but named as
 * "sheet.xml". The chart comes first in the workbook and must be skipped, or the first reader
 * would not be that of the worksheet.
 */
const pack = (sheet: string, { workbook = '', styles = '', texts = '' } = {}) =>
  zipSync({
    '_rels/.rels': strToU8(
      `<Relationships><Relationship Id="a" Type="${OFFICE}/officeDocument" Target="/xl/book.xml"/></Relationships>`,
    ),
    'xl/book.xml': strToU8(
      `<workbook>${workbook}<sheets><sheet name="رسم" r:id="c"/><sheet name="ورقة" r:id="s"/></sheets></workbook>`,
    ),
    'xl/_rels/book.xml.rels': strToU8(
      `<Relationships><Relationship Id="c" Type="${OFFICE}/chartsheet" Target="chart.xml"/><Relationship Target='sheet.xml' Type='${OFFICE}/worksheet' Id='s'/><Relationship Id="f" Type="${OFFICE}/styles" Target="styles.xml"/><Relationship Id="t" Type="${OFFICE}/sharedStrings" Target="texts.xml"/></Relationships>`,
    ),
    'XL\\Sheet.xml': strToU8(sheet),
    'xl/styles.xml': strToU8(`<styleSheet>${styles}</styleSheet>`),
    'xl/texts.xml': strToU8(`<sst>${texts}</sst>`),
  });

const readFirst = async (bytes: Uint8Array) => {
  const [readRows] = await openWorkbook(bytes);
  return readRows?.();
};

const readCells = async (cells: string, parts?: Parameters<typeof pack>[1]) =>
  (await readFirst(pack(`<worksheet><sheetData><row>${cells}</row></sheetData></worksheet>`, parts)))?.[0];

// The empty second text still counts, so index 2 means the third one, whose runs are joined
// without the reading aid in rPh. The error cell adds nothing to the row. Column AB is the 28th,
// hence index 27, with holes before it.
it('reads texts in all the ways that programs write them', async () => {
  const texts =
    '<si><t>أ &amp; ب</t></si><si/><si><r><t>عبد</t></r><r><rPr/><t xml:space="preserve"> الله</t></r><rPh><t>x</t></rPh></si>';
  const cells =
    '<c t="s"><v>0</v></c><c t="s"><v>2</v></c><c t="inlineStr"><is><t>سطر_x000A_آخر&#33;</t></is></c><c t="str"><f>A1</f><v>ناتج</v></c><c t="b"><v>1</v></c><c t="e"><v>#N/A</v></c>';
  expect(await readCells(cells, { texts })).toEqual(['أ & ب', 'عبد الله', 'سطر\nآخر!', 'ناتج', true]);
  expect(await readFirst(pack('<x:worksheet><x:row><x:c r="AB1"><x:v>7</x:v></x:c></x:row></x:worksheet>'))).toEqual([
    Object.assign([], { 27: 7 }),
  ]);
});

// Letters in quotes, in a colour or after a backslash don't make a format a date. Half a day under
// "[h]:mm" is noon on day 0.
it.each([
  ['General', '963933123456', 963933123456],
  ['General', '9.63933123456E11', 963933123456],
  ['General', '0.30000000000000004', 0.3],
  ['00000', '42', '00042'],
  ['#,##0 &quot;days&quot;', '42', 42],
  ['[Red]0 \\d', '42', 42],
  ['m/d/yy', '32937', new Date('1990-03-05')],
  ['[$-2000401]B2dd/mm/yyyy;@', '32937', new Date('1990-03-05')],
  ['yyyy\\-mm\\-dd hh:mm', '32937.999988425923', new Date('1990-03-05T23:59:59Z')],
  ['[h]:mm', '0.5', new Date('1899-12-30T12:00Z')],
])('reads a number in the format %s', async (format, number, expected) => {
  // Style 1 is the second xf within cellXfs, with format 170. If the xf of cellStyleXfs were
  // counted too, 1 would point to format 0.
  const styles = `<numFmts><numFmt numFmtId="170" formatCode="${format}"/></numFmts><cellStyleXfs><xf numFmtId="14"/></cellStyleXfs><cellXfs><xf numFmtId="0"/><xf numFmtId="170"/></cellXfs>`;
  expect(await readCells(`<c s="1"><v>${number}</v></c>`, { styles })).toEqual([expected]);
});

it('counts days from 1904 where the workbook does', async () => {
  // The cell names no style and gets the first one, a date.
  const parts = { workbook: '<workbookPr date1904="1"/>', styles: '<cellXfs><xf numFmtId="14"/></cellXfs>' };
  expect(await readCells('<c><v>31475</v></c>', parts)).toEqual([new Date('1990-03-05')]);
});

// The cut at 700 bytes removes the directory at the end; the other archive unpacks but has no
// relation to a workbook.
it.each([
  ['a table of plain text', 'المريض,الهاتف\r\nسامر,0933123456'],
  ['an empty file', ''],
  ['half a workbook', pack('<row/>').slice(0, 700)],
  ['another archive', zipSync({ 'content.xml': strToU8('<office/>') })],
])('refuses %s', async (_, file) => {
  await expect(openWorkbook(typeof file === 'string' ? strToU8(file) : file)).rejects.toThrow();
});

it('says what to do with an old or protected workbook', async () => {
  const bytes = new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1]);
  await expect(openWorkbook(bytes)).rejects.toThrow('احفظه بصيغة XLSX دون كلمة مرور');
});

// Hundreds of thousands of characters without a proper end: a search that started over at each "<"
// would run into the test's time limit.
it.each(['<a'.repeat(200_000), `<${'a'.repeat(400_000)}<`, `<c ${'r="'.repeat(200_000)}<`, '<c>'.repeat(200_000)])(
  'takes no longer for what only looks like a sheet (%#)',
  async (sheet) => {
    expect(await readFirst(pack(sheet))).toEqual([]);
  },
);
