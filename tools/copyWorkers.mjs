import { copyFileSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { clinic } from './exportApplication.mjs';
import { root, run } from './run.mjs';

/** Our workers that use the engine's storage drivers, whose files are named after their content. */
const WORKERS = { 'databaseWorker.js': 'OPFSCoopSyncVFS', 'checkpointWorker.js': 'OPFSWriteAheadVFS' };

/** Puts the database engine's files beside the pages, and our workers with them. */
const copyEngine = async () => {
  const folder = join(clinic, 'public/@powersync');
  rmSync(folder, { recursive: true, force: true });
  await run('npx', ['powersync-web', 'copy-assets', '-o', 'public'], { cwd: clinic });
  await run(process.execPath, ['buildStorage.mjs', folder], { cwd: clinic });
  for (const [name, driver] of Object.entries(WORKERS)) {
    const storage = readdirSync(folder).find((file) => file.startsWith(`${driver}-`) && file.endsWith('.js'));
    const worker = readFileSync(join(clinic, name), 'utf8');
    writeFileSync(join(folder, name), worker.replace(`${driver}.js`, storage));
  }
  copyFileSync(join(clinic, 'src/device/database/GatheredFile.js'), join(folder, 'GatheredFile.js'));
};

/** The map starts its worker by this address; the version keeps it from taking another one's. */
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
