/*
 * Checks what becomes of an upload when the tab that sends it is closed, and when its user signs
 * out. Two tabs share one browser context, and with it the IndexedDB in which the finished parts
 * are noted. Routes are set on the context, so they catch requests for objects from either tab and
 * can hold them back at a chosen moment.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, signOutOn } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { openTab } from './support/openTab.ts';
import { pickFile, sendFile } from './support/sendFile.ts';

const MB = 1024 * 1024;

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** The parts that the device knows to have arrived. */
const finishedParts = (page: Page) =>
  page.evaluate(async () => {
    // Turns a request of IndexedDB into a promise. It is declared in here because the function
    // runs in the page and can't reach the test's own scope.
    const settle = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const name = (await indexedDB.databases())[0]?.name ?? '';
    const database = await settle(indexedDB.open(name));
    const entries: string[] = await settle(database.transaction('parts').objectStore('parts').getAll());
    // A connection left open would hold up a later deletion or upgrade of the database.
    database.close();
    // Each entry is a JSON text with its own list of finished parts. The default sort compares
    // numbers as text, which suits the single digits here.
    return entries.flatMap((text) => JSON.parse(text).completed as number[]).sort();
  });

it('goes on in another tab when the one that sends a file is closed, and sends only what is missing', async () => {
  const first = await clinic.signIn('owner');
  const second = await openTab(first);
  for (const tab of [first, second]) await (await dataSystemOf(tab)).evaluate((system) => system.ensureDocuments());
  const sent: string[] = [];
  let isFirstClosed = false;
  // Returning without an answer leaves part 3 hanging: it neither fails nor arrives, and isn't
  // counted as sent.
  await first.context().route('**/objects/**', async (route) => {
    const part = new URL(route.request().url()).searchParams.get('part') ?? '';
    // The last part doesn't get through from the first tab.
    if (part === '3' && !isFirstClosed) return;
    sent.push(part);
    await route.continue();
  });
  // The second tab asks for the upload, and the first one does it.
  const id = await sendFile(second, await pickFile(second, 12 * MB));
  const uploaded = () => clinic.server.services.rows.read('files', id)?.upload_status;
  await expect.poll(() => finishedParts(second)).toEqual([1, 2]);
  expect(uploaded()).not.toBe('succeeded');
  // Set before closing, because the route asks for the moment and not for the tab: otherwise it
  // could hold back part 3 from the second tab too.
  isFirstClosed = true;
  await first.close();
  await expect.poll(uploaded).toBe('succeeded');
  // A part sent twice would show up here, as in 1, 1, 2, 3.
  expect(sent.toSorted()).toEqual(['1', '2', '3']);
  expect(clinic.faults).toEqual([]);
});

it('leaves no file behind in any tab when somebody signs out while it is being sent', async () => {
  const first = await clinic.firstSignIn('assistant');
  const second = await openTab(first);
  // Requests are caught and left unanswered, so the upload is still under way at the sign-out.
  await first.context().route('**/objects/**', () => {});
  const id = await sendFile(second, await pickFile(second, MB));
  const address = await (await dataSystemOf(second)).evaluate(
    async (system, id) => (await system.ensureDocuments()).cachedUri(id),
    id,
  );
  // Fetches from within the second tab; just a rejected fetch counts as unreadable. It is true
  // before the sign-out, which gives the later false its meaning.
  const canRead = () =>
    second.evaluate(
      (address) =>
        fetch(address).then(
          () => true,
          () => false,
        ),
      address ?? '',
    );
  expect(await canRead()).toBe(true);

  await signOutOn(first);
  for (const tab of [first, second]) await tab.getByTestId('welcome-sign-in').waitFor();
  const databases = () => first.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name));
  await expect.poll(databases).toEqual([]);
  await expect.poll(canRead).toBe(false);
  expect(clinic.faults).toEqual([]);
});
