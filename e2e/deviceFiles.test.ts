/*
 * Tries the device's file services in a real browser, on an empty page that loads them as one
 * script. Before the tests, Vite bundles them into a temporary folder, and a small server gives
 * out the page and keeps uploaded objects in memory. `openTab` opens the files of one user and
 * makes them a global, where functions given to `evaluate` find them. All tabs belong to one
 * browser context, so they share stored files and can compete for the same work, and what a test
 * leaves behind is there for the next.
 */
import { appendFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import type { BrowserContext, Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeWebBuild } from '../apps/server/src/http/webBuild.ts';
import type * as Services from './support/deviceServices.ts';
import { launchBrowser } from './support/launchBrowser.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';

/** What the pages have as globals: the device's services, without the application around them. */
declare const device: typeof Services;
/**
 * The width tells the pictures apart: whoever reads one back knows which it was.
 */
declare const pictureOf: (width: number) => Promise<Blob>;
declare const files: ReturnType<typeof device.openUserFiles>;
declare const chosen: ReturnType<typeof device.describeFile>;

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-files-'));
const objects = new Map<string, Uint8Array<ArrayBuffer>>();
/** The server takes parts with these names, but never answers. */
const silent = new Set<string>();
let browser: BrowserContext;
let server: ReturnType<typeof serve>;

beforeAll(async () => {
  // Takes a module's `.web.ts` variant before its `.ts`, and turns the exports into one global
  // named `device`, so a plain script tag is enough.
  await build({
    logLevel: 'error',
    configFile: false,
    define: { 'process.env.NODE_ENV': '"production"' },
    resolve: { extensions: ['.web.ts', '.ts', '.js'] },
    build: {
      outDir: folder,
      lib: {
        entry: fileURLToPath(new URL('support/deviceServices.ts', import.meta.url)),
        name: 'device',
        formats: ['iife'],
        fileName: () => 'device.js',
      },
    },
  });
  writeFileSync(join(folder, 'index.html'), '<!doctype html><script src="/device.js"></script>');
  const app = new Hono();
  app.put('/objects/:name', async (c) => {
    const name = c.req.param('name');
    // A promise that never settles keeps the request open, so there is still something to cancel.
    if (silent.has(name)) return new Promise<Response>(() => {});
    objects.set(name, new Uint8Array(await c.req.arrayBuffer()));
    return c.body(null, name === 'refused' ? 403 : 200);
  });
  app.get('/objects/:name', (c) => {
    const bytes = objects.get(c.req.param('name'));
    return bytes ? c.body(bytes) : c.notFound();
  });
  // With the content policy of the application's own pages.
  app.route('/', makeWebBuild(folder));
  // With port 0 the system picks a free one, which is known only once the server listens; the
  // browser needs it for its base address.
  const port = await new Promise<number>((resolve) => {
    server = serve({ fetch: app.fetch, port: 0 }, (info) => resolve(info.port));
  });
  browser = await launchBrowser(join(folder, 'browser'), { baseURL: `http://localhost:${port}` });
});
afterAll(async () => {
  await browser.close();
  server.close();
  rmSync(folder, { recursive: true, force: true });
});

const openTab = async (userId: string) => {
  const tab = await browser.newPage();
  await tab.goto('/');
  // The function runs in the page and can't see variables of the test, so the id is handed over as
  // an argument.
  await tab.evaluate((id) => {
    const pictureOf = (width: number) => new OffscreenCanvas(width, 10).getContext('2d')?.canvas.convertToBlob();
    Object.assign(globalThis, { files: device.openUserFiles(id), pictureOf });
  }, userId);
  return tab;
};

it('keeps a chosen picture over a reload, and shows it under one address until it is replaced', async () => {
  const show = (tab: Page) =>
    tab.evaluate(async () => {
      // Asked twice at once and with the path written in two ways, it must still give a single
      // address.
      const [address, again] = await Promise.all([files.attachments.uri('face/a'), files.attachments.uri('/face//a')]);
      const image = Object.assign(new Image(), { src: address });
      // Decoding proves that the address leads to a whole picture and not just that there is one.
      await image.decode();
      return { width: image.naturalWidth, isSame: address === again };
    });
  const stage = (tab: Page, width: number) =>
    tab.evaluate(async (size) => {
      const picked = URL.createObjectURL(await pictureOf(size));
      const former = await files.attachments.uri('face/a');
      const bytes = await files.attachments.copyFrom('face/a', picked);
      // The first time there is no former address, so this stays null. Later it is true only if
      // loading the former address fails.
      const isFormerGone =
        former &&
        (await fetch(former).then(
          () => false,
          () => true,
        ));
      return { isWhole: (await files.attachments.stat('face/a'))?.size === bytes, isFormerGone };
    }, width);

  const first = await openTab('rana');
  expect(await stage(first, 30)).toEqual({ isWhole: true, isFormerGone: null });
  // Addresses of this kind end with their page, so the new tab can show the picture only from what
  // was stored.
  await first.close();
  const tab = await openTab('rana');
  expect(await show(tab)).toEqual({ width: 30, isSame: true });
  expect(await stage(tab, 40)).toEqual({ isWhole: true, isFormerGone: true });
  expect(await show(tab)).toEqual({ width: 40, isSame: true });
  const left = await tab.evaluate(async () => {
    await files.attachments.copyFrom('face/b', URL.createObjectURL(await pictureOf(10)));
    // Without a path, the list has the top level, `face`; with one, the files below it.
    const lists = [await files.attachments.list(), await files.attachments.list('face')];
    await Promise.all(['face/a', 'face/b'].map(files.attachments.remove));
    return [...lists, await files.attachments.list(), await files.attachments.uri('face/a')];
  });
  expect(left).toEqual([['face'], ['face/a', 'face/b'], [], null]);
});

// The last column holds the outcomes that are allowed. A changed file may be refused or kept as it
// was when chosen, but `chosenmore` would fail.
it.each<[string, (path: string) => void, string[]]>([
  ['is still there', () => {}, ['chosen']],
  ['lay on a stick that was pulled out', rmSync, ['refused']],
  ['has been changed', (path) => appendFileSync(path, 'more'), ['refused', 'chosen']],
])('keeps nothing but what was chosen of a file that %s', async (_what, happen, expected) => {
  const path = join(folder, 'scan.pdf');
  writeFileSync(path, 'chosen');
  const tab = await openTab('rana');
  await tab.evaluate(() => document.body.append(Object.assign(document.createElement('input'), { type: 'file' })));
  await tab.setInputFiles('input', path);
  await tab.evaluate(() => {
    const [chosen] = document.querySelector('input')?.files ?? [];
    Object.assign(globalThis, { chosen: device.describeFile(chosen as File) });
  });
  // Falls between choosing and copying: the page holds only a reference to the file on disk, not
  // its bytes.
  happen(path);
  const keep = tab.evaluate(async () => {
    await files.attachments.copyFrom('scan/chosen', chosen.address);
    return new Response(await files.attachments.readable('scan/chosen')).text();
  });
  // A copy that fails and a file that can't be read both count as refused.
  expect(expected).toContain(await keep.catch(() => 'refused'));
  // All three runs use this path, and one must not read what the run before it kept.
  await tab.evaluate(() => files.attachments.remove('scan/chosen'));
});

it('uploads parts, reports the progress, and downloads a file whole', async () => {
  silent.add('silent');
  const tab = await openTab('rana');
  const result = await tab.evaluate(async () => {
    const size = 3_000_000;
    // The pattern repeats every 251 bytes, which doesn't divide half the size: 1,500,000 leaves
    // 24. So the second half begins with 24 and the first with 0, and mixed-up parts would be
    // noticed.
    const scan = new Blob([new Uint8Array(size).map((_, index) => index % 251)]);
    await files.attachments.copyFrom('scan/a', URL.createObjectURL(scan));
    const upload = async (names: string[], onPartSent = (_name: string) => {}) => {
      const progress: number[] = [];
      const parts = names.map((name, index) => {
        // Part 1 goes from 0 to 1,500,000 and part 2 from there to 3,000,000. With a single name,
        // only the first half is sent.
        const start = (index * size) / 2;
        return { number: index + 1, url: `/objects/${name}`, start, end: start + size / 2 };
      });
      const answer = await device.cloudUploader.startUpload(names.join(), files.attachments.path('scan/a'), parts, {
        contentType: 'application/pdf',
        maxParallel: 2,
        showNotification: true,
        onProgress: (fraction) => progress.push(fraction),
        onPartSent: ({ number }) => onPartSent(names[number - 1] ?? ''),
      });
      // Progress may stand still but not go back; the first value is compared with 0.
      return {
        ...answer,
        last: progress.at(-1),
        isForward: progress.every((now, at) => now >= (progress[at - 1] ?? 0)),
      };
    };
    const whole = await upload(['one', 'two']);
    // The server reads the whole part before it answers 403, so the progress reaches 1 although
    // the upload fails.
    const refused = await upload(['refused']);
    // The server answers for `three` but not for `silent`, so the cancelling starts when the one
    // is sent and the other is still open. The joined names are the id that `startUpload` was
    // given.
    const cancelled = await upload(['three', 'silent'], () => void device.cloudUploader.cancelUpload('three,silent'));

    const download = (name: string) =>
      new Promise<string>((resolve) => {
        // An error resolves too, with its text, so that both outcomes can be compared in one list.
        const destination = files.attachments.path(`scan/${name}`);
        device.backgroundDownloader
          .createDownloadTask({ id: name, url: `/objects/${name}`, destination, metadata: {} })
          .done(() => resolve('done'))
          .error(({ error }) => resolve(error))
          .start();
      });
    const downloads = [await download('two'), await download('missing')];
    // `two` was uploaded as the second part, so it must equal the second half of the scan.
    const [back, kept] = await Promise.all(
      [files.attachments.readable('scan/two'), scan.slice(size / 2).stream()].map(async (stream) =>
        new Response(await stream).text(),
      ),
    );
    // The list must not have the file whose download failed.
    return { whole, refused, cancelled, downloads, isSame: back === kept, list: await files.attachments.list('scan') };
  });
  expect(result).toEqual({
    whole: { success: true, last: 1, isForward: true },
    refused: { success: false, status: 403, last: 1, isForward: true },
    cancelled: { success: false, last: expect.any(Number), isForward: true },
    downloads: ['done', expect.stringContaining('404')],
    isSame: true,
    list: ['scan/a', 'scan/two'],
  });
});

it('loses no change when two tabs write at once, tells the other tab, and leaves nothing after a wipe', async () => {
  // A user that no other test has, so the wipe counts only the files written here.
  const [first, second] = [await openTab('samer'), await openTab('samer')];
  // Not awaited yet: it resolves only when the other tab writes, and listening has to begin before
  // that.
  const heard = second.evaluate(
    () => new Promise<boolean>((resolve) => files.transfers.onOtherTabsChange(() => resolve(true))),
  );
  const count = (tab: Page) =>
    tab.evaluate(async () => {
      // Fifty additions at once in each of two tabs must make 100. If reading and writing were
      // separate steps, two of them could start from the same number and one would be lost.
      const add = () => files.transfers.update('row', (text) => String(Number(text ?? 0) + 1));
      await Promise.all(Array.from({ length: 50 }, add));
      await files.attachments.copyFrom('face/a', URL.createObjectURL(await pictureOf(10)));
    });
  await Promise.all([count(first), count(second)]);
  expect(await heard).toBe(true);
  expect(await first.evaluate(() => files.transfers.entries())).toEqual([['row', '100']]);

  // Both tabs wrote `face/a`, so there is one file to remove.
  const purged = await first.evaluate(() => device.purgeAttachmentsForUser('samer'));
  expect(purged).toEqual({ filesRemoved: 1, failed: [] });
  // A late write in either tab doesn't create the database again.
  for (const tab of [first, second]) {
    const late = tab.evaluate(() => files.transfers.update('row', () => 'late'));
    await expect(late).rejects.toThrow('closed');
  }
  // Looked up after the late writes, since those are what could bring the database back.
  const names = await first.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name));
  expect(names).not.toContain('attachments-samer');
});

