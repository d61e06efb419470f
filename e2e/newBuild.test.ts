import { mkdirSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type RunningServer, startServer } from '../apps/server/src/startServer.ts';
import { FIRST_LOAD_LIMIT, firstLoadOf } from '../tools/bench/firstLoad.ts';
import { webRoot as applicationRoot } from './support/clinic.ts';
import { browserOptions } from './support/launchBrowser.ts';

const serviceWorker = readFileSync(new URL('../apps/clinic/public/sw.js', import.meta.url), 'utf8');

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-build-'));
const webRoot = join(folder, 'web');
let server: RunningServer;
let browser: Browser;

/** The scripts of the database engine, which have the same names in all builds. */
const ENGINE = ['/@powersync/worker.js', '/@powersync/databaseWorker.js'];

type Message = { type: string; payload: Record<string, unknown> };
declare global {
  interface Window {
    /** What the worker has told the page. */
    heard: Message[];
  }
}

/**
 * The smallest application: its page shows which build its script and its database engine are from, and reports it to
 * the worker. Another script is there for later.
 */
const putBuild = (name: string, builtAt: Date) => {
  const script = `/_expo/page-${name}.js`;
  const kept = {
    [script]: `
      window.heard = [];
      navigator.serviceWorker.onmessage = ({ data }) => heard.push(data);
      const { active } = await navigator.serviceWorker.register('/sw.js');
      active?.postMessage({ askedAt: Date.now() });
      navigator.serviceWorker.ready.then(({ active }) => active.postMessage({ type: 'APP_READY', buildId: '${name}' }));
      const read = async (path) => (await fetch(path)).text();
      const engine = new Set(await Promise.all(${JSON.stringify(ENGINE)}.map(read)));
      document.body.textContent = 'page ${name}, engine ' + [...engine].join('');`,
    [`/_expo/later-${name}.js`]: name,
    ...Object.fromEntries(ENGINE.map((path) => [path, name])),
  };
  const files = {
    ...kept,
    '/index.html': `<!doctype html><meta name="quorvelane-build" content="${name}" /><script type="module" src="${script}"></script>`,
    '/version.json': JSON.stringify({ buildId: name, capabilities: [`can-${name}`] }),
    '/build.json': JSON.stringify(Object.fromEntries(Object.entries(kept).map(([path, text]) => [path, text.length]))),
    '/sw.js': serviceWorker,
  };
  rmSync(webRoot, { recursive: true, force: true });
  for (const [path, content] of Object.entries(files)) {
    const file = join(webRoot, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, content);
    // Browsers ask for files that are newer than theirs, in whole seconds.
    utimesSync(file, builtAt, builtAt);
  }
};

const waitForCached = (page: Page, build: string) =>
  expect.poll(() => page.evaluate(async () => (await caches.match('/index.html'))?.text())).toContain(build);

beforeAll(async () => {
  putBuild('one', new Date('2026-01-01'));
  server = await startServer({ dataDir: join(folder, 'data'), port: 0, webRoot });
  browser = await chromium.launch(browserOptions);
});
afterAll(async () => {
  await browser.close();
  await server.stop();
  rmSync(folder, { recursive: true, force: true });
});

const TYPES: Record<string, string> = { js: 'text/javascript', json: 'application/json' };

/** A captive portal, as in hotels: it answers with its own page to all addresses but those that it lets through. */
const answerAsStranger = async (letThrough: (path: string) => Buffer | undefined = () => undefined) => {
  const stranger = createServer(({ url = '' }, response) => {
    const file = letThrough(url);
    const type = (file && TYPES[url.replace(/\?.*/, '').split('.').at(-1) ?? '']) ?? 'text/html';
    response.writeHead(200, { 'content-type': type }).end(file ?? '<!doctype html>Welcome');
  });
  await new Promise<void>((resolve) => stranger.listen(Number(new URL(server.url).port), '127.0.0.1', resolve));
  return () =>
    new Promise((resolve) => {
      stranger.close(resolve);
      stranger.closeAllConnections();
    });
};

it('opens the newest build whole, with the server and without it', async () => {
  const page = await browser.newPage({ baseURL: server.url });
  // If the server answers too late, the cached build is shown. A mixture of two must never be.
  const open = (expected: string) =>
    expect
      .poll(async () => {
        await page.goto('/patients');
        const shown = await page.getByText(/^page \w+, engine \w+$/).textContent();
        expect(['page one, engine one', 'page two, engine two']).toContain(shown);
        return shown;
      })
      .toBe(expected);
  await open('page one, engine one');
  await waitForCached(page, 'one');

  putBuild('two', new Date('2026-01-02'));
  await open('page two, engine two');
  await waitForCached(page, 'two');
  await server.stop();
  await open('page two, engine two');

  let leave = await answerAsStranger();
  await open('page two, engine two');
  await leave();

  // The newer page gets through, but not its script.
  putBuild('late', new Date('2026-01-03'));
  leave = await answerAsStranger((path) => (path === '/index.html' ? readFileSync(join(webRoot, path)) : undefined));
  await open('page two, engine two');
  await leave();
  putBuild('two', new Date('2026-01-02'));
  await server.restart();

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Page.reload', { ignoreCache: true });
  await page.waitForFunction(() => navigator.serviceWorker.controller);
});

