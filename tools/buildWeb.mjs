import { existsSync, linkSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { copyWorkers } from './copyWorkers.mjs';
import { clinic, exportApplication, filesIn, fingerprint } from './exportApplication.mjs';
import { packFiles } from './packFiles.mjs';
import { root, step } from './run.mjs';

export const webRoot = join(clinic, 'dist-web');
const NEXT = 'dist-web-next';
const STAMP = '.sources';
/** When each file of former builds was replaced. */
const FORMER = '.former.json';
const WEEK_MS = 7 * 24 * 60 * 60 * 1000;
/** Some twenty builds: a developer may make more than that in a week. */
const FORMER_LIMIT_BYTES = 300_000_000;

/**
 * The files that the service worker caches, with their sizes: all that the application may load, but those of the map
 * and of the operators' console, which need a network anyway.
 */
const listFiles = (folder) => {
  const others =
    /\.map$|maplibre|\/console-\w+\.js$|^\/(index\.html|sw\.js|metadata\.json|build\.json|version\.json|\.sources)$/;
  const files = [...filesIn(folder, /^$/)].map((file) => [file.slice(folder.length), statSync(file).size]);
  return Object.fromEntries(files.filter(([path]) => !others.test(path)));
};

const capabilities = async () => {
  // Only known once the packages are installed.
  const { tsImport } = await import('tsx/esm/api');
  const source = pathToFileURL(join(root, 'packages/domain/src/clientCapabilities.ts')).href;
  return Object.keys((await tsImport(source, import.meta.url)).CLIENT_CAPABILITIES);
};

/** Writes the build's id into the page, and, with what the build can, into `version.json`, which open pages read. */
const nameBuild = async (folder, buildId) => {
  const startPage = join(folder, 'index.html');
  const page = readFileSync(startPage, 'utf8');
  const named = page.replace('name="quorvelane-build" content=""', `name="quorvelane-build" content="${buildId}"`);
  if (named === page) throw new Error('The start page has no place for the name of its build');
  writeFileSync(startPage, named);
  writeFileSync(join(folder, 'version.json'), JSON.stringify({ buildId, capabilities: await capabilities() }));
};

/** The file of which another one is a packed copy, else its own name. */
const unpackedName = (path) => path.replace(/\.(br|gz)$/, '');

/** Keeps former builds' files for a week: pages that were open before the new build still load scripts of theirs. */
export const keepFormerFiles = (last, next, now = Date.now()) => {
  const record = join(last, FORMER);
  const replacedAt = existsSync(record) ? JSON.parse(readFileSync(record, 'utf8')) : {};
  const former = [...(existsSync(last) ? filesIn(last, /^\./) : [])]
    .map((file) => file.slice(last.length))
    .map((path) => ({ path, since: replacedAt[path] ?? now, size: statSync(join(last, path)).size }))
    .filter(({ path, since }) => !existsSync(join(next, unpackedName(path))) && now - since <= WEEK_MS)
    .sort((one, other) => other.since - one.since);
  const kept = {};
  let room = FORMER_LIMIT_BYTES;
  for (const { path, since, size } of former) {
    room -= size;
    if (room < 0) break;
    mkdirSync(dirname(join(next, path)), { recursive: true });
    linkSync(join(last, path), join(next, path));
    kept[path] = since;
  }
  writeFileSync(join(next, FORMER), JSON.stringify(kept));
};

/** Builds the web application for the local server, unless the last build is of the same sources. */
export const buildWeb = async () => {
  const current = fingerprint('tools/buildWeb.mjs', 'tools/copyWorkers.mjs', 'tools/packFiles.mjs');
  const last = join(webRoot, STAMP);
  if (existsSync(last) && readFileSync(last, 'utf8') === current) return;
  const build = async () => {
    await copyWorkers();
    await exportApplication(['web'], NEXT, {
      EXPO_PUBLIC_START_ENV: 'build-time',
      EXPO_PUBLIC_HIDE_HOME: process.env.EXPO_PUBLIC_HIDE_HOME ?? 'false',
    });
    const next = join(clinic, NEXT);
    writeFileSync(join(next, 'build.json'), JSON.stringify(listFiles(next)));
    await nameBuild(next, current.slice(0, 16));
    await packFiles([...filesIn(next, /^$/)]);
    keepFormerFiles(webRoot, next);
    writeFileSync(join(next, STAMP), current);
    // The finished build takes the folder's place at once: a running server never serves half of one.
    rmSync(webRoot, { recursive: true, force: true });
    renameSync(next, webRoot);
  };
  await step('Building the web application', build, clinic);
};
