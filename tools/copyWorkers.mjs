import { copyFileSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { clinic } from './exportApplication.mjs';
import { root, run } from './run.mjs';

/** Our workers, each with PowerSync's storage driver that it imports. The drivers' file names end with a hash. */
const WORKERS = {
  'databaseWorker.js': 'OPFSCoopSyncVFS',
  'src/device/database/chromiumStorage/checkpointWorker.js': 'OPFSWriteAheadVFS',
};

/** Puts the database engine's files where pages can load them, and our workers beside them. */
const copyEngine = async () => {
  const folder = join(clinic, 'public/@powersync');
  rmSync(folder, { recursive: true, force: true });
  await run('npx', ['powersync-web', 'copy-assets', '-o', 'public'], { cwd: clinic });
  await run(process.execPath, ['src/device/database/chromiumStorage/buildStorage.mjs', folder], { cwd: clinic });
  for (const [path, driver] of Object.entries(WORKERS)) {
    const storage = readdirSync(folder).find((file) => file.startsWith(`${driver}-`) && file.endsWith('.js'));
    const worker = readFileSync(join(clinic, path), 'utf8');
    writeFileSync(join(folder, basename(path)), worker.replace(`${driver}.js`, storage));
  }
  for (const part of ['GatheredFile.js', 'MemoryFile.js', 'answerInTime.js']) {
    copyFileSync(join(clinic, 'src/device/database', part), join(folder, part));
  }
  const engine = join(folder, 'worker.js');
  const inTime =
    "import { answerInTime } from './answerInTime.js';\nself.fetch = answerInTime(self.fetch.bind(self));\n";
  writeFileSync(engine, inTime + readFileSync(engine, 'utf8'));
};

/** The map starts its worker by this address. With the version in it, browsers never use a cached one of another. */
const copyMapWorker = () => {
  const folder = join(clinic, 'public/maplibre');
  const library = join(root, 'node_modules/maplibre-gl');
  const { version } = JSON.parse(readFileSync(join(library, 'package.json'), 'utf8'));
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder);
  copyFileSync(join(library, 'dist/maplibre-gl-worker.mjs'), join(folder, `worker-${version}.mjs`));
};

/** What pages load by its address, and no bundle holds. */
export const copyWorkers = async () => {
  await copyEngine();
  copyMapWorker();
};
