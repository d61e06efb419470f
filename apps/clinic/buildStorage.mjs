import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { build } from 'vite';

const require = createRequire(import.meta.url);
const importFrom = (name, file) =>
  `import { ${name} } from ${JSON.stringify(fileURLToPath(new URL(file, import.meta.url)))};\n`;

/** What the engine's write-ahead log does for every page, and what it does here instead. */
const LOG_PATCHES = [
  ['export class WriteAhead {', 'export class WriteAhead {\n  #memory = new PageMemory();'],
  // Copying each page to memory of its own took ten times as long as writing it. The engine keeps only the first page.
  [
    'const waOffset = this.#writePage(offset, data.slice());',
    'const waOffset = this.#writePage(offset, offset === 0 ? data.slice() : data.subarray());',
  ],
  // Each page and each header was a write of its own. Now a save is one, or one for each MB.
  [
    `this.#activeHandle.write(headerView, { at: this.#txInProgress.waOffsetEnd }) +
      this.#activeHandle.write(pageData, {
        at: this.#txInProgress.waOffsetEnd + FRAME_HEADER_SIZE,
      });`,
    'this.#memory.add(this.#activeHandle, this.#txInProgress.waOffsetEnd, headerView, pageData);',
  ],
  [
    `const bytesWritten = this.#activeHandle.write(headerView, {
      at: this.#txInProgress.waOffsetEnd,
    });`,
    `const bytesWritten = this.#memory.add(this.#activeHandle, this.#txInProgress.waOffsetEnd, headerView);
    try {
      this.#memory.store(this.#activeHandle);
    } catch (error) {
      this.#abortTx();
      throw error;
    }`,
  ],
  [
    'const accessHandle = this.#waHandles[pageEntry.waSalt1 & 1];',
    `const accessHandle = this.#waHandles[pageEntry.waSalt1 & 1];
    const unstored = accessHandle === this.#activeHandle && this.#memory.find(pageEntry.waOffset, pageEntry.pageSize);
    if (unstored) return unstored;`,
  ],
  [
    `#abortTx() {
    this.#txInProgress = null;`,
    `#abortTx() {
    this.#txInProgress = null;
    this.#memory.drop();`,
  ],
  // A save that failed at its end stayed: the next reads would have seen it.
  [
    `this.#isolationState = null;

    // Resume backstop after isolation.`,
    `this.#isolationState = null;
    if (this.#txInProgress) this.#abortTx();

    // Resume backstop after isolation.`,
  ],
  // Pages that are read, by queries or for a checkpoint, are copied elsewhere at once.
  ['const pageData = new Uint8Array(pageEntry.pageSize);', 'const pageData = this.#memory.lend(pageEntry.pageSize);'],
  ['payloadData = new Uint8Array(payloadSize);', 'payloadData = this.#memory.lend(payloadSize);'],
  // An object for each page took much memory.
  ['id: 0, // placeholder\n      pages: new Map(),', 'id: 0, // placeholder\n      pages: new LoggedPages(),'],
  ['id: this.#txId + 1,\n      pages: new Map(),', 'id: this.#txId + 1,\n      pages: new LoggedPages(),'],
  ['?? this.#waOverlay.get(offset);', '?? this.#waOverlay.get(offset)?.get(offset);'],
  [
    `for (const [offset, pageEntry] of tx.pages) {
      this.#waOverlay.set(offset, pageEntry);`,
    `for (const offset of tx.pages.keys()) {
      this.#waOverlay.set(offset, tx.pages);`,
  ],
  ['for (const [offset, pageEntry] of tx.pages.entries()) {', 'for (const offset of tx.pages.keys()) {'],
  ['if (overlayEntry === pageEntry) {', 'if (overlayEntry === tx.pages) {'],
  ["const payload = { type: 'tx', tx };", "const payload = { type: 'tx', tx: { ...tx, pages: tx.pages.toMap() } };"],
  ['const tx = event.data.tx;', 'const tx = { ...event.data.tx, pages: LoggedPages.from(event.data.tx.pages) };'],
  // The checksum took ten times as long in properties and unsigned numbers, which aren't added as integers.
  [
    `for (let i = 0; i < words.length; i += 2) {
      this.s0 = (this.s0 + words[i] + this.s1) >>> 0;
      this.s1 = (this.s1 + words[i + 1] + this.s0) >>> 0;
    }`,
    `const integers = new Int32Array(words.buffer, words.byteOffset, words.length);
    let s0 = this.s0 | 0;
    let s1 = this.s1 | 0;
    for (let i = 0; i < integers.length; i += 2) {
      s0 = (((s0 + integers[i]) | 0) + s1) | 0;
      s1 = (((s1 + integers[i + 1]) | 0) + s0) | 0;
    }
    this.s0 = s0 >>> 0;
    this.s1 = s1 >>> 0;`,
  ],
];

