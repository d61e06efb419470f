import { spawn } from 'node:child_process';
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

/** Says what is going on, and at its end how long it took; several steps may run at once. */
export const step = async (words, work) => {
  const startedAt = performance.now();
  console.log(`${words} …`);
  try {
    const result = await work();
    console.log(`${words}: ${((performance.now() - startedAt) / 1000).toFixed(1)} s`);
    return result;
  } catch (error) {
    console.log(`${words}: failed`);
    throw error;
  }
};

/** Ends the process with what a person can do about it, and no stack. */
export const explain = (error) => {
  if (error.output) console.error(error.output.trimEnd());
  console.error(`\n${error.message}`);
  process.exit(1);
};
