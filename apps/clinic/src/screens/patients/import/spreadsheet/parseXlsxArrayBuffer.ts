import type { ImportedContact } from '../ImportedContact';
import { namesPatients, type ParseOptions, parseXlsxRows } from './parseXlsxRows';
import { readWorkbook } from './readWorkbook';

type Options = ParseOptions & {
  /** Called with the name of the sheet that was read, where others seem to hold patients too. */
  onOthersLeftOut?: (name: string) => void;
};

/**
 * The contacts of the first sheet that has any: some workbooks begin with a cover. Others may be copies of it, or
 * the appointments of the same patients.
 */
export const parseXlsxArrayBuffer = async (
  bytes: Uint8Array,
  { onOthersLeftOut, ...options }: Options = {},
): Promise<ImportedContact[]> => {
  const sheets = await readWorkbook(bytes);
  for (const [index, { name, rows }] of sheets.entries()) {
    const contacts = await parseXlsxRows(rows, options);
    if (contacts.length === 0) continue;
    if (sheets.slice(index + 1).some((other) => namesPatients(other.rows))) onOthersLeftOut?.(name);
    return contacts;
  }
  return [];
};
