/*
 * Checks the history of changes in the settings: what it tells, to whom, in which digits, and how
 * it behaves when the server is gone. Changes come in by two ways, from a device's local database
 * through the sync and directly on the server, and are then looked up on the page. The tests share
 * one clinic and its rows, so entries from earlier tests can be on the list and each test looks
 * for its own.
 */
import { randomUUID } from 'node:crypto';
import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  // Lets the assistant read the history. Prices have to stay hidden from her even so.
  clinic.setRight('assistant', 'audit_logs.read', 'allow');
});
afterAll(() => clinic.close());

/**
 * Goes by clicks and not by `goto`, which would load the app anew and lose what it remembers of
 * the list, such as the place it was left at.
 */
const openHistory = async (page: Page) => {
  await page.getByTestId('profile-button').click();
  await page.getByRole('menuitem', { name: 'الإعدادات' }).click();
  await page.getByRole('navigation', { name: 'الإعدادات' }).getByRole('link', { name: 'سِجِلّ التغييرات' }).click();
};
const writes = (page: Page) => page.getByTestId(/^audit-group-/);

it('shows the owner what the doctor changed, leads to a record and back to its place, and shows an assistant no price', async () => {
  const { rows } = clinic.server.services;
  const doctor = clinic.memberOf('doctor');
  // Takes a treatment whose patient isn't archived. Comparing with `null` also passes over one
  // without a patient row, where the value would be `undefined`.
  const treatment = rows
    .find('treatments', { assigned_organization_member_id: doctor.id })
    .find(({ patient_profile_id: id }) => rows.read('patient_profiles', id ?? '')?.archived_at === null);
  if (!treatment) throw new Error('The doctor treats nobody');
  const { id, patient_profile_id: patientId } = treatment;
  // Sets a known start, so that the doctor's change below is one from 600 to 650 with a note to
  // find it by.
  clinic.write('treatments', id, { ...treatment, amount: 600, currency: 'USD', notes: null });
  const patient = rows.read('patient_profiles', patientId ?? '');
  const name = `${patient?.first_name} ${patient?.last_name ?? ''}`.trim();

  const [samer, rana, huda] = await Promise.all([
    clinic.signIn('doctor'),
    clinic.signIn('owner', DESKTOP),
    clinic.signIn('assistant', PHONE),
  ]);
  await openHistory(rana);
  // The list is loaded before the change is made, so the new entry has to come through the reload
  // button.
  await writes(rana).first().waitFor();
  const change = (amount: number, notes: string) => ({ id, amount, notes });
  const device = await dataSystemOf(samer);
  await device.evaluate(
    ({ powersync }, { id, amount, notes }) =>
      powersync.execute('update treatments set amount = ?, currency = ?, notes = ? where id = ?', [
        amount,
        'USD',
        notes,
        id,
      ]),
    change(650, 'بعد المراجعة'),
  );
  // The change was made in the doctor's local database and reaches the server with the sync, so
  // the test waits for it here before reloading.
  await expect.poll(() => rows.read('treatments', id)?.amount).toBe(650);

  await rana.getByTestId('reload-history').click();
  const told = writes(rana).filter({ hasText: 'بعد المراجعة' });
  await told.waitFor();
  // `[^]*` also runs across line breaks. The doctor, the patient, the old and the new price have
  // to follow in this order.
  expect(await told.innerText()).toMatch(new RegExp(`سامر عيد[^]*${name}[^]*٦٠٠[^]*٦٥٠`));

  // Scrolled down, the list has to be found again at the same place.
  const linked = writes(rana).filter({ has: rana.getByRole('link') });
  // Finds the first entry that begins more than 150 pixels below the top of the window: with tops
  // at -80, 90 and 210 it is the third. Its id and height together tell how far the list is
  // scrolled.
  const place = () =>
    linked.evaluateAll((items) => {
      const tops = items.map((item) => ({ id: item.dataset.testid, top: item.getBoundingClientRect().top }));
      return tops.find(({ top }) => top > 150);
    });
  const newest = await place();
  // The wheel acts on what lies under the mouse, so the mouse is moved onto the list first.
  await linked.first().hover();
  await rana.mouse.wheel(0, 700);
  await expect.poll(async () => (await place())?.id).not.toBe(newest?.id);
  const left = await place();
  // The same entry has to be first again, and within 5 pixels of its old height: 212 instead of
  // 210 passes, 216 doesn't.
  const isAsLeft = async () => {
    await expect.poll(async () => (await place())?.id).toBe(left?.id);
    expect(Math.abs(((await place())?.top ?? 0) - (left?.top ?? 0))).toBeLessThan(5);
  };
  await device.evaluate(
    ({ powersync }, id) =>
      powersync.execute('update treatments set starts_at = ? where id = ?', ['2024-01-01T09:00:00.000Z', id]),
    id,
  );
  await expect.poll(() => rows.read('treatments', id)?.starts_at).toMatch(/^2024/);
  // Listening starts before the click, or a quick answer would be missed. The pause after it
  // leaves the page time to draw the new entry; checked sooner, the old list would pass unmoved.
  const hasReloaded = rana.waitForResponse(/audit\.timeline/);
  await rana.getByTestId('reload-history').click();
  await (await hasReloaded).finished();
  await rana.waitForTimeout(300);
  // The new entry came in above, without moving the others.
  await isAsLeft();
  const link = rana
    .getByTestId(left?.id ?? '')
    .getByRole('link')
    .first();
  const href = await link.getAttribute('href');
  await link.click();
  await rana.getByRole('dialog', { name: 'الإعدادات' }).waitFor({ state: 'detached' });
  expect(rana.url()).toContain(href);
  // A second profile button would mean that the app stands on the page twice.
  expect(await rana.getByTestId('profile-button').count()).toBe(1);
  await openHistory(rana);
  await isAsLeft();

  // Keeps the raw answers of the server. A price that is sent but not drawn would escape a check
  // of the visible text.
  const answers: string[] = [];
  huda.on('response', async (response) => {
    if (response.url().includes('audit.timeline')) answers.push(await response.text());
  });
  await openHistory(huda);
  const toldHuda = writes(huda).filter({ hasText: 'بعد المراجعة' });
  await toldHuda.waitFor();
  expect(await toldHuda.innerText()).toContain(name);
  expect(await toldHuda.innerText()).not.toMatch(/٦٠٠|٦٥٠|US\$/);
  // Finds either price as a plain value, `"amount":650`, or as the earlier one of a change,
  // `"amount":{"before":600`.
  expect(answers.join()).not.toMatch(/"amount":\{?"?(before":)?6[05]0/);
  expect(clinic.faults).toEqual([]);
});

