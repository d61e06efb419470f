import { spawn } from 'node:child_process';
import { get } from 'node:http';
import { join, resolve } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout } from 'node:timers/promises';
import { copyWorkers } from './copyWorkers.mjs';
import { clinic } from './exportApplication.mjs';
import { compileDatabase, install } from './install.mjs';
import { explain, root, step } from './run.mjs';

/*
 * For work on the application: Metro serves it from the sources, and brings what is saved into the open pages. The
 * local server restarts when its sources change.
 */

const { PORT = '3000', METRO_PORT = '8081' } = process.env;
const server = `http://localhost:${PORT}`;
const application = `http://localhost:${METRO_PORT}`;

const endpoints = {
  EXPO_PUBLIC_SERVER: server,
  EXPO_PUBLIC_APP_BASE_URL: application,
  EXPO_PUBLIC_ORIGIN: application,
  EXPO_PUBLIC_HIDE_HOME: process.env.EXPO_PUBLIC_HIDE_HOME ?? 'false',
};

const children = [];
const end = (code) => {
  for (const child of children) child.kill();
  process.exitCode = code;
};

/** Starts a process. When one of them ends, so do the others. */
const start = (command, args, options) => {
  const child = spawn(command, args, { stdio: ['ignore', 'inherit', 'inherit'], ...options });
  children.push(child);
  child.on('exit', (code) => end(code ?? 0));
};
// Ctrl+C reaches the children, too, and is no failure.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0));

const startMetro = () =>
  start(process.execPath, [join(root, 'node_modules/expo/bin/cli'), 'start', '--localhost', '--port', METRO_PORT], {
    cwd: clinic,
    env: {
      ...process.env,
      ...endpoints,
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      // Asks nothing, and fetches no tools.
      EXPO_UNSTABLE_HEADLESS: '1',
      // With one script for all screens, each is there at once, and a change is looked for only once.
      EXPO_NO_METRO_LAZY: '1',
    },
  });

/** Waits for an answer however long it takes, which `fetch` doesn't. */
const read = (path) =>
  new Promise((resolve, reject) => {
    get(`${application}${path}`, (response) => text(response).then(resolve, reject)).on('error', reject);
  });

/**
 * The first bundle takes some minutes, in which an open page would stay white; later ones take seconds. Where the
 * sources are faulty, Metro says so here and in the page, until they are mended.
 */
const bundle = async () => {
  while (process.exitCode === undefined) {
    const page = await read('/').catch(() => '');
    const script = /<script src="([^"]+)"/.exec(page)?.[1];
    if (script) return read(script.replaceAll('&amp;', '&')).catch(() => undefined);
    await setTimeout(200);
  }
};

try {
  await install();
  await Promise.all([compileDatabase(), copyWorkers()]);
} catch (error) {
  explain(error);
}
startMetro();
await step('Bundling the application', bundle);
if (process.exitCode === undefined)
  // Node's own watching loses sight of files that an editor replaces.
  start(
    process.execPath,
    [join(root, 'node_modules/tsx/dist/cli.mjs'), 'watch', '--clear-screen=false', 'src/main.ts'],
    {
      cwd: join(root, 'apps/server'),
      env: {
        ...process.env,
        PORT,
        DATA_DIR: resolve(process.env.DATA_DIR ?? join(root, 'data')),
        WEB_ADDRESS: application,
      },
    },
  );
