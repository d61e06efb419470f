import { createMeter } from './createMeter';
import { openArchive } from './openArchive';
import { readLooks } from './readLooks';
import { readRelations } from './readRelations';
import { readRows } from './readRows';
import { attributeReader, readTags } from './readTags';
import { readTexts } from './readTexts';
import { SpreadsheetError } from './SpreadsheetError';

/** Old workbooks begin so, and new ones with a password. */
const OLD_FORMAT = [0xd0, 0xcf, 0x11, 0xe0];

const idOf = attributeReader('id');
const epochOf = attributeReader('date1904');

/**
 * The sheets of a workbook in their order, each with what reads its rows. All is read in steps, so that the screen goes
 * on: the usual libraries read a workbook in one go, and let a small file fill the memory.
 */
export const openWorkbook = async (bytes: Uint8Array) => {
  if (OLD_FORMAT.every((byte, index) => bytes[index] === byte))
    throw new SpreadsheetError(
      'الملف محميّ بكلمة مرور أو محفوظ بصيغة Excel قديمة. احفظه بصيغة XLSX دون كلمة مرور ثم اختره من جديد.',
    );
  const archive = openArchive(bytes);
  const path = (await readRelations(archive, '')).findPath('officeDocument');
  if (!path) throw new Error('Not a workbook');
  const { relations, findPath } = await readRelations(archive, path);

  let is1904 = false;
  const sheets: string[] = [];
  await archive.readText(
    path,
    readTags((name, attributes) => {
      if (name === 'workbookPr') is1904 = /^(1|true)$/.test(epochOf(attributes) ?? '');
      const sheet = name === 'sheet' && relations.get(idOf(attributes));
      // Others hold nothing but a chart.
      if (sheet && sheet.type === 'worksheet') sheets.push(sheet.path);
    }),
  );
  const measure = createMeter();
  const texts = await readTexts(archive, findPath('sharedStrings') ?? '', measure);
  const looks = await readLooks(archive, findPath('styles') ?? '');
  return sheets.map((sheet) => () => readRows(archive, sheet, { texts, looks, is1904 }, measure));
};
