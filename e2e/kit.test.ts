import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };
const desktop = { viewport: { width: 1440, height: 900 } };

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const openGallery = async (options: Parameters<Clinic['openDevice']>[0]) => {
  const page = await clinic.openDevice(options);
  await page.goto('/gallery');
  await page.getByRole('heading', { name: 'معرض الواجهة' }).waitFor();
  return page;
};

const findSeriousFaults = async (page: Page) => {
  await page.evaluate(axe);
  const { violations } = await page.evaluate(
    () => (globalThis as unknown as { axe: { run: () => Promise<AxeResults> } }).axe.run() as Promise<AxeResults>,
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 200)).join('\n')}`);
};

it.each([
  ['phone', 'light', phone],
  ['desktop', 'dark', desktop],
] as const)('can be used by everybody on a %s, %s', async (_, colorScheme, device) => {
  const page = await openGallery({ ...device, colorScheme });
  expect(await findSeriousFaults(page)).toEqual([]);
  await page.getByRole('button', { name: 'نافذة', exact: true }).click();
  await page.getByRole('dialog').waitFor();
  expect(await findSeriousFaults(page)).toEqual([]);
  await page.context().close();
});

it('closes one layer with one Escape, and gives the focus back', async () => {
  const page = await openGallery(desktop);
  const opener = page.getByRole('button', { name: 'نافذة', exact: true });
  await opener.focus();
  await page.keyboard.press('Enter');
  const inner = page.getByRole('dialog').getByRole('button', { name: 'قائمة' });
  await inner.click();
  await page.getByRole('menu').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('menu').waitFor({ state: 'detached' });
  await expect.poll(() => inner.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => opener.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(clinic.faults).toEqual([]);
});

it('chooses from a long menu and answers a question, by finger and by keyboard', async () => {
  for (const device of [phone, desktop]) {
    const page = await openGallery(device);
    await page.getByTestId('service-select').click();
    await page.getByRole('combobox', { name: 'بحث' }).fill('لبّية 4998');
    await page.getByText('معالجة لبّية 4998').click();
    await page.getByTestId('service-select').getByText('معالجة لبّية 4998').waitFor();

    await page.getByRole('button', { name: 'حذف', exact: true }).click();
    // Enter must not delete.
    await page.getByTestId('question-dialog').waitFor();
    await page.keyboard.press('Enter');
    await page.getByText('آخر جواب: —').waitFor();
    await page.getByRole('button', { name: 'حذف', exact: true }).click();
    await page.getByTestId('question-dialog').getByRole('button', { name: 'حذف' }).click();
    await page.getByText('آخر جواب: حُذفت').waitFor();
    await page.context().close();
  }
});
