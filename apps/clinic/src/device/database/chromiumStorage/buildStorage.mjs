import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { build } from 'vite';

const require = createRequire(import.meta.url);

/** The version of `@journeyapps/wa-sqlite` from which `OPFSWriteAheadVFS.js` and `WriteAhead.js` were changed. */
const CHANGED_FROM = '2.0.6';

/** The driver as one script, with what it needs of the package. */
export const buildStorage = async () => {
  const { version } = require('@journeyapps/wa-sqlite/package.json');
  if (version !== CHANGED_FROM) {
    throw new Error(`@journeyapps/wa-sqlite is ${version} now. See "Raise a package" in CONTRIBUTING.md`);
  }
  const result = await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      lib: { entry: fileURLToPath(new URL('OPFSWriteAheadVFS.js', import.meta.url)), formats: ['es'] },
    },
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
