/*
 * What is different in our storage driver for Chromium: the places of `@journeyapps/wa-sqlite` that the build replaces.
 * With the package's own driver, the first download of a large clinic takes three times as long, and meanwhile a save
 * waits for up to ten seconds.
 *
 * Each `from` must be there exactly once. A pair stands for all from its first text to its second.
 */

/** @typedef {{ why: string, from: string | [string, string], to: string }} Change */

/** @type {Record<string, Change[]>} */
export const CHANGES = {
  'OPFSWriteAheadVFS.js': [
    {
      why: 'Our own parts.',
      from: 'import { WriteAhead } from "./WriteAhead.js";',
      to: `import { WriteAhead } from "./WriteAhead.js";
import { GatheredFile, LogFile, MemoryFile } from '#parts';`,
    },
    {
      why: 'Later: opening the database would wait for another process at each folder that closed tabs have left.',
      from: 'for await (const name of dirHandle.keys()) {',
      to: `const folder = dirHandle;
      const clearAway = async () => {
      for await (const name of folder.keys()) {`,
    },
    {
      why: 'As above.',
      from: 'await dirHandle.removeEntry(name, { recursive: true });',
      to: 'await folder.removeEntry(name, { recursive: true });',
    },
    {
      why: 'As above.',
      from: '// Create our session directory.',
      to: `};
      setTimeout(() => clearAway().catch(() => {}), 5000);
`,
    },
    {
      why: `All at once, for the same reason. SQLite notes in them what it would undo, in pieces of 1 kB. Where a full disk
        has no room for them, they stay in memory: without them, the database doesn't open.`,
      from: [
        'dirHandle = await dirHandle.getDirectoryHandle(dirName, { create: true });',
        'this.unboundTempFiles.add(accessHandle);\n      }',
      ],
      to: `await Promise.all(Array.from({ length: this.options.nTmpFiles }, async (_, i) => {
        let file = new MemoryFile();
        try {
          const ownFolder = await dirHandle.getDirectoryHandle(dirName, { create: true });
          const fileHandle = await ownFolder.getFileHandle(String(i), { create: true });
          const accessHandle = await fileHandle.createSyncAccessHandle();
          finalizationRegistry.register(this, () => accessHandle.close());
          file = accessHandle;
        } catch {}
        this.unboundTempFiles.add(new GatheredFile(file));
      }));`,
    },
    {
      why: 'What a failed save would undo never reached the database. SQLite looked for it at each read, and failed.',
      from: 'file.writeAhead.rejoin();\n\n',
      to: `file.writeAhead.rejoin();
        const journal = this.mapPathToFile.get(file.zName + '-journal');
        if (journal) this.#deleteTemporaryFile(journal);

`,
    },
    {
      why: 'The two logs answer for each other.',
      from: 'return { accessHandle, waHandles };',
      to: 'return { accessHandle, waHandles: LogFile.pair(waHandles) };',
    },
  ],
  'WriteAhead.js': [
    {
      why: 'Our own parts.',
      from: "import { Lock } from './Lock.js';",
      to: `import { Lock } from './Lock.js';
import { addWords, lendPage, LoggedPages } from '#parts';`,
    },
    {
      why: 'A power cut may leave the end of a long save alone. After enough others, it would seem to follow them.',
      from: 'this.#advanceTxId({ readToCurrent: true });\n  }\n\n  rejoin() {',
      to: `this.#advanceTxId({ readToCurrent: true });
    if (this.#activeHandle.getSize() > this.#activeOffset) this.#activeHandle.truncate(this.#activeOffset);
  }

  rejoin() {`,
    },
    {
      why: 'A save that failed at its end stayed: the next reads would have seen it.',
      from: 'this.#isolationState = null;\n\n',
      to: 'this.#isolationState = null;\n    if (this.#txInProgress) this.#abortTx();\n\n',
    },
    {
      why: 'The pages of a save, in less memory. The overlay has the last save with each page, not the page.',
      from: 'id: 0, // placeholder\n      pages: new Map()',
      to: 'id: 0, // placeholder\n      pages: new LoggedPages()',
    },
    {
      why: 'As above.',
      from: 'id: this.#txId + 1,\n      pages: new Map()',
      to: 'id: this.#txId + 1,\n      pages: new LoggedPages()',
    },
    { why: 'As above.', from: '?? this.#waOverlay.get(offset);', to: '?? this.#waOverlay.get(offset)?.get(offset);' },
    {
      why: 'As above.',
      from: 'for (const [offset, pageEntry] of tx.pages) {\n      this.#waOverlay.set(offset, pageEntry);',
      to: 'for (const offset of tx.pages.keys()) {\n      this.#waOverlay.set(offset, tx.pages);',
    },
    {
      why: 'As above.',
      from: 'for (const [offset, pageEntry] of tx.pages.entries()) {',
      to: 'for (const offset of tx.pages.keys()) {',
    },
    { why: 'As above.', from: 'if (overlayEntry === pageEntry) {', to: 'if (overlayEntry === tx.pages) {' },
    {
      why: 'Tabs that an earlier version still runs in expect a `Map`.',
      from: "const payload = { type: 'tx', tx };",
      to: "const payload = { type: 'tx', tx: { ...tx, pages: tx.pages.toMap() } };",
    },
    {
      why: 'As above.',
      from: 'const tx = event.data.tx;',
      to: 'const tx = { ...event.data.tx, pages: LoggedPages.from(event.data.tx.pages) };',
    },
    {
      why: 'The log copies each page at once. Only the first one is kept, and needs memory of its own.',
      from: 'this.#writePage(offset, data.slice());',
      to: 'this.#writePage(offset, offset === 0 ? data.slice() : data.subarray());',
    },
    {
      why: 'Whoever asks for a page copies it at once.',
      from: 'const pageData = new Uint8Array(pageEntry.pageSize);',
      to: 'const pageData = lendPage(pageEntry.pageSize);',
    },
    {
      why: 'As above.',
      from: 'payloadData = new Uint8Array(payloadSize);',
      to: 'payloadData = lendPage(payloadSize);',
    },
    {
      why: 'On a full disk, the old log goes on.',
      from: 'if (walFilePageCount >= nPageThreshold) {',
      to: `if (walFilePageCount >= nPageThreshold && this.#activeHandle.hasRoomToEnd(tx.waOffsetEnd)) {`,
    },
    {
      why: 'On a full disk, the log is moved into the database after a later save.',
      from: 'this.checkpoint({ isPassive: true });',
      to: 'this.checkpoint({ isPassive: true }).catch(() => {});',
    },
    {
      why: 'A save that could not be stored is none: SQLite would add to it what undoes it.',
      from: 'this.#commitTx(changeFile);',
      to: `const before = [this.#activeOffset, this.#txId];
    try {
      this.#commitTx(changeFile);
    } catch (error) {
      [this.#activeOffset, this.#txId] = before;
      this.#abortTx();
      throw error;
    }`,
    },
    {
      why: 'This took ten times as long in properties and unsigned numbers, which are not added as integers.',
      from: ['for (let i = 0; i < words.length; i += 2) {', '>>> 0;\n    }'],
      to: 'addWords(this, words);',
    },
  ],
};
