/*
 * Checks reading by a round trip: a sheet library writes a small workbook in memory, and
 * readWorkbook turns the bytes back into values. Further cases hand over bytes that must be
 * refused, each matched by its message.
 */
import { type CellObject, utils, write } from '@e965/xlsx';
import { strToU8, zipSync } from 'fflate';
import { expect, it } from 'vitest';
import { readWorkbook } from './readWorkbook';

const readCell = async (cell: CellObject, WBProps = {}) => {
  const book = utils.book_new(utils.aoa_to_sheet([[cell]]));
  const [sheet] = await readWorkbook(write({ ...book, Workbook: { WBProps } }, { type: 'buffer' }));
  return sheet?.rows[0]?.[0];
};

// Each row gives format, stored number and expected value. Day 32937 after 1899-12-30 is
// 1990-03-05, and the fraction .999988425923 of a day is 23:59:59 once rounded to milliseconds.
it.each([
  ['General', 963933123456, 963933123456],
  ['General', 0.1 + 0.2, 0.3],
  ['00000', 42, '00042'],
  ['#,##0 "days"', 42, 42],
  ['m/d/yy', 32937, new Date('1990-03-05')],
  ['[$-2000401]B2dd/mm/yyyy;@', 32937, new Date('1990-03-05')],
  ['yyyy\\-mm\\-dd hh:mm', 32937.999988425923, new Date('1990-03-05T23:59:59Z')],
])('reads a number in the format %s', async (z, v, expected) => {
  expect(await readCell({ t: 'n', v, z })).toEqual(expected);
});

// 31475 + 1462 days gives 32937, the same date as above.
it('counts days from 1904 where the workbook does', async () => {
  expect(await readCell({ t: 'n', v: 31475, z: 'm/d/yy' }, { date1904: true })).toEqual(new Date('1990-03-05'));
});

/**
 * Half of it still begins like a zip archive, so the refusal comes from unpacking.
 */
const workbook: Uint8Array = write(utils.book_new(utils.aoa_to_sheet([['المريض']])), { type: 'buffer' });
it.each([
  ['a table of plain text', strToU8('المريض,الهاتف\r\nسامر,0933123456'), 'Not a workbook'],
  ['an empty file', new Uint8Array(), 'Not a workbook'],
  ['half a workbook', workbook.slice(0, workbook.length / 2), 'invalid zip data'],
  ['another archive', zipSync({ 'content.txt': strToU8('x') }), 'Unsupported ZIP file'],
  ['what would fill the memory', zipSync({ 'xl/a.xml': new Uint8Array(10_000_001) }), 'الملف أكبر من أن يُقرأ'],
])('refuses %s', async (_, file, reason) => {
  await expect(readWorkbook(file)).rejects.toThrow(reason);
});
