import { spawnSync } from 'node:child_process';
import { join, resolve } from 'node:path';
import { compileDatabase, install } from './install.mjs';
import { explain, root } from './run.mjs';

/*
 * Runs one of the server's scripts on its data: `node tools/serverCommand.mjs src/demo/seed.ts --size large`
 */

try {
  await install();
  await compileDatabase();
} catch (error) {
  explain(error);
}

const { status } = spawnSync(process.execPath, ['--import', 'tsx', ...process.argv.slice(2)], {
  cwd: join(root, 'apps/server'),
  env: { ...process.env, DATA_DIR: resolve(process.env.DATA_DIR ?? join(root, 'data')) },
  stdio: 'inherit',
});
process.exit(status ?? 1);
