import type { ImportedContact } from '../ImportedContact';
import { type ParseOptions, parseXlsxRows } from './parseXlsxRows';
import { readWorkbook } from './readWorkbook';

/** The contacts of the first sheet that has any: some workbooks begin with a cover. */
export const parseXlsxArrayBuffer = async (bytes: Uint8Array, options?: ParseOptions): Promise<ImportedContact[]> => {
  for (const rows of await readWorkbook(bytes)) {
    const contacts = await parseXlsxRows(rows, options);
    if (contacts.length > 0) return contacts;
  }
  return [];
};
