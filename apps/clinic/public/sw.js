/*
 * Keeps the files of the web build, so that the application opens without a network. The clinic's data is not
 * its business: it lies in the database.
 */
const CACHE = 'quorvelane-precache-build';
const FORMER_CACHE = 'quorvelane-build';
const START_PAGE = '/index.html';
/** All files of a build, written when it is made. */
const FILE_LIST = '/build.json';
const START_PAGE_LIMIT_MS = 3000;

const SERVERS_OWN =
  /^\/(analytics|api|apk-updates|auth\/v1|backups|c15t|google-calendar|google-drive|helpdesk|hot-updater|map|objects|outbox|sync|trpc|website|widget)(\/|$)/;
/** The name of any other file changes with its content. */
const KEEPS_ITS_NAME = /^\/(@powersync\/\w+\.js|[^/]+)$/;

/** From a sign-out, which removes everything that is kept, until somebody uses the application again. */
let isStopped = false;
let stoppedAt = 0;

const renew = (path) => new Request(path, { cache: 'no-cache' });

/** A router, a hotel or whoever has the address now may answer with a page of its own, and call that a success. */
const isApplication = async (response) => response.ok && (await response.clone().text()).includes('="/_expo/');

/** The whole file, from the server and from nobody else: what is kept by mistake would stay. */
const load = async (request) => {
  const response = await fetch(request);
  const isPage = response.headers.get('content-type')?.startsWith('text/html');
  if (!response.ok || (isPage && !(await isApplication(response))))
    throw new Error(`Not the server's: ${response.url}`);
  return new Response(await response.blob(), response);
};

/**
 * What a device has kept under the former name isn't loaded anew. It stays there until the build is whole here, too: the
 * worker before this one may still be at work.
 */
const copyFormer = async (cache) => {
  if (!(await caches.has(FORMER_CACHE))) return;
  const former = await caches.open(FORMER_CACHE);
  for (const request of await former.keys()) {
    if (isStopped) return;
    const file = (await cache.match(request)) ? undefined : await former.match(request);
    if (file) await cache.put(request, file);
  }
};

/**
 * Keeps the current build whole. What keeps its name is replaced last and at once: until then the build before
 * opens, with its own files, which stay for the tabs that still show it.
 */
const keepBuild = async () => {
  if (isStopped) return;
  const cache = await caches.open(CACHE);
  await copyFormer(cache);
  const last = (await (await cache.match(FILE_LIST))?.json()) ?? [];
  const current = await (await load(renew(FILE_LIST))).json();
  for (const path of current) {
    if (isStopped) return;
    if (!KEEPS_ITS_NAME.test(path) && !(await cache.match(path))) await cache.put(path, await load(path));
  }
  const replaced = [FILE_LIST, START_PAGE, ...current.filter((path) => KEEPS_ITS_NAME.test(path))];
  const files = await Promise.all(replaced.map((path) => load(renew(path))));
  if (isStopped) return;
  await Promise.all(replaced.map((path, index) => cache.put(path, files[index])));
  await caches.delete(FORMER_CACHE);
  const needed = new Set([...replaced, ...current, ...last]);
  for (const { url } of await cache.keys()) {
    if (!needed.has(new URL(url).pathname)) await cache.delete(url);
  }
};

let keeping = Promise.resolve();
let next;
/** A run that has begun may have met the build before: whoever asks meanwhile gets another one. */
const keepBuildOnce = () => {
  next ??= keeping.then(() => {
    next = undefined;
    // The server went away: the next start tries again.
    keeping = keepBuild().catch(() => {});
    return keeping;
  });
  return next;
};

/**
 * Whether the last start page was the server's: its other files are then asked for there, too. A page that was
 * opened before this worker took over had it from the server.
 */
let isServersBuild = true;

/** The server's page when it answers in time, else the one that is kept. */
const startPage = async (event) => {
  const kept = await caches.match(START_PAGE);
  const limit = new AbortController();
  const timer = kept && setTimeout(() => limit.abort(), START_PAGE_LIMIT_MS);
  try {
    const response = await fetch(renew(START_PAGE), { signal: limit.signal });
    const isOurs = await isApplication(response);
    clearTimeout(timer);
    isServersBuild = isOurs || !kept;
    if (isOurs) event.waitUntil(keepBuildOnce());
    return isServersBuild ? response : kept;
  } catch (error) {
    if (!kept) throw error;
    isServersBuild = false;
    return kept;
  }
};

const builtFile = async (request, path) => {
  const kept = await caches.match(path);
  if (!kept) return fetch(request);
  return isServersBuild && KEEPS_ITS_NAME.test(path) ? fetch(request).catch(() => kept) : kept;
};

self.addEventListener('install', (event) => {
  self.skipWaiting();
  event.waitUntil(keepBuildOnce());
});
self.addEventListener('message', (event) => {
  if (event.data === 'stop') {
    isStopped = true;
    stoppedAt = Date.now();
    event.waitUntil(keeping.then(() => event.ports[0].postMessage('stopped')));
    return;
  }
  // A page hears of its registration only once a build is kept, or has failed to be: often because of the sign-out.
  if (isStopped && event.data.askedAt <= stoppedAt) return;
  isStopped = false;
  event.waitUntil(keepBuildOnce());
});
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin || SERVERS_OWN.test(pathname)) return;
  event.respondWith(request.mode === 'navigate' ? startPage(event) : builtFile(request, pathname));
});
