/*
 * Tests the sheet with the news: first how its pages are turned, then when it opens by itself. The
 * second test writes a tip to the server, dismisses it on one device and expects another device of
 * the same person to stay quiet, even after the server has stopped.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { tipId } from '../apps/server/src/tips/addMissingTips.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { fingerOn } from './support/fingerOn.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const showsPage = (device: Page, name: string) => device.getByRole('heading', { name, exact: true }).waitFor();

it('turns the pages by finger, dot and key, each from where the last one led', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  await rana.getByTestId('profile-button').tap();
  await rana.getByRole('menuitem', { name: 'ما الجديد؟' }).tap();
  const first = rana.getByRole('heading', { name: 'المهام في التقويم' });
  // Waits until the sheet has come to rest.
  await first.tap({ trial: true });
  // Measured only now, because the finger has to touch at the height of the heading where it
  // finally lies.
  const { y = 0 } = (await first.boundingBox()) ?? {};
  const finger = await fingerOn(rana);
  await finger({ x: 60, y: y + 10 }, 25, 0);
  await showsPage(rana, 'ساعات عمل العيادة');
  await rana.getByRole('button', { name: 'الصفحة ١٠ من ١١' }).tap();
  await showsPage(rana, 'رصيد المريض وحساب الطبيب');
  // The key has to go on from the tenth page, where the dot led, and not from the one the finger
  // had reached.
  await rana.keyboard.press('ArrowLeft');
  await showsPage(rana, 'البحث في المواعيد');
  await rana.getByRole('button', { name: 'تمّ' }).tap();
  await rana.getByTestId('whats-new').waitFor({ state: 'detached' });
});

it('opens by itself once, on only one of two devices, and not again without a network', async () => {
  const samer = await clinic.signIn('doctor', DESKTOP);
  const type = 'appointment_search_2026';
  // Is written while the page is open, so the sheet has to appear without a reload.
  clinic.write('tips', tipId(type), { type, intrusive: 1, created_at: new Date().toISOString() });
  await samer.getByTestId('whats-new').waitFor();
  await samer.getByTestId('layer-close-button').click();
  const dismissed = () =>
    clinic.server.services.rows.find('user_preferences', { user_id: clinic.memberOf('doctor').user_id })[0]
      ?.whats_new_dismissed_intrusive_tips;
  // The dismissal is kept with the user on the server. The phone signs in only after it has
  // arrived there, as it could not know of it earlier.
  await expect.poll(dismissed).toBe(JSON.stringify([type]));

  const phone = await clinic.signIn('doctor', PHONE);
  // The phone, too: it may still be loading parts of the page.
  for (const device of [samer, phone]) await waitForAppCache(device);
  await clinic.server.stop();
  await samer.reload();
  // The application only gives up waiting for the server after four seconds.
  await samer.waitForTimeout(6000);
  for (const device of [samer, phone]) {
    await device.getByTestId('profile-button').waitFor();
    // Counting doesn't wait for anything, so a sheet that opens late is only caught thanks to the
    // pause above.
    expect(await device.getByTestId('whats-new').count()).toBe(0);
  }
  expect(clinic.faults).toEqual([]);
});
