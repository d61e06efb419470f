/*
 * Moves the write-ahead log into the database (a checkpoint) beside the connection that writes. The build puts it
 * beside the engine's own files. The first message is the database's name, the second ends it.
 */
import { LogFile, WriteAhead } from './OPFSWriteAheadVFS.js';

const begin = async (name) => {
  const folder = await navigator.storage.getDirectory();
  const [database, ...logs] = await Promise.all(
    [name, `${name}-wa0`, `${name}-wa1`].map(async (file) =>
      (await folder.getFileHandle(file)).createSyncAccessHandle({ mode: 'readwrite-unsafe' }),
    ),
  );
  // From now on it hears of each write, and makes a checkpoint once a log is full.
  const writeAhead = new WriteAhead(name, database, LogFile.pair(logs));
  await writeAhead.ready();
  self.onmessage = () =>
    // Ended in the middle of a checkpoint, it would leave a log that nobody empties.
    navigator.locks.request(`${name}#ckpt`, () => {
      writeAhead.close();
      self.close();
    });
  self.postMessage('ready');
};

self.onmessage = ({ data: name }) => {
  begin(name).catch((error) => {
    // The page hears only of errors that are thrown outside of a promise.
    setTimeout(() => {
      throw error;
    });
  });
};
