/*
 * Changes how the application looks and measures the result in the browser's computed styles. Two
 * pages, the owner's and an assistant's, are signed in once and stay on the appearance settings,
 * so the second test starts from what the first has left. Comparing the two pages shows which
 * changes stay with one person and which reach the whole clinic. The last test signs in on a phone
 * of its own and walks through the settings.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { findClipped } from './support/findClipped.ts';

const APPEARANCE = '/settings/appearance';
/** The heading while the clinic's data is being opened, before any page. */
const OPENING = 'جارٍ فتح البيانات';

let clinic: Clinic;
let rana: Page;
let assistant: Page;
beforeAll(async () => {
  clinic = await openClinic();
  [rana, assistant] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('assistant', PHONE)]);
  await Promise.all([rana.goto(APPEARANCE), assistant.goto(APPEARANCE)]);
});
afterAll(() => clinic.close());

/** What the preferences change: the title's colour and size, the spacing, and the main colour. */
const looksOf = (page: Page) =>
  page
    .getByRole('heading', { name: 'المظهر' })
    .last()
    .evaluate((title) => {
      const { color, fontSize } = getComputedStyle(title);
      const styles = getComputedStyle(document.documentElement);
      // `parseFloat` drops the unit, so '20px' becomes 20 and sizes can be compared as numbers.
      // The spacing and main colour are custom properties, read from the root element.
      return {
        ink: color,
        letters: Number.parseFloat(fontSize),
        space: Number.parseFloat(styles.getPropertyValue('--s-4')),
        primary: styles.getPropertyValue('--color-primary-600'),
      };
    });

it('draws at once in another theme, density and letter size, for one person alone, and again after a reload', async () => {
  // The assistant's looks are read too, to show at the end that they have not changed.
  const [before, ofAssistant] = await Promise.all([looksOf(rana), looksOf(assistant)]);
  await rana.getByTestId('pref-theme-dark').click();
  await rana.getByTestId('pref-density-comfortable').click();
  // The second choice must replace the first: the spacing is expected below 16 further down.
  await rana.getByTestId('pref-density-compact').click();
  // The slider runs from right to left, so the left arrow makes the letters larger.
  await rana.getByRole('slider', { name: 'حجم النص' }).press('ArrowLeft');
  await rana.getByTestId('pref-font-size-value').getByText('كبير').waitFor();
  const after = await looksOf(rana);
  expect(after.ink).not.toBe(before.ink);
  expect(after.letters).toBeGreaterThan(before.letters);
  expect(after.space).toBeLessThan(16);
  await rana.reload();
  await rana.getByTestId('pref-font-size').waitFor();
  expect(await looksOf(rana)).toEqual(after);
  expect(await looksOf(assistant)).toEqual(ofAssistant);
});

it('draws everybody’s application in the colour that the owner chooses; an assistant reads why they can’t', async () => {
  const { primary } = await looksOf(assistant);
  await assistant.getByText('ويتطلّب تغييره صلاحية تعديل إعدادات العيادة').waitFor();
  const colors = assistant.getByTestId('primary-color').getByRole('radio');
  // The assistant can't choose this colour, but the same button must show as checked once the
  // owner has.
  expect(await colors.nth(1).isDisabled()).toBe(true);
  await rana.getByTestId('primary-color').getByRole('radio').nth(1).click();
  await expect.poll(async () => (await looksOf(assistant)).primary).not.toBe(primary);
  await expect.poll(() => colors.nth(1).getAttribute('aria-checked')).toBe('true');
});

it('cuts off nothing on any page of the settings with the largest letters on a phone', async () => {
  const phone = await clinic.signIn('owner', PHONE);
  await phone.goto(APPEARANCE);
  await phone.getByRole('slider', { name: 'حجم النص' }).press('ArrowLeft');
  await phone.getByRole('slider', { name: 'حجم النص' }).press('ArrowLeft');
  await phone.getByTestId('pref-font-size-value').getByText('كبير جدًا').waitFor();
  await phone.goto('/settings');
  const links = phone.locator('a[href^="/settings/"]');
  await links.first().waitFor();
  // The addresses are copied as text first, since the links are gone as soon as the phone leaves
  // this page.
  const pages = await links.evaluateAll((found) => found.map((link) => link.getAttribute('href') ?? ''));
  expect(pages).toContain(APPEARANCE);
  for (const address of ['/settings', '/settings/team/invites', ...pages]) {
    await phone.goto(address);
    // A heading other than the opening one, and no progress bar, mean that the page itself is
    // drawn. Measured sooner, a half-loaded page could pass.
    await phone.getByRole('heading').filter({ hasNotText: OPENING }).first().waitFor();
    await expect.poll(() => phone.getByRole('progressbar').count()).toBe(0);
    // The address stands on both sides, so a failure names the page along with what is cut off
    // there.
    expect([address, ...(await findClipped(phone))]).toEqual([address]);
  }
});
