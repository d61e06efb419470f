import type { Page, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { sendFile } from './support/sendFile.ts';

const MB = 1024 * 1024;

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const openTab = async (page: Page) => {
  const tab = await page.context().newPage();
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  return tab;
};

it('goes on in another tab when the one that sends a file is closed, and sends only what is missing', async () => {
  const first = await clinic.signIn('owner');
  const second = await openTab(first);
  for (const tab of [first, second]) await (await dataSystemOf(tab)).evaluate((system) => system.ensureDocuments());
  const sent: string[] = [];
  let isFirstClosed = false;
  await first.context().route('**/objects/**', async (route: Route) => {
    const part = new URL(route.request().url()).searchParams.get('part') ?? '';
    // The last part doesn't get through from the first tab.
    if (part === '3' && !isFirstClosed) return;
    await route.continue();
    sent.push(part);
  });
  // The second tab wishes, and the first one sends.
  const id = await sendFile(second, 12 * MB);
  const uploaded = () => clinic.server.services.rows.read('files', id)?.upload_status;
  await expect.poll(() => sent.toSorted()).toEqual(['1', '2']);
  expect(uploaded()).not.toBe('succeeded');
  isFirstClosed = true;
  await first.close();
  await expect.poll(uploaded).toBe('succeeded');
  expect(sent.toSorted()).toEqual(['1', '2', '3']);
  expect(clinic.faults).toEqual([]);
});
