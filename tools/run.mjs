import { spawn } from 'node:child_process';
import { statSync } from 'node:fs';
import { setPriority } from 'node:os';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

const LOW_PRIORITY = 10;

/**
 * Runs a command to its end; its output is shown only when it fails, unless `show` is set. `isLowPriority` lets other
 * processes go first.
 */
export const run = (command, args, { cwd = root, env = {}, show = false, isLowPriority = false } = {}) =>
  new Promise((resolve, reject) => {
    const child = spawn(command, args, {
      cwd,
      env: { ...process.env, ...env },
      stdio: ['ignore', show ? 'inherit' : 'pipe', show ? 'inherit' : 'pipe'],
    });
    if (isLowPriority && child.pid) setPriority(child.pid, LOW_PRIORITY);
    let output = '';
    for (const stream of [child.stdout, child.stderr]) {
      stream?.on('data', (chunk) => {
        output += chunk;
      });
    }
    child.on('error', reject);
    child.on('close', (code) => {
      if (code === 0) resolve(output);
      else reject(Object.assign(new Error(`"${[command, ...args].join(' ')}" failed`), { output }));
    });
  });

export const canRun = (command, ...args) =>
  run(command, args.length > 0 ? args : ['--version']).then(
    () => true,
    () => false,
  );

/** What root has made belongs to the owner of the checkout, too: a clinic's server makes it anew as that user. */
const leaveToOwner = async (path) => {
  const { uid, gid } = statSync(root);
  if (process.getuid?.() === 0 && uid !== 0) await canRun('chown', '-R', `${uid}:${gid}`, path);
};

/**
 * Says what is going on, and at its end how long it took; several steps may run at once. `folder` is where it leaves
 * files for later.
 */
export const step = async (words, work, folder) => {
  const startedAt = performance.now();
  console.log(`${words} …`);
  try {
    const result = await work();
    console.log(`${words}: ${((performance.now() - startedAt) / 1000).toFixed(1)} s`);
    return result;
  } catch (error) {
    console.log(`${words}: failed`);
    throw error;
  } finally {
    if (folder) await leaveToOwner(folder);
  }
};

/** Ends the process with what a person can do about it, and no stack. */
export const explain = (error) => {
  if (error.output) console.error(error.output.trimEnd());
  console.error(`\n${error.message}`);
  process.exit(1);
};
