import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './run.mjs';

export const clinic = join(root, 'apps/clinic');

/** Without the server: the application takes only its types. So its new versions are there within seconds. */
const sources = ['apps/clinic', 'packages', 'package-lock.json', 'tools/exportApplication.mjs'];
/** Not sources, but what installing and building put beside them. */
const generated = /^(node_modules|dist-.*|android|ios|\.expo|@powersync|maplibre|uniwind-types\.d\.ts)$/;

export const filesIn = function* (path, ignored) {
  if (!statSync(path).isDirectory()) yield path;
  else for (const name of readdirSync(path).sort()) if (!ignored.test(name)) yield* filesIn(join(path, name), ignored);
};

const settings = () =>
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
    .sort();

/** Changes with every file and setting that goes into a build, and with the scripts that make it. */
export const fingerprint = (...scripts) => {
  const hash = createHash('sha256').update(JSON.stringify(settings()));
  for (const source of [...sources, ...scripts]) {
    for (const file of filesIn(join(root, source), generated))
      hash.update(file.slice(root.length)).update(readFileSync(file));
  }
  return hash.digest('hex');
};

/** One run for several platforms reads the sources once. */
export const exportApplication = (platforms, folder, env = {}, options = []) => {
  const chosen = platforms.flatMap((platform) => ['--platform', platform]);
  return run('npx', ['expo', 'export', ...chosen, '--output-dir', folder, ...options], {
    cwd: clinic,
    isLowPriority: true,
    env: { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1', ...env },
  });
};