/** What the driver does before it opens a database: for each of these steps it waits for another process. */
const DRIVER_PATCHES = [
  // `checkpointWorker.js` imports this class from the driver.
  ['import { WriteAhead } from', 'export { WriteAhead } from "./WriteAhead.js";\nimport { WriteAhead } from'],
  // What closed tabs have left is cleared away later.
  [
    `      // @ts-ignore
      for await (const name of dirHandle.keys()) {`,
    `      const sessions = dirHandle;
      const clearAway = async () => {
      for await (const name of sessions.keys()) {`,
  ],
  ['await dirHandle.removeEntry(name, { recursive: true });', 'await sessions.removeEntry(name, { recursive: true });'],
  [
    `      }

      // Create our session directory.`,
    `      }
      };
      setTimeout(() => clearAway().catch(() => {}), 5000);

      // Create our session directory.`,
  ],
  // What a failed save would have undone never reached the database. The engine looked for it at each read, and failed.
  [
    'file.writeAhead.rejoin();\n\n        // Release any locks.',
    `file.writeAhead.rejoin();
        const journal = this.mapPathToFile.get(file.zName + '-journal');
        if (journal) this.#deleteTemporaryFile(journal);

        // Release any locks.`,
  ],
  // Six files were made one after the other. In them the engine notes what it would undo, in pieces of 1 kB.
  [
    'for (let i = 0; i < this.options.nTmpFiles; i++) {',
    'await Promise.all(Array.from({ length: this.options.nTmpFiles }, async (_, i) => {',
  ],
  [
    `        this.unboundTempFiles.add(accessHandle);
      }`,
    `        this.unboundTempFiles.add(new GatheredFile(accessHandle));
      }));`,
  ],
];

const patch = (source, patches) => {
  let code = source;
  for (const [original, faster] of patches) {
    if (code.split(original).length !== 2) {
      throw new Error(`The database engine has changed. See in buildStorage.mjs what became of:\n${original}`);
    }
    code = code.replace(original, () => faster);
  }
  return code;
};

const transform = (code, id) => {
  if (id.endsWith('/OPFSWriteAheadVFS.js')) {
    return importFrom('GatheredFile', './src/device/database/GatheredFile.js') + patch(code, DRIVER_PATCHES);
  }
  if (id.endsWith('/WriteAhead.js')) {
    const ours = importFrom('PageMemory', './PageMemory.js') + importFrom('LoggedPages', './LoggedPages.js');
    return ours + patch(code, LOG_PATCHES);
  }
};

/**
 * The engine's driver for the storage of Chromium, made faster. Without the patches, the first download of a large
 * clinic takes three times as long, and meanwhile a save waits for up to ten seconds.
 */
export const buildStorage = async () => {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [{ name: 'patch', transform }],
    build: {
      write: false,
      lib: { entry: require.resolve('@journeyapps/wa-sqlite/src/examples/OPFSWriteAheadVFS.js'), formats: ['es'] },
    },
  });
  return [result].flat()[0].output[0].code;
};

/** Puts the faster driver into this folder, and has the engine's worker there use it. */
const replaceStorage = async (folder) => {
  const code = await buildStorage();
  const name = readdirSync(folder).find((file) => /^OPFSWriteAheadVFS.*\.js$/.test(file));
  // Browsers cache a file for as long as its name stays.
  const newName = `OPFSWriteAheadVFS-${createHash('md5').update(code).digest('hex').slice(0, 8)}.js`;
  writeFileSync(join(folder, newName), code);
  const worker = join(folder, 'worker.js');
  writeFileSync(worker, readFileSync(worker, 'utf8').replaceAll(name, newName));
  for (const old of [name, `${name}.map`]) rmSync(join(folder, old));
};

// This runs as a process of its own, since Vite sets NODE_ENV to "production" for the whole process.
if (import.meta.url === pathToFileURL(process.argv[1]).href) await replaceStorage(process.argv[2]);
