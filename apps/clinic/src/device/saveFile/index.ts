import { Directory } from 'expo-file-system';
import type { SaveFile } from './SaveFile';

export type { SaveFile } from './SaveFile';

const pickDirectory = async () => {
  try {
    return await Directory.pickDirectoryAsync();
  } catch (error) {
    if (/cancel/i.test(String(error))) return null;
    throw error;
  }
};

/** Asks for a folder each time. */
export const saveFile: SaveFile = async (data, fileName, mimeType) => {
  const directory = await pickDirectory();
  if (!directory) return false;
  // Android adds the ending that belongs to the type, and knows no types with parameters.
  const [type = mimeType] = mimeType.split(';');
  const isContentUri = directory.uri.startsWith('content:');
  const file = directory.createFile(isContentUri ? fileName.replace(/\.[^.]*$/, '') : fileName, type);
  file.write(data);
  return true;
};
