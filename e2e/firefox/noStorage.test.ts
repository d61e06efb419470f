/*
 * Takes the browser's file storage away before signing in, and checks that the page explains the
 * problem and that signing out still works, leaving no `user.` keys in local storage.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, enterPassword, openClinic } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('says what helps where the browser keeps no data, and lets people leave', async () => {
  const page = await clinic.openDevice();
  // Has to be added before `goto`, as it runs ahead of the page's own scripts at each load.
  await page.addInitScript(() => Reflect.deleteProperty(StorageManager.prototype, 'getDirectory'));
  await page.goto('/auth/sign-in');
  await enterPassword(page, 'owner@demo.quorvelane.test');
  await page.getByText('لا يمكن حفظ بيانات العيادة في هذا المتصفّح').waitFor();
  await page.getByRole('button', { name: 'تسجيل الخروج' }).click();
  await page.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
  await page.getByTestId('welcome-sign-in').waitFor();
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('user.')))).toEqual([]);
});
