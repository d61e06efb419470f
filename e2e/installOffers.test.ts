/*
 * Covers three ways to get the application: the browser's own question on a computer, a banner
 * that leads to the website on an Android phone, and written steps on an iPad. Each test signs in
 * on a device of its own, and the device's description decides which offer appears.
 */
import { remoteFlagKeys } from '@quorvelane/domain/remoteFlags';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { featureSwitchesOf } from '../apps/server/src/analytics/featureSwitches.ts';
import { ANDROID_PHONE } from './support/androidPhone.ts';
import { type Clinic, DESKTOP, openClinic, PHONE, signOutOn } from './support/clinic.ts';

/**
 * The iPad test puts this in place of the phone's user agent and keeps the phone's other settings,
 * apart from the size.
 */
const IPAD = 'Mozilla/5.0 (iPad; CPU OS 18_0 like Mac OS X) Version/18.0 Mobile/15E148 Safari/604.1';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  // Lets people hide the banner, which a new server doesn't.
  featureSwitchesOf(clinic.server.services.store).save(remoteFlagKeys);
});
afterAll(() => clinic.close());

it('asks once whether a computer shall have the application', async () => {
  const huda = await clinic.signIn('assistant', DESKTOP);
  await huda.evaluate(() => {
    const prompt = async () => document.body.append('Install?');
    // It must be cancelable, or preventDefault would have no effect and the check below would
    // fail.
    const question = new Event('beforeinstallprompt', { cancelable: true });
    // A plain Event lacks prompt and userChoice, so they are added. Listeners run before
    // dispatchEvent returns, which is why defaultPrevented can be read straight after it.
    dispatchEvent(Object.assign(question, { prompt, userChoice: Promise.resolve({ outcome: 'dismissed' }) }));
    if (!question.defaultPrevented) throw new Error('The browser would ask by itself');
  });
  const install = huda.getByRole('button', { name: 'تثبيت التطبيق' });
  await install.click();
  await huda.getByText('Install?').waitFor();
  // The answer was "dismissed", and the button must go all the same.
  await install.waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});

it('offers the application in the browser of a phone, until somebody hides the offer', async () => {
  const phone = await clinic.signIn('doctor', ANDROID_PHONE);
  const banner = phone.getByTestId('install-app-banner');
  // Starts listening before the click, as the new page could otherwise open unnoticed.
  const [website] = await Promise.all([
    phone.context().waitForEvent('page'),
    banner.getByRole('button', { name: 'تثبيت التطبيق' }).click(),
  ]);
  await website.getByRole('heading', { name: 'الحصول على التطبيق' }).waitFor();
  expect(website.url()).toBe(`${clinic.url}/website#download`);
  await website.close();

  await banner.getByRole('button', { name: 'إخفاء' }).click();
  await banner.waitFor({ state: 'detached' });
  // Another member signs in on the same phone: the banner stays hidden for them too, while the
  // profile menu still has the offer.
  await signOutOn(phone);
  await phone.getByTestId('welcome-sign-in').waitFor();
  await clinic.signInOn(phone, 'receptionist');
  await phone.getByTestId('profile-button').click();
  await phone.getByTestId('install-app').waitFor();
  // The banner only appears once nobody has touched the page for a moment.
  await phone.waitForTimeout(1500);
  expect(await banner.count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('tells people with an iPad how to do it themselves', async () => {
  const ipad = await clinic.signIn('receptionist', {
    ...PHONE,
    viewport: { width: 820, height: 1180 },
    userAgent: IPAD,
  });
  await ipad.getByTestId('install-app-banner').getByRole('button', { name: 'كيف؟' }).click();
  await ipad.getByRole('dialog', { name: 'إضافة إلى الشاشة الرئيسية' }).waitFor();
  expect(await ipad.getByTestId('ios-install-instructions').getByRole('listitem').count()).toBe(3);
  expect(clinic.faults).toEqual([]);
});
