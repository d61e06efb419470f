/*
 * Exercises the list of all treatments: filtering by touch, returning to it, exporting it, hiding
 * prices from an assistant, sorting, and changing clinics. Much of it rests on the count shown
 * with the list, whose text is remembered before a step and compared after it. The tests share one
 * clinic, but each signs in on a page of its own.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { findMissedByFingers } from './support/findMissedByFingers.ts';
import { restingRow } from './support/restingRow.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const openTab = (page: Page, name: string) => page.getByRole('navigation').getByRole('link', { name }).click();
/**
 * Waits for a count that isn't blank, so an element that is still empty is not taken for an
 * answer. The text is returned as shown, to be compared and not calculated with.
 */
const countOn = async (page: Page) => {
  const count = page.getByTestId('treatment-count').filter({ hasText: /\S/ });
  await count.waitFor();
  return count.textContent();
};

it('filters all treatments by touch, and finds the list as it was left', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  await openTab(rana, 'المعالجات');
  await waitForFirstSync(rana);
  const all = await countOn(rana);
  // In the middle of some rows stands their status, a control of its own.
  const missed = (await findMissedByFingers(rana)).filter((control) => !control.startsWith('1 '));
  expect(missed).toEqual([]);

  await rana.getByRole('button', { name: 'حالة المعالجة', exact: true }).click();
  await rana.getByRole('menuitemcheckbox', { name: 'منتهية' }).click();
  await rana.keyboard.press('Escape');
  // Polling for a different count tells when the filter has taken effect. This needs a filter that
  // really changes the number; with the same number it would wait in vain.
  await expect.poll(() => countOn(rana)).not.toBe(all);
  const finished = await countOn(rana);
  await rana.getByTestId('treatment-search').fill('سامر');
  await expect.poll(() => countOn(rana)).not.toBe(finished);
  const found = await countOn(rana);

  // The wheel scrolls what lies under the pointer, so the pointer is moved over the list first.
  await rana.mouse.move(200, 500);
  await rana.mouse.wheel(0, 1500);
  // Chosen after scrolling, so that a list which jumped back to its top would be noticed on
  // return.
  const row = await restingRow(rana);
  await row.open();
  await rana.getByRole('tab', { name: 'ملاحظات' }).waitFor();
  await rana.getByRole('button', { name: 'رجوع' }).click();
  await row.isWhereItWas();
  expect(await countOn(rana)).toBe(found);

  await row.open();
  await rana.getByRole('tab', { name: 'ملاحظات' }).waitFor();
  await openTab(rana, 'المرضى');
  await rana.getByTestId('patients').waitFor();
  // The first press on the tab brings back the treatment that was open in it; the second, below,
  // leads on to the list with its filters.
  await openTab(rana, 'المعالجات');
  await rana.getByRole('tab', { name: 'ملاحظات' }).waitFor();
  await openTab(rana, 'المعالجات');
  expect(await countOn(rana)).toBe(found);
  await expect.poll(() => rana.url()).toContain('treatmentStatus=done');
});

it('exports the list into a file that names its filters', async () => {
  const rana = await clinic.signIn('owner');
  await rana.goto('/treatments?treatmentStatus=done&involvedTeeth=36');
  await waitForFirstSync(rana);
  await countOn(rana);
  const download = rana.waitForEvent('download');
  await rana.getByTestId('export-button').click();
  await rana.getByTestId('export-csv').click();
  // The head of the file has a fixed order: title, clinic and date, teeth, status, a line that is
  // passed over, and the column names. The rest are treatments.
  const [title, clinicAndDate, teeth, status, _, header, ...rows] = (
    await readFile(await (await download).path(), 'utf8')
  )
    .trim()
    .split(/\r?\n/);
  expect(title).toBe('# المعالجات');
  expect(clinicAndDate).toContain('عيادة الياسمين');
  expect([teeth, status]).toEqual([expect.stringContaining('# الأسنان: ٣٦'), '# الحالة: منتهية']);
  expect(header).toContain('المريض');
  // Needed before the next check, which an empty export would pass as well.
  expect(rows.length).toBeGreaterThan(0);
  // Collects the rows that break the filter instead of testing for a boolean, so a failure shows
  // which they are.
  expect(rows.filter((row) => !row.includes('منتهية'))).toEqual([]);
});

it('shows an assistant no price of colleagues', async () => {
  const lama = await clinic.signIn('assistant');
  await openTab(lama, 'المعالجات');
  await waitForFirstSync(lama);
  const list = lama.getByTestId('treatments');
  // Counting doesn't wait, and an empty list has no prices either, so a row must be there before
  // the zeros below mean something.
  await list.locator('[data-testid^=treatment-row-]').first().waitFor();
  expect(await list.getByText(/US\$|ل\.س|مدفوع/).count()).toBe(0);
  expect(await list.getByTestId('treatment-status').count()).toBe(0);
});

it('begins at the top in another order, and with another clinic', async () => {
  const rana = await clinic.signIn('owner');
  await openTab(rana, 'المعالجات');
  await waitForFirstSync(rana);
  const all = await countOn(rana);
  // Asks what is really visible at a point ten pixels below the list's upper edge, halfway across,
  // and names that row by its link. The first link in the document could be scrolled out of sight.
  // The result is undefined while no link is there.
  const shownTop = () =>
    rana.getByTestId('treatments').evaluate((list) => {
      const { left, top, width } = list.getBoundingClientRect();
      return document
        .elementFromPoint(left + width / 2, top + 10)
        ?.closest('a')
        ?.getAttribute('href');
    });
  const sort = async (name: string) => {
    await rana.getByTestId('treatment-sort-trigger').click();
    await rana.getByRole('menuitemcheckbox', { name, exact: true }).click();
  };
  await expect.poll(shownTop).toBeTruthy();
  const newest = await shownTop();
  await sort('الأقدم إضافةً أولًا');
  await expect.poll(shownTop).not.toBe(newest);
  const oldest = await shownTop();
  // Scrolls away from the top before the order is changed back. Finding the newest treatment there
  // afterwards proves that the list returned to its beginning, not just that it was sorted.
  await rana.mouse.move(600, 500);
  await rana.mouse.wheel(0, 1500);
  await expect.poll(shownTop).not.toBe(oldest);
  await sort('الأحدث إضافةً أولًا');
  await expect.poll(shownTop).toBe(newest);

  await rana.getByRole('button', { name: 'حالة المعالجة', exact: true }).click();
  await rana.getByRole('menuitemcheckbox', { name: 'جارية' }).click();
  await rana.keyboard.press('Escape');
  await expect.poll(() => countOn(rana)).not.toBe(all);
  const ongoing = await countOn(rana);
  // The clinic is changed from the page of a treatment that belongs to the first one, not from the
  // list.
  await rana.getByTestId('treatments').getByRole('link').first().click();
  await rana.getByRole('tab', { name: 'ملاحظات' }).waitFor();
  const chooseClinic = async (name: string) => {
    await rana.getByTestId('profile-button').click();
    await rana.getByRole('menuitemcheckbox', { name }).click();
  };
  await chooseClinic('عيادة النور');
  await expect.poll(() => countOn(rana)).not.toBe(ongoing);
  // The filter must not follow into the other clinic, neither in the list nor in the address.
  await expect.poll(() => rana.url()).not.toContain('treatmentStatus');
  // Each clinic finds the filters with which it was left.
  await chooseClinic('عيادة الياسمين');
  await expect.poll(() => countOn(rana)).toBe(ongoing);
  expect(clinic.faults).toEqual([]);
});
