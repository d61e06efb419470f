import type { CellObject, WorkBook } from '@e965/xlsx';
import { DAY_MS } from '@quorvelane/domain/durations';
import { unzipSync } from 'fflate';
import { yieldToScreen } from '#/utils/inSteps';
import { UserFacingError } from '#/utils/UserFacingError';

export type CellValue = string | number | boolean | Date;
/** The cells by column. The array has a hole where a cell is empty. */
export type SheetRow = CellValue[];

/** Day 0 of the dates in spreadsheets. */
export const EPOCH_MS = Date.UTC(1899, 11, 30);
/** Old workbooks from a Macintosh count days from 1904. */
const DAYS_TO_1904 = 1462;
const LAST_DAY = 2_958_465;
/** The significant digits of a number in Excel. Further ones are errors of floating point. */
const PRECISION = 15;

/** The first bytes of an .xlsx file, which is a zip archive, and of an .xls file. */
const BEGINNINGS = [
  [0x50, 0x4b],
  [0xd0, 0xcf, 0x11, 0xe0],
];
/** Ten times the list of a large clinic, against files that were made to exhaust the memory (zip bombs). */
const MAX_UNPACKED_LENGTH = 100_000_000;
/** Real lists compress to about a tenth. A much higher ratio is the sign of a zip bomb. */
const MAX_GROWTH = 100;
const HARMLESS_LENGTH = 10_000_000;

const refuseUnsuited = (bytes: Uint8Array) => {
  const [isArchive, isOld] = BEGINNINGS.map((beginning) => beginning.every((byte, index) => bytes[index] === byte));
  if (!isArchive && !isOld) throw new Error('Not a workbook');
  let length = isArchive ? 0 : bytes.length;
  if (isArchive)
    unzipSync(bytes, {
      filter: ({ originalSize }) => {
        length += originalSize;
        return false;
      },
    });
  const longest = Math.min(MAX_UNPACKED_LENGTH, Math.max(HARMLESS_LENGTH, bytes.length * MAX_GROWTH));
  if (length > longest) throw new UserFacingError('الملف أكبر من أن يُقرأ. يمكن تقسيمه إلى ملفات أصغر.');
};

type Formats = { isDate: (format: unknown) => boolean; firstDay: number };

/**
 * The value of a cell, not the text that it shows, which may be "9.6E+11" for a phone number. Undefined for an error.
 */
const toCellValue = ({ t, v, z }: CellObject, { isDate, firstDay }: Formats): CellValue | undefined => {
  if (t === 'e' || v === undefined) return undefined;
  if (typeof v !== 'number') return v;
  if (v >= 0 && v <= LAST_DAY && isDate(z)) return new Date(EPOCH_MS + Math.round((v + firstDay) * DAY_MS));
  const number = Number(v.toPrecision(PRECISION));
  // Excel keeps no zeros in front: the format "00000" shows them.
  return /^0+$/.test(String(z)) && Number.isSafeInteger(number)
    ? String(number).padStart(String(z).length, '0')
    : number;
};

const open = async (bytes: Uint8Array): Promise<[WorkBook, Formats]> => {
  const { read, SSF } = await import('@e965/xlsx');
  // The library blocks the screen while it reads, so the progress is rendered first.
  await yieldToScreen();
  try {
    const book = read(bytes, {
      type: 'array',
      dense: true,
      cellNF: true,
      cellText: false,
      cellHTML: false,
      cellFormula: false,
    });
    const firstDay = book.Workbook?.WBProps?.date1904 ? DAYS_TO_1904 : 0;
    return [book, { isDate: (format) => Boolean(format) && SSF.is_date(String(format)), firstDay }];
  } catch (error) {
    if (/password|encrypt/i.test(String(error)))
      throw new UserFacingError('الملف محميّ بكلمة مرور. يجب حفظه دون كلمة مرور ثم اختياره من جديد.');
    throw error;
  }
};

/** The sheets of a workbook, in their order. */
export const readWorkbook = async (bytes: Uint8Array): Promise<{ name: string; rows: SheetRow[] }[]> => {
  refuseUnsuited(bytes);
  const [{ SheetNames, Sheets }, formats] = await open(bytes);
  return SheetNames.map((name) => {
    // Only cells that exist: the range that the sheet names may be endless.
    const data: readonly (readonly CellObject[] | undefined)[] = Sheets[name]?.['!data'] ?? [];
    const rows = data.flatMap((cells = []) => {
      const row: SheetRow = [];
      cells.forEach((cell, column) => {
        const value = toCellValue(cell, formats);
        if (value !== undefined && value !== '') row[column] = value;
      });
      return row.length > 0 ? [row] : [];
    });
    return { name, rows };
  });
};
