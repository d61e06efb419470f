import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { clinic, exportApplication, fingerprint } from './exportApplication.mjs';
import { root, run, step } from './run.mjs';

const SYSTEMS = ['android', 'ios'];
const FOLDER = 'dist-phones';
const STAMP = '.sources';
const COMPILERS = { linux: 'linux64-bin', darwin: 'osx-bin', win32: 'win64-bin' };

/** The server's address in the bundles, where nothing answers: journeys lead the requests to their own server. */
const SERVER_PLACEHOLDER = 'http://localhost:3998';

/** The script that a phone of this system runs. */
export const bundleOf = (system) => {
  const folder = join(clinic, FOLDER, '_expo/static/js', system);
  const script = existsSync(folder) && readdirSync(folder).find((name) => name.endsWith('.js'));
  if (!script) throw new Error('Build the bundles for phones first: npm test -- journeys');
  return join(folder, script);
};

/** Tries whether Hermes, the phones' engine, can compile the bundle; the result is thrown away. */
const compile = async (system) => {
  const compiler = join(root, 'node_modules/hermes-compiler/hermesc', COMPILERS[process.platform], 'hermesc');
  const compiled = join(tmpdir(), `quorvelane-${process.pid}-${system}.hbc`);
  try {
    await run(compiler, ['-emit-binary', '-O0', '-w', '-out', compiled, bundleOf(system)], { isLowPriority: true });
  } finally {
    rmSync(compiled, { force: true });
  }
};

export const buildPhones = async () => {
  const current = fingerprint('tools/buildPhones.mjs');
  const folder = join(clinic, FOLDER);
  const stamp = join(folder, STAMP);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === current) return;
  await step('Building the bundles for Android and iPhones', async () => {
    rmSync(folder, { recursive: true, force: true });
    const env = { EXPO_PUBLIC_SERVER: SERVER_PLACEHOLDER };
    // Node runs plain scripts, too, and their full names say where something failed.
    await exportApplication(SYSTEMS, FOLDER, env, ['--no-bytecode', '--no-minify']);
    await Promise.all(SYSTEMS.map(compile));
    writeFileSync(stamp, current);
  });
};
