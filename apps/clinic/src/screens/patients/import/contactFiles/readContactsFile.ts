import { pickFile } from '#/device/pickFile';
import { decodeFile } from '#/utils/decodeText';
import type { ContactBatch } from '../ImportedContact';
import { parseCsvStringContent } from './parseCsvStringContent';
import { parseVcfStringContent } from './parseVcfStringContent';

const FORMATS = {
  vcf: { accepted: ['text/vcard', 'text/x-vcard', '.vcf'], parse: parseVcfStringContent },
  csv: { accepted: ['text/csv', 'text/comma-separated-values', '.csv'], parse: parseCsvStringContent },
};

/** The contacts of a file that the user chooses; null when none was chosen. Rejects when it can't be read. */
export const readContactsFile = async (
  format: keyof typeof FORMATS,
  onRead: () => void,
): Promise<ContactBatch | null> => {
  const { accepted, parse } = FORMATS[format];
  const file = await pickFile(accepted);
  if (!file) return null;
  onRead();
  return parse(await decodeFile(file.bytes));
};
