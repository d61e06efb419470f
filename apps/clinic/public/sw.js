/*
 * Keeps the files of the web build, so that the application opens without a network. The clinic's data is not its
 * business: it lies in the database.
 *
 * A browser stops its worker whenever it likes, a network ends halfway, a disk is full. So the worker notes in its
 * cache what it must know later, and a newer build takes over with one single write: that of its start page, when all
 * the rest is there. Until then the build before opens, with its own files.
 */
const CACHE = 'quorvelane-precache-build';
const FORMER_CACHE = 'quorvelane-build';
const START_PAGE = '/index.html';
/** All files of a build with their sizes, written when it is made. */
const FILE_LIST = '/build.json';
/** Which build the server has: all that a check without news asks for. */
const VERSION = '/version.json';
const START_PAGE_LIMIT_MS = 3000;
const START_SCRIPT_LIMIT_MS = 10_000;
/** How long the kept build opens without asking the server, after the line was too bad for a newer one. */
const BAD_LINE_PAUSE_MS = 60_000;
const VERSION_LIMIT_MS = 20_000;
const PROGRESS_PAUSE_MS = 200;

/** Notes. The first is there while the user wants nothing to be kept; the other names the build that a page shows. */
const SWITCHED_OFF = '/sw.js?off';
const SHOWN_BY = '/sw.js?page=';

const SERVERS_OWN =
  /^\/(analytics|api|apk-updates|auth\/v1|backups|c15t|google-calendar|google-drive|helpdesk|hot-updater|map|objects|outbox|sync|trpc|version\.json|website|widget)(\/|$)/;
/** The name of any other file changes with its content. */
const KEEPS_ITS_NAME = /^\/(@powersync\/\w+\.js|[^/]+)$/;

/** From a sign-out, which removes everything that is kept, until somebody uses the application again. */
let isStopped = false;
let stoppedAt = 0;

const renew = (path, options) => new Request(path, { cache: 'no-cache', ...options });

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

const loadVersion = async () => {
  const limit = new AbortController();
  setTimeout(() => limit.abort(), VERSION_LIMIT_MS);
  const version = await (await load(renew(VERSION, { signal: limit.signal }))).json();
  if (!version.buildId) throw new Error('Names no build');
  return version;
};

const read = async (key) => (await caches.match(key))?.text();

/** Where a file of a build is kept. */
const keyOf = (path, buildId) => (KEEPS_ITS_NAME.test(path) ? `${path}?${buildId}` : path);

const addressOf = (key) => new URL(key, self.location.origin).href;

const buildIn = (page = '') => /name="quorvelane-build" content="([^"]+)"/.exec(page)?.[1];
/** The build that opens without the server. One from before builds had names is undefined, too. */
const keptBuild = async () => buildIn(await read(START_PAGE));

const openPages = () => self.clients.matchAll({ type: 'window', includeUncontrolled: true });

const answer = (page, type, payload) => page.postMessage({ type, payload });

/** Also to pages that were opened before there was a worker: they wait for the first build that is kept. */
const tellProgress = async (payload) => {
  for (const page of await openPages()) answer(page, 'INSTALL_PROGRESS', payload);
};

/**
 * What a device has kept under the former name isn't loaded anew. It stays there until the build is whole here, too:
 * the worker before this one may still be at work.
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

/** Removes what belongs neither to these builds nor to one that a page still shows: it has scripts yet to load. */
const tidy = async (cache, builds) => {
  const pages = (await openPages()).filter(({ url }) => !SERVERS_OWN.test(new URL(url).pathname));
  const notes = pages.map(({ id }) => SHOWN_BY + id);
  const shown = await Promise.all(notes.map(read));
  // A page that has not said yet what it shows may need any of them.
  if (shown.includes(undefined)) return;
  const needed = new Set([START_PAGE, SWITCHED_OFF, ...notes]);
  for (const buildId of new Set([...builds, ...shown])) {
    const files = JSON.parse((await read(keyOf(FILE_LIST, buildId))) ?? '{}');
    for (const path of [FILE_LIST, VERSION, ...Object.keys(files)]) needed.add(keyOf(path, buildId));
  }
  const addresses = new Set([...needed].map(addressOf));
  for (const request of await cache.keys()) if (!addresses.has(request.url)) await cache.delete(request);
};

