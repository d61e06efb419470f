import { spawn } from 'node:child_process';
import { join, resolve } from 'node:path';
import { buildWeb, webRoot } from './buildWeb.mjs';
import { compileDatabase, install } from './install.mjs';
import { explain, root } from './run.mjs';

const settings = { ...process.env };
// The server tells its pages this one: with it or without, the build is the same.
delete process.env.EXPO_PUBLIC_SUPPORT_EMAIL;

try {
  await install();
  await Promise.all([buildWeb(), compileDatabase()]);
} catch (error) {
  explain(error);
}

const server = spawn(
  process.execPath,
  ['--import', 'tsx', 'src/main.ts', '--web-root', webRoot, ...process.argv.slice(2)],
  {
    cwd: join(root, 'apps/server'),
    env: { ...settings, DATA_DIR: resolve(process.env.DATA_DIR ?? join(root, 'data')) },
    stdio: 'inherit',
  },
);
// Ctrl+C reaches both processes. This one ends when the server has.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
// Without a code it was ended from outside, as when memory is short.
server.on('exit', (code) => process.exit(code ?? 1));
