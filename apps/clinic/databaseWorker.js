/*
 * The engine's worker for browsers that open a file for one tab at a time. The build puts it beside the engine's own
 * files. When a tab is closed, the engine expects its files to be free and its last write to be finished: neither is
 * sure.
 */
import { GatheredFile } from './GatheredFile.js';
import { MemoryFile } from './MemoryFile.js';
import './worker.js';
import { OPFSCoopSyncVFS } from './OPFSCoopSyncVFS.js';

const PAUSE_MS = 20;
/** As long as a busy computer may need to clear away a closed tab. */
const PATIENCE_MS = 10_000;

const { createSyncAccessHandle } = FileSystemFileHandle.prototype;
/**
 * Waits until the file is free. Only the tab that holds the database's lock opens its files, so another that still has
 * one open was closed. The engine opens three at once and gives all up when one fails: any that opened later would stay
 * open, and shut out all tabs.
 */
FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
  const deadline = Date.now() + PATIENCE_MS;
  for (;;) {
    try {
      return new GatheredFile(await createSyncAccessHandle.call(this), this.name.endsWith('-journal'));
    } catch (error) {
      if (Date.now() > deadline) throw error;
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
  }
};

const { getDirectoryHandle } = FileSystemDirectoryHandle.prototype;
const inMemory = { createSyncAccessHandle: async () => new MemoryFile() };
/**
 * The engine has a folder only for its temporary files. Where a full disk has no room for them, they stay in memory:
 * without them, no database opens.
 */
FileSystemDirectoryHandle.prototype.getDirectoryHandle = async function (name, options) {
  const folder = await getDirectoryHandle.call(this, name, options).catch(() => {});
  return {
    getFileHandle: async (file, create) => folder?.getFileHandle(file, create).catch(() => inMemory) ?? inMemory,
  };
};

const { removeEntry } = FileSystemDirectoryHandle.prototype;
/** The engine removes only what closed tabs have left. What is not free yet can wait for the next start. */
FileSystemDirectoryHandle.prototype.removeEntry = function (name, options) {
  return removeEntry.call(this, name, options).catch(() => {});
};

const { jAccess } = OPFSCoopSyncVFS.prototype;
/**
 * A tab that is closed in the middle of a write leaves a journal, by which the next one undoes it. The engine looks for
 * one only when it opens the database: a tab that was open before would keep half of the write.
 */
OPFSCoopSyncVFS.prototype.jAccess = function (name, flags, result) {
  const { pathname } = new URL(name, 'file://');
  if (this.persistentFiles.get(pathname)?.accessHandle?.getSize()) this.accessiblePaths.add(pathname);
  return jAccess.call(this, name, flags, result);
};
