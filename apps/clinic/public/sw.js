/*
 * Keeps the files of the web build, so that the application opens without a network. The clinic's data is not
 * its business: it lies in the database.
 */
const CACHE = 'quorvelane-build';
const START_PAGE = '/index.html';
/** All files of a build, written when it is made. */
const FILE_LIST = '/build.json';
const START_PAGE_LIMIT_MS = 3000;

const read = async (response) => (response?.ok ? response.json() : []);

const fetchAnew = async (path) => {
  const response = await fetch(path, { cache: 'no-cache' });
  if (!response.ok) throw new Error(`${path}: ${response.status}`);
  return response;
};

/**
 * Keeps the current build whole. Its start page comes last: until then the one before opens, with its own files,
 * which stay for the tabs that still show it.
 */
const keepBuild = async () => {
  const cache = await caches.open(CACHE);
  const [page, list] = await Promise.all([fetchAnew(START_PAGE), fetchAnew(FILE_LIST)]);
  const [current, last] = await Promise.all([read(list.clone()), read(await cache.match(FILE_LIST))]);
  for (const path of current) {
    if (!(await cache.match(path))) await cache.put(path, await fetchAnew(path));
  }
  await cache.put(FILE_LIST, list);
  await cache.put(START_PAGE, page);
  const needed = new Set([START_PAGE, FILE_LIST, ...current, ...last]);
  for (const { url } of await cache.keys()) {
    if (!needed.has(new URL(url).pathname)) await cache.delete(url);
  }
};

let keeping;
const keepBuildOnce = () => {
  keeping ??= keepBuild()
    .catch(() => {})
    .finally(() => {
      keeping = undefined;
    });
  return keeping;
};

/** The server's page when it answers in time, else the one that is kept. */
const startPage = async (event) => {
  const kept = await caches.match(START_PAGE);
  const current = fetch(START_PAGE, { cache: 'no-cache' }).then((response) => {
    if (response.ok) event.waitUntil(keepBuildOnce());
    return response.ok || !kept ? response : kept;
  });
  if (!kept) return current;
  const limit = new Promise((resolve) => setTimeout(resolve, START_PAGE_LIMIT_MS, kept));
  return Promise.race([current.catch(() => kept), limit]);
};

self.addEventListener('install', (event) => {
  self.skipWaiting();
  event.waitUntil(keepBuildOnce());
});
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin) return;
  if (request.mode === 'navigate') {
    if (pathname !== '/outbox') event.respondWith(startPage(event));
  } else if (/^\/(_expo|assets|@powersync)\/|^\/icon\.svg$/.test(pathname)) {
    event.respondWith(caches.match(pathname).then((kept) => kept ?? fetch(request)));
  }
});
