/*
 * Imports 20,000 contacts into a fresh server and browser, both kept in one temporary folder, and
 * follows them in three phases: stored on the device, sent to the server, and returned. During
 * each phase a watcher inside the page notes how long frames and saves are held up. A second
 * import is then cut short by closing its page, to count what it leaves behind. Both results rest
 * on the number of patients taken before the first import.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { JSHandle, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import { startServer } from '../../apps/server/src/startServer.ts';
import { PASSWORD, signInOn, webRoot } from '../../e2e/support/clinic.ts';
import { type DataSystem, dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { openBrowser } from './openBrowser.ts';
import type { Line } from './printTable.ts';

const CONTACTS = 20_000;
/**
 * Serves both as the default timeout of the browser's actions and as the limit for each watched
 * phase.
 */
const PATIENCE_MS = 300_000;
/**
 * The index is added to this, so that no two contacts share a number.
 */
const FIRST_NUMBER = 963_930_000_000;

const contactsFile = () => {
  // Every card ends with its own line break, so they can be joined with nothing between. Each
  // third one, from index 0 on, carries a note: 6,667 of them in all.
  const cards = Array.from({ length: CONTACTS }, (_, index) =>
    [
      'BEGIN:VCARD\r\nVERSION:3.0',
      `N:الخطيب ${index};محمد;;;`,
      `TEL;TYPE=CELL:+${FIRST_NUMBER + index}`,
      ...(index % 3 === 0 ? ['NOTE:يفضّل المواعيد المسائية'] : []),
      'END:VCARD\r\n',
    ].join('\r\n'),
  );
  return { name: 'contacts.vcf', mimeType: 'text/vcard', buffer: Buffer.from(cards.join('')) };
};

/** Chooses a file of contacts as people do, up to the last press. */
const chooseContacts = async (page: Page) => {
  // Listening has to start before the press that opens the chooser, or the event could be missed.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('patient-options').click();
  await page.getByTestId('import-vcf').click();
  await (await chooser).setFiles(contactsFile());
  await page.getByTestId('import-contacts-all').click();
};

/**
 * Each query answers 1 once its phase is over. The first is over as soon as there are more
 * patients than before. The other two are over when their table is empty, as the default of 1
 * makes them ask for fewer than one row.
 */
const ENDS = {
  stored: 'select count(*) > ? as isOver from patient_profiles',
  sent: 'select count(*) < ? as isOver from ps_crud',
  returned: 'select count(*) < ? as isOver from ps_updated_rows',
};

/** Watches the device until the import has come so far: its longest frame, and the longest wait of a save, in ms. */
const watchDevice = (system: JSHandle<DataSystem>, end: keyof typeof ENDS, before = 1) => {
  const watched = system.evaluate(
    async ({ powersync }, { question, before }) => {
      let isOver = false;
      let [longestFrame, longestWait] = [0, 0];
      // Measures the gap between successive frames: with frames at 100, 116 and 300 ms the longest
      // is 184. It asks for the next frame until the loop below sets isOver.
      const watchFrames = (last: number) =>
        requestAnimationFrame((now) => {
          longestFrame = Math.max(longestFrame, now - last);
          if (!isOver) watchFrames(now);
        });
      watchFrames(performance.now());
      while (!isOver) {
        const askedAt = performance.now();
        // An empty write has to queue like a real one, so the time until it is through is what a
        // save would wait.
        await powersync.writeLock(async () => {});
        longestWait = Math.max(longestWait, performance.now() - askedAt);
        isOver = (await powersync.get<{ isOver: number }>(question, [before])).isOver === 1;
        // The pause leaves the database to the import between two checks. The end may therefore be
        // noticed some 50 ms late.
        await new Promise((resolve) => setTimeout(resolve, 50));
      }
      return { longestFrame, longestWait };
    },
    { question: ENDS[end], before },
  );
  return withDeadline(watched, PATIENCE_MS, `Waiting for contacts to be ${end}`);
};

const countPatients = async (system: JSHandle<DataSystem>) => {
  const { count } = await system.evaluate(({ powersync }) =>
    powersync.get<{ count: number }>('select count(*) as count from patient_profiles'),
  );
  return count;
};

/** Times the import of a whole address book, on a server of its own: the patients stay there. */
export const measurePatientImport = async (): Promise<Line[]> => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-import-'));
  const server = await startServer({ dataDir: join(folder, 'server'), port: 0, webRoot, demo: { password: PASSWORD } });
  const context = await openBrowser(join(folder, 'browser'), server.url, PATIENCE_MS);
  // Playwright gets a copy of each body that is sent from memory, which holds up the page. It gets none of a blob.
  await context.addInitScript(() => {
    const { fetch } = globalThis;
    globalThis.fetch = (input, init) => {
      // Covers typed arrays and data views. Other bodies, and calls without options, pass through
      // unchanged. The script has to be added before the page is opened, as it only runs in
      // documents loaded later.
      const isInMemory = ArrayBuffer.isView(init?.body);
      return fetch(input, isInMemory ? { ...init, body: new Blob([init.body as BlobPart]) } : init);
    };
  });
  try {
    const page = await context.newPage();
    await signInOn(page, 'owner');
    // Patients that still arrive from the server after the count would be taken for imported ones.
    await page.getByTestId('initial-sync').waitFor({ state: 'detached' });
    const system = await dataSystemOf(page);
    const before = await countPatients(system);

    await chooseContacts(page);
    const submit = page.getByTestId('import-contacts-submit');
    const startedAt = performance.now();
    const secondsSince = () => (performance.now() - startedAt) / 1000;
    // The watch is started ahead of the press, so that the first long frames are not missed.
    const [storing] = await Promise.all([watchDevice(system, 'stored', before), submit.click()]);
    const stored = secondsSince();
    const sending = await watchDevice(system, 'sent');
    // Counted from the same press, so it includes the time for storing.
    const sent = secondsSince();
    const returning = await watchDevice(system, 'returned');

    await chooseContacts(page);
    await submit.click();
    // Waits until the progress has left zero, so that the page is closed with the import under
    // way.
    await page.locator('[data-testid=import-contacts-progress]:not([aria-valuenow="0"])').waitFor();
    await page.close();
    const next = await context.newPage();
    await next.goto('/patients');
    // The first import adds exactly 20,000, which the remainder removes. If the second left 7,500
    // behind, 27,500 would give 7,500; with none or all of them stored the result is 0.
    const left = ((await countPatients(await dataSystemOf(next))) - before) % CONTACTS;

    return [
      { name: '20,000 contacts stored as patients', unit: 's', limit: 15, value: stored },
      { name: 'until the server has them', unit: 's', limit: 60, value: sent },
      { name: 'longest frame while they are stored', unit: 'ms', limit: 200, value: storing.longestFrame },
      { name: 'longest frame while they are sent', unit: 'ms', limit: 200, value: sending.longestFrame },
      { name: 'longest wait of a save while they are stored', unit: 'ms', value: storing.longestWait },
      { name: 'longest wait of a save while they are sent', unit: 'ms', value: sending.longestWait },
      { name: 'longest wait of a save while they come back', unit: 'ms', value: returning.longestWait },
      { name: 'patients of an import that was cut short', unit: '', limit: 0, value: left },
    ];
  } finally {
    // The browser and the server both keep their data in the folder, so they have to end before it
    // is deleted.
    await context.close();
    await server.stop();
    rmSync(folder, { recursive: true, force: true });
  }
};
