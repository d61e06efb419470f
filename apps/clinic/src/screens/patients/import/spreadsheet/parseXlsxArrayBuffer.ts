import type { ImportedContact } from '../ImportedContact';
import { type ParseOptions, parseXlsxRows } from './parseXlsxRows';
import { openWorkbook } from './workbook/openWorkbook';

/** The contacts of the first sheet that has any: some workbooks begin with a cover. */
export const parseXlsxArrayBuffer = async (bytes: Uint8Array, options?: ParseOptions): Promise<ImportedContact[]> => {
  for (const readRows of await openWorkbook(bytes)) {
    const contacts = await parseXlsxRows(await readRows(), options);
    if (contacts.length > 0) return contacts;
  }
  return [];
};
