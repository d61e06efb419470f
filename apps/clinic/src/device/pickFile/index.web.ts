/*
 * Serves both ways of picking from the browser's file dialog: one file read whole into memory, or
 * a list of files described by address.
 */
import { chooseFiles } from './chooseFiles';
import { describeFile } from './describeFile';
import { type PickAddresses, type PickFile, refuseTooLong } from './PickFile';

export { describeFile } from './describeFile';
export type { PickAddresses, PickedAddress, PickedFile, PickFile } from './PickFile';

export const pickFile: PickFile = async (accepted) => {
  const [file] = await chooseFiles(accepted);
  if (!file) return null;
  // Checked before reading, so a file over the limit never gets into memory.
  refuseTooLong(file.size);
  return { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) };
};

export const pickAddresses: PickAddresses = async (accepted, options) =>
  (await chooseFiles(accepted, options)).map(describeFile);
