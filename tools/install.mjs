import { existsSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { canRun, root, run, step } from './run.mjs';

const [major, minor] = process.versions.node.split('.').map(Number);
/** The oldest minor version of each major one that the build tools support; all newer major ones do. */
const OLDEST = { 20: 19, 22: 13, 24: 3 };

const packages = join(root, 'node_modules');
/** npm writes this file at the end of every installation. */
const installed = join(packages, '.package-lock.json');

const isCurrent = () =>
  existsSync(installed) && statSync(installed).mtimeMs >= statSync(join(root, 'package-lock.json')).mtimeMs;

/** Installs the packages when there are none, or older ones than the lock file names. */
export const install = async () => {
  if (major <= 24 && !(minor >= OLDEST[major])) {
    throw new Error(`Node 20.19, 22.13, or 24.3 and newer is needed; this is ${process.versions.node}.`);
  }
  if (isCurrent()) return;
  const missing = [];
  if (!(await canRun('python3'))) missing.push('Python 3');
  if (!(await canRun('make'))) missing.push('make');
  if (!(await canRun('c++'))) missing.push('a C++ compiler');
  if (missing.length > 0) throw new Error(`Install ${missing.join(', ')} first, then run this again.`);
  const options = ['--no-audit', '--no-fund', '--ignore-scripts'];
  if (!existsSync(installed)) {
    return step('Installing packages (some minutes, once)', () => run('npm', ['ci', ...options]), packages);
  }
  // Without that file npm looks at what is really there, and keeps it: this takes seconds.
  rmSync(installed);
  await step('Bringing packages up to date', () => run('npm', ['install', '--no-save', ...options]), packages);
};

/**
 * An engine works only with the major version of Node for which it was compiled, and if that wasn't broken off. In a
 * process of its own: half an engine ends it.
 */
const canOpenDatabase = () => canRun(process.execPath, '-e', "new (require('better-sqlite3'))(':memory:')");

/**
 * Compiles the local server's database engine, which its package does when it is installed. That takes as long as all
 * the rest, and only what starts a server has to wait for it.
 */
export const compileDatabase = async () => {
  if (await canOpenDatabase()) return;
  const compile = () => run('npm', ['rebuild', 'better-sqlite3']);
  await step('Compiling the database engine (once)', compile, join(packages, 'better-sqlite3'));
};
