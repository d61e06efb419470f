import { Directory, File, FileMode } from 'expo-file-system';
import { Platform } from 'react-native';
import { yieldToScreen } from '#/utils/inSteps';
import { aboveLayers } from '../systemSheets';
import type { Downloads, SaveFile } from './SaveFile';

export type { Downloads, NewFile, SaveFile } from './SaveFile';

const CHUNK_BYTES = 524_288;

const pickDirectory = async () => {
  try {
    return await aboveLayers(() => Directory.pickDirectoryAsync());
  } catch (error) {
    if (/cancel/i.test(String(error))) return null;
    throw error;
  }
};

/** As iPhones name a second copy themselves. They refuse a name that is taken; Android finds a free one by itself. */
const freeName = (directory: Directory, fileName: string) => {
  const ending = /\.[^.]*$/.exec(fileName)?.[0] ?? '';
  const name = fileName.slice(0, fileName.length - ending.length);
  let free = fileName;
  for (let copy = 2; new File(directory, free).exists; copy++) free = `${name} ${copy}${ending}`;
  return free;
};

/** Asks for a folder each time. */
export const saveFile: SaveFile = async (data, fileName, mimeType) => {
  const directory = await pickDirectory();
  if (!directory) return false;
  // Android adds the ending that belongs to the type, and knows no types with parameters.
  const [type = mimeType] = mimeType.split(';');
  const isContentUri = directory.uri.startsWith('content:');
  const file = directory.createFile(
    isContentUri ? fileName.replace(/\.[^.]*$/, '') : freeName(directory, fileName),
    type,
  );
  file.write(data);
  return true;
};

/** In pieces: a whole film has no room in the memory, and the screen goes on between them. */
const copyInto = async (target: File, address: string) => {
  const source = new File(address).open(FileMode.ReadOnly);
  try {
    const copy = target.open(FileMode.WriteOnly);
    try {
      for (let bytes = source.readBytes(CHUNK_BYTES); bytes.length > 0; bytes = source.readBytes(CHUNK_BYTES)) {
        copy.writeBytes(bytes);
        await yieldToScreen();
      }
    } finally {
      copy.close();
    }
  } finally {
    source.close();
  }
};

/** An iPhone lets nobody write into a chosen folder after a restart. Its share sheet saves files as well. */
export const downloads: Downloads =
  Platform.OS === 'android'
    ? {
        kind: 'folder',
        choose: async () => (await pickDirectory())?.uri ?? null,
        // Unlike a name without its ending, this one keeps it where Android knows none for the type, as with 3D models.
        createFile: (folder, fileName, mimeType) => {
          const file = new Directory(folder).createFile(fileName, mimeType);
          return { fill: (address) => copyInto(file, address), remove: () => file.delete() };
        },
      }
    : 'unsupported';