/** Stores what a build still lacks here. */
const store = async (cache, version) => {
  const { buildId } = version;
  const list = (await cache.match(keyOf(FILE_LIST, buildId))) ?? (await load(renew(FILE_LIST)));
  const sizes = await list.clone().json();
  const kept = new Set((await cache.keys()).map(({ url }) => url));
  const missing = Object.keys(sizes).filter((path) => !kept.has(addressOf(keyOf(path, buildId))));
  const formerPage = await read(START_PAGE);
  if (missing.length === 0 && buildIn(formerPage) === buildId) {
    // With the same build, the server may tell its page something else, as whom people ask for help.
    if (buildIn(newPage) === buildId && newPage !== formerPage) {
      await cache.put(START_PAGE, new Response(newPage, await cache.match(START_PAGE)));
    }
    return;
  }

  const totalBytes = missing.reduce((sum, path) => sum + sizes[path], 0);
  let loadedBytes = 0;
  let toldAt = 0;
  const goOn = async () => {
    if (isStopped || (await cache.match(SWITCHED_OFF))) throw new Error('Nobody wants it any more');
    if (Date.now() - toldAt < PROGRESS_PAUSE_MS) return;
    toldAt = Date.now();
    await tellProgress({ state: 'in_progress', loadedBytes, totalBytes });
  };
  try {
    for (const path of missing.filter((path) => !KEEPS_ITS_NAME.test(path))) {
      await goOn();
      await cache.put(path, await load(path));
      loadedBytes += sizes[path];
    }
    const named = missing.filter((path) => KEEPS_ITS_NAME.test(path));
    const files = await Promise.all(named.map((path) => load(renew(path))));
    // Asked for last: if it still is this build's, so was all that came before it.
    const startPage = await load(renew(START_PAGE));
    if (buildIn(await startPage.clone().text()) !== buildId) throw new Error('The server has another build by now');
    await goOn();
    await Promise.all(named.map((path, index) => cache.put(keyOf(path, buildId), files[index])));
    await cache.put(keyOf(VERSION, buildId), new Response(JSON.stringify({ ...version, isFirst: !formerPage })));
    await cache.put(keyOf(FILE_LIST, buildId), list);
    await cache.put(START_PAGE, startPage);
    await tellProgress({ state: 'done', loadedBytes: totalBytes, totalBytes });
  } catch (error) {
    await tellProgress({ state: 'error', loadedBytes, totalBytes });
    throw error;
  }
};

/** Keeps the server's build whole, if the user wants that, and gives its version. */
const keepBuild = async () => {
  if (isStopped) throw new Error('Nobody is signed in');
  const cache = await caches.open(CACHE);
  if (await cache.match(SWITCHED_OFF)) {
    await cache.delete(START_PAGE);
    await tidy(cache, []);
    return loadVersion();
  }
  await copyFormer(cache);
  const former = await keptBuild();
  const version = await loadVersion();
  try {
    await store(cache, version);
  } catch (error) {
    // The clinic's data needs the room more than half a build.
    if (error.name === 'QuotaExceededError' && former) await tidy(cache, [former]);
    // Nor is anybody told of a build that came on a full disk: a page that is reloaded there may not open its data
    // again.
    throw error;
  }
  await caches.delete(FORMER_CACHE);
  // A page may just be opening with the build before.
  await tidy(cache, [former, version.buildId]);
  return version;
};

let keeping = Promise.resolve();
let next;
/**
 * Gives the server's version, or undefined when it can't be had whole: the next start tries again. A run that has begun
 * may have met the build before: whoever asks meanwhile gets another one.
 */
const keepBuildOnce = () => {
  next ??= keeping.then(() => {
    next = undefined;
    // A worker that is being installed and the one before it would clear away each other's half builds.
    keeping = navigator.locks.request(CACHE, keepBuild).catch(() => undefined);
    return keeping;
  });
  return next;
};

/**
 * Whether the last start page was the server's: its other files are then asked for there, too. A page that was
 * opened before this worker took over had it from the server.
 */
let isServersBuild = true;
/**
 * The server's page, if it was the last to open and another one is kept. It stays white without the scripts it names.
 */
let newPage = '';
let badLineAt = 0;

/** The server's page when it answers in time, else the one that is kept. */
const startPage = async (event) => {
  newPage = '';
  const kept = await caches.match(START_PAGE);
  if (kept && Date.now() - badLineAt < BAD_LINE_PAUSE_MS) {
    isServersBuild = false;
    return kept;
  }
  const limit = new AbortController();
  const timer = kept && setTimeout(() => limit.abort(), START_PAGE_LIMIT_MS);
  try {
    const response = await fetch(renew(START_PAGE, { signal: limit.signal }));
    const isOurs = await isApplication(response);
    clearTimeout(timer);
    isServersBuild = isOurs || !kept;
    if (isOurs && kept) newPage = await response.clone().text();
    if (isOurs) event.waitUntil(keepBuildOnce());
    return isServersBuild ? response : kept;
  } catch (error) {
    if (!kept) throw error;
    isServersBuild = false;
    return kept;
  }
};

