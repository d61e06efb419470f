import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { build } from 'vite';
import { CHANGES } from './changes.mjs';

const pathTo = (name) => fileURLToPath(new URL(name, import.meta.url));

/** @param {string} source @param {import('./changes.mjs').Change} change */
const applyChange = (source, { from, to }) => {
  const [first, last = ''] = [from].flat();
  const start = source.indexOf(first);
  const end = source.indexOf(last, start + first.length) + last.length;
  if (start < 0 || end < last.length || source.includes(first, start + 1)) {
    throw new Error(`@journeyapps/wa-sqlite has no such place, or several. See "Raise a package" in CONTRIBUTING.md:
${first}`);
  }
  return source.slice(0, start) + to + source.slice(end);
};

/** @type {import('vite').Plugin} */
const changePackage = {
  name: 'change-package',
  enforce: 'pre',
  resolveId: (id) => (id === '#parts' ? pathTo('parts.js') : undefined),
  transform: (source, id) => {
    const changes = id.includes('/wa-sqlite/src/examples/') && CHANGES[basename(id)];
    return changes ? { code: changes.reduce(applyChange, source), map: null } : undefined;
  },
};

/** The package's driver with our changes, as one script. */
export const buildStorage = async () => {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [changePackage],
    build: { write: false, lib: { entry: pathTo('OPFSWriteAheadVFS.js'), formats: ['es'] } },
  });
  return [result].flat()[0].output[0].code;
};

/** Puts our driver into this folder, and has the engine's worker there use it. */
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