it('keeps what the server now writes into the start page of the same build', async () => {
  const page = await browser.newPage({ baseURL: server.url });
  await page.goto('/');
  await waitForCached(page, 'two');
  const startPage = join(webRoot, 'index.html');
  const written = readFileSync(startPage, 'utf8');
  writeFileSync(startPage, `${written}<meta name="quorvelane-support" content="help@clinic.test" />`);
  await page.goto('/');
  await waitForCached(page, 'help@clinic.test');
  const policy = async () => (await caches.match('/index.html'))?.headers.get('content-security-policy');
  expect(await page.evaluate(policy)).toContain("default-src 'self'");
  writeFileSync(startPage, written);
});

it('caches nothing of a captive portal that takes over while a build is being stored', async () => {
  await server.stop();
  let isStranger = false;
  const leave = await answerAsStranger((path) => {
    if (isStranger) return undefined;
    isStranger = path === '/build.json';
    return readFileSync(join(webRoot, path === '/patients' ? '/index.html' : path));
  });
  const page = await browser.newPage({ baseURL: server.url });
  await page.goto('/patients');
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await leave();
  await server.restart();
  await page.goto('/patients');
  await page.getByText('page two, engine two').waitFor();
});

it('takes over the files that a device has in the cache of the former name', async () => {
  const context = await browser.newContext({ baseURL: server.url });
  const page = await context.newPage();
  await page.goto('/website');
  await page.evaluate(async () => {
    const former = await caches.open('quorvelane-build');
    await former.put('/_expo/page-two.js', new Response('kept before'));
  });
  await page.goto('/patients');
  await waitForCached(page, '_expo');
  const { names, script } = await page.evaluate(async () => ({
    names: await caches.keys(),
    script: await (await caches.match('/_expo/page-two.js'))?.text(),
  }));
  expect(names).toEqual([expect.stringContaining('precache-')]);
  expect(script).toBe('kept before');
  await context.close();
});

it('caches nothing for a page that asked before a sign-out', async () => {
  const page = await browser.newPage({ baseURL: server.url });
  await page.goto('/patients');
  await waitForCached(page, '_expo');
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  const keptAfterwards = await page.evaluate(async () => {
    const worker = navigator.serviceWorker.controller as ServiceWorker;
    const askedAt = Date.now();
    const stop = () =>
      new Promise((resolve) => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = resolve;
        worker.postMessage('stop', [port2]);
      });
    // A sign-out also ends work without a network. That is not the user's own switch, which would last.
    const switchOff = () => worker.postMessage({ type: 'OFFLINE_MODE_DISABLED' });
    switchOff();
    await stop();
    for (const name of await caches.keys()) await caches.delete(name);
    switchOff();
    worker.postMessage({ askedAt });
    // The answer comes after all that the message before has started.
    await stop();
    const names = await caches.keys();
    worker.postMessage({ askedAt: Date.now() + 1 });
    return names;
  });
  expect(keptAfterwards).toEqual([]);
  await waitForCached(page, '_expo');
});

/** Stops the worker, as browsers do at any moment. The next message or page starts it again. */
const stopWorker = async (page: Page) => {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('ServiceWorker.enable');
  await devtools.send('ServiceWorker.stopAllWorkers');
  await devtools.detach();
};

/** Sends a message to the worker, and gives what it answers. */
const ask = (page: Page, type: string, answerType: string) =>
  page.evaluate(
    async ([type, answerType]) => {
      window.heard = [];
      navigator.serviceWorker.controller?.postMessage({ type, requestId: 'mine' });
      const find = () => window.heard.find((message) => message.type === answerType);
      while (!find()) await new Promise((resolve) => setTimeout(resolve, 20));
      return find()?.payload;
    },
    [type, answerType] as const,
  );
const check = (page: Page) => ask(page, 'CHECK_FOR_UPDATES', 'CHECK_COMPLETE');
const versionState = (page: Page) => ask(page, 'GET_VERSION_STATE', 'VERSION_STATE');
const laterScriptOf = (page: Page, build: string) =>
  page.evaluate(async (path) => (await fetch(path)).text(), `/_expo/later-${build}.js`);