/** Where the line is cut or takes forever, the page begins again with the build that is kept. */
const startScript = async (path) => {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), START_SCRIPT_LIMIT_MS);
  try {
    return await load(new Request(path, { signal: limit.signal }));
  } catch {
    badLineAt = Date.now();
    return new Response('location.reload()', { headers: { 'content-type': 'text/javascript' } });
  } finally {
    clearTimeout(timer);
  }
};

const builtFile = async (request, path) => {
  const hasOthers = KEEPS_ITS_NAME.test(path);
  // What was kept before builds had names lies under its plain path.
  const kept = (hasOthers && (await caches.match(keyOf(path, await keptBuild())))) || (await caches.match(path));
  if (!kept) return newPage.includes(`src="${path}"`) ? startScript(path) : fetch(request);
  return isServersBuild && hasOthers ? fetch(request).catch(() => kept) : kept;
};

/** Registered under another address for each channel. All channels and cohorts have one build so far. */
const isOtherChannel = () => {
  const { active } = self.registration;
  return active && active.scriptURL !== self.location.href;
};

self.addEventListener('install', (event) => {
  self.skipWaiting();
  const install = async () => {
    // Without the channel's build, the device stays with the channel that it has.
    if (!(await keepBuildOnce()) && isOtherChannel()) throw new Error('The build of this channel could not be kept');
  };
  event.waitUntil(install());
});
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

/** Leaves nothing behind after a sign-out. */
const note = async (key, text = '') => {
  if (!isStopped) await (await caches.open(CACHE)).put(key, new Response(text));
};

/** The kept build, if it came after the one that a page shows. */
const newerThan = async (shown) => {
  const kept = await keptBuild();
  return kept !== shown && (await caches.match(keyOf(FILE_LIST, shown))) ? kept : undefined;
};

/** What pages say and ask, by the type of the message. */
const answers = {
  APP_READY: ({ buildId }, { id }) => note(SHOWN_BY + id, buildId),
  OFFLINE_MODE_DISABLED: async () => {
    await note(SWITCHED_OFF);
    await keepBuildOnce();
  },
  OFFLINE_MODE_ENABLED: async () => {
    const isOff = await caches.match(SWITCHED_OFF);
    if (isOff && (await (await caches.open(CACHE)).delete(SWITCHED_OFF))) await keepBuildOnce();
  },
  CHECK_FOR_UPDATES: async ({ requestId }, page) => {
    const version = await keepBuildOnce();
    if (requestId) answer(page, 'CHECK_COMPLETE', { requestId, ok: Boolean(version), ...version });
  },
  GET_VERSION_STATE: async (_, page) => {
    const buildId = await keptBuild();
    const version = JSON.parse((buildId && (await read(keyOf(VERSION, buildId)))) || '{}');
    answer(page, 'VERSION_STATE', {
      buildId: null,
      capabilities: [],
      isFirst: false,
      ...version,
      isOfflineReady: Boolean(buildId),
    });
  },
  /** The next page that is opened shows the newest build anyway: it only has to be whole. */
  ACTIVATE_LATEST_VERSION: async (_, page) => {
    const buildId = (await newerThan(await read(SHOWN_BY + page.id))) ?? (await keepBuildOnce())?.buildId;
    if (buildId) answer(page, 'VERSION_ACTIVATED', { buildId });
  },
  SKIP_WAITING: (message, page) => {
    self.skipWaiting();
    return answers.ACTIVATE_LATEST_VERSION(message, page);
  },
};

self.addEventListener('message', (event) => {
  const { data } = event;
  if (data === 'stop') {
    isStopped = true;
    stoppedAt = Date.now();
    event.waitUntil(keeping.then(() => event.ports[0].postMessage('stopped')));
    return;
  }
  if (data.type) {
    event.waitUntil(answers[data.type]?.(data, event.source));
    return;
  }
  // A page hears of its registration only once a build is kept, or has failed to be: often because of the sign-out.
  if (isStopped && data.askedAt <= stoppedAt) return;
  isStopped = false;
  // A page that was loaded past the worker, by Ctrl+F5, would never hear of a newer build.
  event.waitUntil(self.clients.claim());
  event.waitUntil(keepBuildOnce());
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin || SERVERS_OWN.test(pathname)) return;
  event.respondWith(request.mode === 'navigate' ? startPage(event) : builtFile(request, pathname));
});
