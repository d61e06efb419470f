/*
 * Prepares what the benchmarks need and then runs them in a child process: dependencies, a
 * browser, the web build and the compiled database, a second build with source maps, and a large
 * demo clinic if there is none yet. These steps come first because the measurements work on their
 * results. Arguments of the command are passed on to the measurements.
 */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { buildWeb } from './buildWeb.mjs';
import { exportApplication } from './exportApplication.mjs';
import { findBrowser } from './findBrowser.mjs';
import { compileDatabase, install } from './install.mjs';
import { explain, root, step } from './run.mjs';

/** The folder of a large clinic, made at the first run. */
const DATA_DIR = resolve(process.env.DATA_DIR ?? join(root, 'data/large'));

const run = (args, env = {}) => {
  const { status } = spawnSync(process.execPath, args, {
    cwd: root,
    env: { ...process.env, DATA_DIR, ...env },
    stdio: 'inherit',
  });
  // `status` is null when a signal ended the child, which then counts as a failure with code 1.
  if (status !== 0) process.exit(status ?? 1);
};

try {
  await install();
  const browser = await findBrowser('Chromium');
  await Promise.all([buildWeb(), compileDatabase()]);
  await step('Building it once more, to know whose scripts are whose', () =>
    exportApplication(['web'], 'dist-maps', { EXPO_PUBLIC_START_ENV: 'build-time' }, ['--source-maps']),
  );
  if (!existsSync(join(DATA_DIR, 'quorvelane.db')))
    run(['tools/serverCommand.mjs', 'src/demo/seed.ts', '--size', 'large']);
  // The measurements use the application's own queries, whose imports begin with "#/".
  run(['--import', 'tsx', 'tools/bench/main.ts', ...process.argv.slice(2)], {
    ...browser,
    TSX_TSCONFIG_PATH: join(root, 'tsconfig.base.json'),
  });
} catch (error) {
  explain(error);
}