/**
 * Each page has its own, so it tells what happened in that tab.
 */
declare const log: string[];
const startWork = (tab: Page) =>
  tab.evaluate(async () => {
    const log: string[] = [];
    Object.assign(globalThis, { log });
    // Doesn't end by itself: the tab keeps the work until it is closed or told that it has lost
    // it.
    const work = (lost: AbortSignal) =>
      new Promise<void>((resolve) => {
        log.push('begun');
        lost.addEventListener('abort', () => {
          log.push('lost');
          resolve();
        });
      });
    // Resolves to whether this tab got the work at once. One that didn't stays in line, and begins
    // later without being asked again.
    return device.runInOneTab('engine', work, new AbortController().signal);
  });
const logOf = (tab: Page) => tab.evaluate(() => log);

it('runs work in one tab, and in the next one when that is closed', async () => {
  const [first, second] = [await openTab('rana'), await openTab('rana')];
  expect([await startWork(first), await startWork(second)]).toEqual([true, false]);
  expect(await logOf(second)).toEqual([]);
  await first.close();
  await expect.poll(() => logOf(second)).toEqual(['begun']);
  // The next test uses the same name for its work, and a tab left open would still hold it.
  await second.close();
});

onlyInChromium('takes the work from a tab that is suspended, but not from one that answers', async () => {
  const [first, second] = [await openTab('rana'), await openTab('rana')];
  // Installed before the work is started, so that the timers set there follow this clock. The
  // first tab keeps real time.
  await second.clock.install();
  await startWork(first);
  await startWork(second);
  const waitLong = async () => {
    // For the second tab 6 × 10 seconds go by, a whole minute; the real 50 ms in each round give
    // messages from the first tab time to arrive.
    for (let round = 0; round < 6; round++) {
      await second.clock.runFor(10_000);
      await second.waitForTimeout(50);
    }
  };
  await waitLong();
  // A minute of waiting changes nothing as long as the first tab answers.
  expect([await logOf(first), await logOf(second)]).toEqual([['begun'], []]);

  // Other tabs notice of a suspended page only that it no longer sends messages.
  await first.evaluate(() => {
    // Replaced on the prototype, so channels that are already open fall silent as well.
    BroadcastChannel.prototype.postMessage = () => {};
  });
  await waitLong();
  await expect.poll(() => logOf(second)).toEqual(['begun']);
  // The tab that went silent must learn of its loss, or both would do the work.
  await expect.poll(() => logOf(first)).toEqual(['begun', 'lost']);
  await second.close();
  // Having lost the work, the first tab is in line again and gets it back when the second one
  // closes.
  await expect.poll(() => logOf(first)).toEqual(['begun', 'lost', 'begun']);
});
