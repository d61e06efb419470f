/*
 * Runs the project's static checks side by side: format and lint, types per folder, import rules
 * and the lock file. Each is a named function that fails by throwing, and the results are gathered
 * for a caller or, when started directly, turned into an exit code.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { install } from './install.mjs';
import { explain, root, run } from './run.mjs';

const lockFileNamesNoHost = async () => {
  // Without any such entry match gives null, and the check passes.
  const hosts = readFileSync(join(root, 'package-lock.json'), 'utf8').match(/"resolved": "https?:[^"]*/g);
  // Carries the first address as output, which the report prefers to the message.
  if (hosts) throw Object.assign(new Error('The lock file names download addresses'), { output: hosts[0] });
};

const typed = [
  'apps/clinic',
  'apps/server',
  'packages/domain',
  'packages/phone',
  'packages/prayer-times',
  'packages/reminder-messages',
  'packages/superadmin-db',
  'e2e',
];
const runBeside = (...args) => run('npx', args, { isLowPriority: true });
/**
 * Returns a function, so that nothing starts before the checks are run.
 */
const types = (folder) => () => runBeside('tsc', '--noEmit', '-p', folder);

const checks = {
  'format and lint': () => runBeside('biome', 'ci', '--colors=off', '--max-diagnostics=50', '.'),
  ...Object.fromEntries(typed.map((folder) => [`types of ${folder}`, types(folder)])),
  'imports and walls': () => runBeside('depcruise', 'apps/clinic/src', 'apps/server/src', 'packages', 'e2e'),
  'lock file': lockFileNamesNoHost,
};

/** Runs all checks at once; gives the number of those that passed and failed, and what was wrong. */
export const check = async () => {
  const failures = [];
  // Each check catches its own error, so one failure does not keep the others from being reported.
  await Promise.all(
    Object.entries(checks).map(async ([name, work]) => {
      try {
        await work();
        console.log(`✓ ${name}`);
      } catch (error) {
        const reason = (error.output ?? error.message).trimEnd();
        failures.push({ name, reason });
        console.log(`✗ ${name}\n${reason}\n`);
      }
    }),
  );
  return { passed: Object.keys(checks).length - failures.length, failed: failures.length, failures };
};

// True only when Node was started with this script; an import runs nothing.
if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  try {
    await install();
  } catch (error) {
    explain(error);
  }
  const { failed } = await check();
  process.exit(failed > 0 ? 1 : 0);
}
