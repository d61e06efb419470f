/*
 * Closes tabs in the midst of writing to the browser's database, and checks that no confirmed row
 * is lost and no half-done change remains. The page `first` stays open while other tabs come and
 * go, and `stored` collects the confirmed names from all of them. These are compared with the
 * local rows, with the server's, and with the local ones again after a restart. Both tests share
 * one browser, so the second runs in what the first leaves behind.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import type { BrowserContext, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';
import { dataSystemOf } from '../support/dataSystemOf.ts';
import { launchBrowser } from '../support/launchBrowser.ts';

/** How often tabs are opened and closed. More rounds find rarer faults. */
const ROUNDS = Number(process.env.ROUNDS ?? 8);
const TABS = 3;
/**
 * Four rounds are added for the checks and the restart: with 8 rounds, (8 + 4) * 30,000 ms allows
 * six minutes.
 */
const ROUND_MS = 30_000;

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-tabs-'));
let clinic: Clinic;
let browser: BrowserContext;
let first: Page;

/**
 * Launching again with the same folder brings back the stored data. `first` is replaced, so a page
 * kept from before the restart is of no use.
 */
const openBrowser = async () => {
  browser = await launchBrowser(folder, { baseURL: clinic.server.url });
  browser.setDefaultTimeout(60_000);
  first = browser.pages()[0] ?? (await browser.newPage());
};
beforeAll(async () => {
  clinic = await openClinic();
  await openBrowser();
  await clinic.signInOn(first, 'owner');
});
afterAll(async () => {
  await browser.close();
  await clinic.close();
  rmSync(folder, { recursive: true, force: true });
});

const openTab = async () => {
  const tab = await browser.newPage();
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  return tab;
};

const LAST_NAME = 'الباقي';
/** The names of the patients whose storing a tab has confirmed. */
const stored = new Set<string>();
let count = 0;

const addPatient = async (tab: Page) => {
  // Counted before the first `await`, so tabs that add at the same time get different names.
  const name = `مريض ${++count}`;
  const system = await dataSystemOf(tab);
  await system.evaluate(
    ({ powersync }, values) =>
      powersync.execute(
        'insert into patient_profiles (id, organization_id, first_name, last_name) values (uuid(), ?, ?, ?)',
        values,
      ),
    [clinic.memberOf('owner').organization_id, name, LAST_NAME],
  );
  // Reached once the insert is confirmed. A row whose tab closed just before this may exist
  // without being listed, which does no harm: the checks look for listed names that are missing,
  // not for extra rows.
  stored.add(name);
};

const addUntilClosed = async (tab: Page) => {
  // Closing the tab makes the running call fail, which is the expected end of this loop. An error
  // in a tab that is still open a second later is a real one and is thrown on.
  try {
    while (!tab.isClosed()) await addPatient(tab);
  } catch (error) {
    // It can take a while until the test hears that the tab is closed.
    await setTimeout(1000);
    if (!tab.isClosed()) throw error;
  }
};

const findMissing = (names: unknown[]) => [...stored].filter((name) => !names.includes(name));

const findMissingIn = async (tab: Page) => {
  const system = await dataSystemOf(tab);
  const rows = await system.evaluate(
    ({ powersync }, name) =>
      powersync.getAll<{ first_name: string }>('select first_name from patient_profiles where last_name = ?', [name]),
    LAST_NAME,
  );
  return findMissing(rows.map((row) => row.first_name));
};

it(
  'keeps working in other tabs, in new ones and after a restart, whenever tabs are closed',
  async () => {
    for (let round = 1; round <= ROUNDS; round++) {
      const tabs = await Promise.all(Array.from({ length: TABS }, openTab));
      const adding = tabs.map(addUntilClosed);
      // Moves the moment of closing from round to round: 170 ms in the first, 850 ms in the fifth,
      // and 1020 % 1000 = 20 ms in the sixth.
      await setTimeout((round * 170) % 1000);
      await Promise.all(tabs.map((tab) => tab.close()));
      // Written right after the closing, to show that the remaining tab isn't blocked by a change
      // the others left unfinished.
      await addPatient(first);
      await Promise.all(adding);
    }
    expect(await findMissingIn(first)).toEqual([]);
    const { rows } = clinic.server.services;
    const findSent = () => rows.find('patient_profiles', { last_name: LAST_NAME }).map((row) => row.first_name);
    // Polled, since a row is confirmed locally before it has reached the server.
    await expect.poll(() => findMissing(findSent())).toEqual([]);

    await browser.close();
    await openBrowser();
    await first.goto('/patients');
    await first.getByTestId('patients').waitFor();
    expect(await findMissingIn(first)).toEqual([]);
  },
  (ROUNDS + 4) * ROUND_MS,
);

it('keeps nothing of a change during which its tab was closed', async () => {
  const system = await dataSystemOf(first);
  // With a small cache, the engine writes a change to the file long before it is complete.
  await system.evaluate(async ({ powersync }) => {
    await powersync.execute('pragma cache_size = -200');
    await powersync.execute('create table notes (version integer, text blob)');
    // 5000 rows of 3000 bytes are about 15 MB. The cache holds 200 KiB, as SQLite reads a negative
    // `cache_size` in KiB.
    await powersync.execute(
      `with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < 5000)
       insert into notes select 0, zeroblob(3000) from numbers`,
    );
  });
  const tab = await openTab();
  await (await dataSystemOf(tab)).evaluate(
    ({ powersync }) =>
      new Promise<void>((resolve, reject) => {
        // `resolve` is called inside the transaction, so the test goes on while the change is
        // still open. A failure before that point reaches the test through `reject`.
        const change = powersync.writeTransaction(async (tx) => {
          await tx.execute('pragma cache_size = -200');
          await tx.execute('update notes set version = 1, text = randomblob(3000)');
          resolve();
          // The tab is closed before it is complete.
          await new Promise(() => {});
        });
        change.catch(reject);
      }),
  );
  await tab.close();
  // A change kept in part would give two versions, 0 and 1, and one kept whole would give just 1.
  const versions = await system.evaluate(({ powersync }) => powersync.getAll('select distinct version from notes'));
  expect(versions).toEqual([{ version: 0 }]);
});
