import { supportedCpuArchitectures } from 'expo-device';
import { Directory, DownloadTask, File, FileMode, Paths } from 'expo-file-system';
import type { Packages } from './Updates';

/** As much as a phone can hash between two frames. */
const PIECE_BYTES = 16 * 1024;

/** The installer may read this one file. */
const FLAG_GRANT_READ_URI_PERMISSION = 1;

const folder = new Directory(Paths.cache, 'apk-updates');
const fileOf = (name: string) => new File(folder, name);

export const packages: Packages = {
  abis: supportedCpuArchitectures ?? [],
  createFolder: () => folder.create({ intermediates: true, idempotent: true }),
  list: () =>
    folder.exists
      ? folder
          .list()
          .filter((entry) => entry instanceof File)
          .map(({ name }) => name)
      : null,
  size: (name) => {
    const file = fileOf(name);
    return file.exists ? file.size : null;
  },
  remove: (name) => fileOf(name).delete(),
  rename: (name, newName) => fileOf(name).rename(newName),
  read: function* (name) {
    const handle = fileOf(name).open(FileMode.ReadOnly);
    try {
      for (let piece = handle.readBytes(PIECE_BYTES); piece.length > 0; piece = handle.readBytes(PIECE_BYTES))
        yield piece;
    } finally {
      handle.close();
    }
  },
  freeSpace: () => Paths.availableDiskSpace,
  download: async (url, name, offset, onWritten) => {
    const file = fileOf(name);
    const options = { onProgress: ({ bytesWritten }: { bytesWritten: number }) => onWritten(bytesWritten) };
    if (offset === 0) return (await File.createDownloadTask(url, file, options).downloadAsync()) !== null;
    // What a paused task remembers on Android is the byte it has come to.
    const paused = { url, fileUri: file.uri, isDirectory: false, resumeData: String(offset) };
    return (await DownloadTask.fromSavable(paused, options).resumeAsync()) !== null;
  },
  install: async (name) => {
    // Loaded only now: a build without the native part fails here, and not when it starts.
    const { startActivityAsync } = await import('expo-intent-launcher');
    await startActivityAsync('android.intent.action.INSTALL_PACKAGE', {
      data: fileOf(name).contentUri,
      flags: FLAG_GRANT_READ_URI_PERMISSION,
      type: 'application/vnd.android.package-archive',
    });
  },
};