/** What the page says of changed values, in the order in which people read it: from right to left. */
const readChanges = async (page: Page): Promise<string[]> => {
  const changes = await page.getByText('←').evaluateAll((arrows) =>
    arrows.map((arrow) => {
      // The values beside the arrow may be bare text without an element of their own. Ranges can
      // measure them all the same: one covers all of the parent before the arrow, the other all
      // after it.
      const [before, after] = [document.createRange(), document.createRange()];
      before.selectNodeContents(arrow.parentElement as Element);
      after.selectNodeContents(arrow.parentElement as Element);
      before.setEndBefore(arrow);
      after.setStartAfter(arrow);
      const parts = [before, arrow, after].map((part) => ({
        text: 'textContent' in part ? part.textContent : part.toString(),
        right: part.getBoundingClientRect().right,
      }));
      // Sorts by the right edge, as the eye meets the parts. With edges at 400, 360 and 330, the
      // part at 400 is read first. Values drawn the wrong way round come out as `135 ← 120`,
      // though the order in the document is correct.
      return parts
        .sort((a, b) => b.right - a.right)
        .map(({ text }) => text)
        .join('');
    }),
  );
  // Direction marks can't be seen, but would make equal texts differ in the comparison.
  return changes.map(dropDirectionMarks);
};

it('tells what a value was before what it is, in Arabic and Western digits and Latin letters', async () => {
  const { services } = clinic.server;
  const { rows, store } = services;
  const { organization_id, id: assigned_organization_member_id } = clinic.memberOf('doctor');
  const userId = clinic.memberOf('owner').user_id ?? '';
  const patient = { organization_id, first_name: 'Karim', org_local_id: '120' };
  const patient_profile_id = clinic.add('patient_profiles', patient);
  const treatment = { patient_profile_id, assigned_organization_member_id };
  // The share is stored as a fraction and shown in percent: 0.4 and 0.6 appear as 40% and 60%.
  const share = (assigned_organization_member_profit_share: number) => ({
    ...treatment,
    assigned_organization_member_profit_share,
  });
  const treatmentId = clinic.add('treatments', share(0.4));
  // Both changes are stored together or not at all, under one batch and in the owner's name.
  store.transaction(() => {
    const rana = { userId, batchId: randomUUID() };
    const changed = { ...patient, first_name: 'Kareem', org_local_id: '135' };
    applyChange(services, rana, { table: 'patient_profiles', id: patient_profile_id, row: changed });
    applyChange(services, rana, { table: 'treatments', id: treatmentId, row: share(0.6) });
  });

  const page = await clinic.signIn('owner', DESKTOP);
  await openHistory(page);
  const inArabicDigits = ['Karim ← Kareem', '١٢٠ ← ١٣٥', '٤٠٪ ← ٦٠٪'];
  // Asks that these three be among the changes shown, as the page may list others too.
  await expect.poll(() => readChanges(page)).toEqual(expect.arrayContaining(inArabicDigits));
  const [preferences] = rows.find('organization_preferences', { organization_id });
  // The page stays open, so the new setting has to reach it and redraw the digits without a
  // reload.
  clinic.write('organization_preferences', preferences?.id ?? '', { ...preferences, numbering_system: 'latn' });
  const inWesternDigits = ['Karim ← Kareem', '120 ← 135', '40% ← 60%'];
  await expect.poll(() => readChanges(page)).toEqual(expect.arrayContaining(inWesternDigits));
  expect(clinic.faults).toEqual([]);
});

it('says that the server can’t be reached, and fills by itself once it can', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  await rana.goto('/settings');
  const entry = rana.getByRole('link', { name: 'سِجِلّ التغييرات' });
  // The settings have to be on the page before the server stops, as they couldn't be loaded
  // afterwards.
  await entry.waitFor();
  await clinic.server.stop();
  await entry.click();
  await rana.getByText('لم يُجِب الخادم').waitFor();
  await clinic.server.restart();
  // Nothing is pressed after the restart, so the page has to ask again on its own.
  await writes(rana).first().waitFor();
  expect(clinic.faults).toEqual([]);
});
