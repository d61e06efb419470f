import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { canRun, root, run, step } from './run.mjs';

const [major, minor] = process.versions.node.split('.').map(Number);

/** npm writes this file at the end of every installation. */
const installed = join(root, 'node_modules/.package-lock.json');

const isCurrent = () =>
  existsSync(installed) && statSync(installed).mtimeMs >= statSync(join(root, 'package-lock.json')).mtimeMs;

/** Installs the packages when there are none, or older ones than the lock file names. */
export const install = async () => {
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Node 20.19 or newer is needed; this is ${process.versions.node}.`);
  }
  if (isCurrent()) return;
  // The database of the local server is compiled here.
  const missing = [];
  if (!(await canRun('python3'))) missing.push('Python 3');
  if (!(await canRun('make'))) missing.push('make');
  if (!(await canRun('c++'))) missing.push('a C++ compiler');
  if (missing.length > 0) throw new Error(`Install ${missing.join(', ')} first, then run this again.`);
  await step('Installing packages (some minutes, once)', () => run('npm', ['ci', '--no-audit', '--no-fund']));
};