it('tells of a newer build once it is whole, and keeps the one that a page still shows', async () => {
  const context = await browser.newContext({ baseURL: server.url });
  const open = async (build: string) => {
    const page = await context.newPage();
    await page.goto('/patients');
    await page.getByText(`page ${build}, engine ${build}`).waitFor();
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    return page;
  };
  putBuild('three', new Date('2026-01-03'));
  const old = await open('three');
  await old.waitForFunction(() => window.heard.some(({ payload }) => payload.state === 'done'));
  const progress = await old.evaluate(() => window.heard.map(({ payload }) => payload));
  // The slower the machine, the more often progress is reported.
  expect(progress.map(({ state }) => state).join(' ')).toMatch(/^(in_progress )+done$/);
  expect(progress.at(-1)?.loadedBytes).toBe(progress[0]?.totalBytes);
  expect(await versionState(old)).toEqual({
    buildId: 'three',
    capabilities: ['can-three'],
    isFirst: true,
    isOfflineReady: true,
  });

  await server.stop();
  const asked: string[] = [];
  let leave = await answerAsStranger((path) => {
    asked.push(path);
    return readFileSync(join(webRoot, path));
  });
  expect(await check(old)).toMatchObject({ requestId: 'mine', ok: true, buildId: 'three' });
  expect(asked).toEqual(['/version.json']);
  await leave();
  leave = await answerAsStranger();
  expect(await check(old)).toEqual({ requestId: 'mine', ok: false });
  await leave();
  await server.restart();

  for (const [build, day] of [
    ['four', '2026-01-04'],
    ['five', '2026-01-05'],
  ] as const) {
    putBuild(build, new Date(day));
    await stopWorker(old);
    expect(await check(old)).toMatchObject({ ok: true, buildId: build, capabilities: [`can-${build}`] });
  }
  await server.stop();
  expect(await laterScriptOf(old, 'three')).toBe('three');
  for (const type of ['ACTIVATE_LATEST_VERSION', 'SKIP_WAITING'])
    expect(await ask(old, type, 'VERSION_ACTIVATED')).toEqual({ buildId: 'five' });
  const current = await open('five');
  expect(await laterScriptOf(current, 'five')).toBe('five');
  await server.restart();

  await old.close();
  await expect
    .poll(async () => {
      await check(current);
      return current.evaluate(async () => Boolean(await caches.match('/_expo/later-three.js')));
    })
    .toBe(false);

  // The disk is full when a newer build appears.
  const devtools = await context.newCDPSession(current);
  const setQuota = (quotaSize?: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin: server.url, quotaSize });
  await setQuota(1);
  putBuild('six', new Date('2026-01-06'));
  expect(await check(current)).toEqual({ requestId: 'mine', ok: false });
  await server.stop();
  // There is nothing newer to activate: the worker must not claim it, not even after two more checks.
  const heard = await current.evaluate(async () => {
    const send = (type: string) => navigator.serviceWorker.controller?.postMessage({ type, requestId: 'mine' });
    window.heard = [];
    send('ACTIVATE_LATEST_VERSION');
    for (const checks of [1, 2]) {
      send('CHECK_FOR_UPDATES');
      while (window.heard.length < checks) await new Promise((resolve) => setTimeout(resolve, 20));
    }
    return window.heard.map(({ type }) => type);
  });
  expect(heard).toEqual(['CHECK_COMPLETE', 'CHECK_COMPLETE']);
  await open('five');
  await setQuota();
  await server.restart();
  await context.close();
});

it('caches nothing while the user has switched that off', async () => {
  const page = await browser.newPage({ baseURL: server.url });
  const send = (type: string) =>
    page.evaluate((type) => navigator.serviceWorker.controller?.postMessage({ type }), type);
  const isOfflineReady = () => versionState(page).then((state) => state?.isOfflineReady);
  await page.goto('/patients');
  await waitForCached(page, '_expo');
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await send('OFFLINE_MODE_DISABLED');
  await expect.poll(isOfflineReady).toBe(false);
  // Not even after the next start.
  await page.reload();
  expect(await check(page)).toMatchObject({ ok: true });
  expect(await isOfflineReady()).toBe(false);
  await send('OFFLINE_MODE_ENABLED');
  await expect.poll(isOfflineReady).toBe(true);
});

it('changes to another channel only once it has that build', async () => {
  const page = await browser.newPage({ baseURL: server.url });
  await page.goto('/patients');
  await waitForCached(page, '_expo');
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  const endOfInstallation = () =>
    page.evaluate(async () => {
      const { installing } = await navigator.serviceWorker.register('/sw.js?channel=beta');
      while (installing?.state === 'installing') await new Promise((resolve) => setTimeout(resolve, 20));
      return installing?.state;
    });
  await server.stop();
  const leave = await answerAsStranger((path) => (path.startsWith('/sw.js') ? Buffer.from(serviceWorker) : undefined));
  expect(await endOfInstallation()).toBe('redundant');
  await leave();
  await server.restart();
  expect(await endOfInstallation()).not.toBe('redundant');
  await page.waitForFunction(() => navigator.serviceWorker.controller?.scriptURL.endsWith('?channel=beta'));
});

it("leaves the server's own pages to the server", async () => {
  const page = await browser.newPage({ baseURL: server.url });
  await page.goto('/');
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  for (const [path, text] of [
    ['/auth/v1/.well-known/jwks.json', '"keys"'],
    ['/website', 'الحصول على التطبيق'],
    ['/website/terms', 'شروط الخدمة'],
    ['/website/privacy', 'سياسة الخصوصية'],
    ['/website/delete-account', 'حذف الحساب'],
  ] as const) {
    await page.goto(path);
    expect(await page.textContent('body')).toContain(text);
  }
});

it('starts with few scripts', () => {
  const advice =
    'A start waits for too many scripts. `npm run bench` tells whose they are; import() what can come later.';
  expect(firstLoadOf(applicationRoot), advice).toBeLessThan(FIRST_LOAD_LIMIT);
});
