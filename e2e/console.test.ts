/*
 * Follows what platform operators do in the console to the pages of those it concerns. In the
 * first test an operator whose last code is too old publishes an alert after entering a new one;
 * an assistant's open page must show it and later drop it, and must offer that assistant no way
 * into the console. In the second, a reseller creates an account with a clinic, and its dentist
 * signs in on another phone by a code. Both tests share one clinic and note its faults.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { DOUBLE_TAP_MS } from './support/doubleTap.ts';
import { expireToken } from './support/expireToken.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const SOON_MS = 2000;
const TEXT = 'صيانة الليلة من الثانية حتى الثالثة';

it('shows an open clinic what an operator publishes after a fresh code, and leads nobody else to the console', async () => {
  const [huda, operator] = await Promise.all([
    clinic.signIn('assistant', DESKTOP),
    clinic.signInOperator('owner', PHONE),
  ]);
  const { accounts, store } = clinic.server.services;
  const { id = '' } = accounts.findAccount({ email: 'platform-owner@demo.quorvelane.test' }) ?? {};
  // Six minutes back, in seconds: 6 × 60 = 360 less than now. That is old enough for the server to
  // ask for a new code when the alert is sent.
  const amr = [{ method: 'mfa/phone', timestamp: Math.floor(Date.now() / 1000) - 6 * 60 }];
  store.sqlite.prepare('update sessions set amr = ? where account_id = ?').run(JSON.stringify(amr), id);
  // The page has to renew its token, which says when the code was entered.
  await expireToken(operator);
  await operator.goto('/settings/superadmin/alerts');
  await operator.getByTestId('add-system-alert-fab').click();
  await operator.getByTestId('alert-message-ar').fill(TEXT);
  for (const step of ['الجمهور', 'المدّة', 'المراجعة']) {
    await operator.getByTestId('wizard-next').click();
    await operator.getByTestId('wizard-step-indicator-title').getByText(step).waitFor();
    // The next step has its button in the same place, so the clicks are kept further apart than a
    // double tap.
    await operator.waitForTimeout(DOUBLE_TAP_MS);
  }
  await operator.getByTestId('form-submit').click();
  // The first submit only brings up this question; the alert is published once the code is sent.
  await operator.getByTestId('step-up-code').fill(await clinic.readOperatorCode('owner'));
  await operator.getByTestId('step-up').getByTestId('form-submit').click();
  const strip = huda.getByTestId(/^system-alert-/).filter({ hasText: TEXT });
  await operator.getByTestId('create-alert-wizard').waitFor({ state: 'detached' });
  // Nobody reloads Huda's page: the alert must get there by itself within two seconds.
  await strip.waitFor({ timeout: SOON_MS });

  await operator.getByRole('button', { name: 'خيارات التنبيه' }).click();
  await operator.getByRole('menuitem', { name: 'حذف التنبيه' }).click();
  await operator.getByRole('button', { name: 'حذف', exact: true }).click();
  await strip.waitFor({ state: 'detached' });

  await huda.getByTestId('profile-button').click();
  await huda.getByRole('menuitem', { name: 'الإعدادات' }).click();
  // Shows that the list of settings is there, so that the count of 0 in the next line means
  // something.
  await huda.getByRole('link', { name: 'الأمان' }).waitFor();
  expect(await huda.getByRole('link', { name: 'إدارة المنصّة' }).count()).toBe(0);
  // Read before the console's address is opened below: up to here, the browser must not have
  // loaded any of its scripts.
  const scripts = await huda.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name));
  expect(scripts.filter((name) => /\/console-\w+\.js/.test(name))).toEqual([]);
  await huda.goto('/settings/superadmin/alerts');
  await huda.getByText(/الدخول غير مُصرّح لك|هذا القسم يتطلّب التحقق بخطوتين/).waitFor();
  expect(clinic.faults).toEqual([]);
});

it('creates an account with a clinic from a pasted message, and lets its dentist in by a code', async () => {
  const reseller = await clinic.signInOperator('reseller', PHONE);
  // Needed because the test writes the message to the clipboard itself, and the page reads it from
  // there.
  await reseller.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await reseller.goto('/settings/superadmin/users');
  await reseller.getByTestId('create-user-fab').click();
  await reseller.evaluate(() => navigator.clipboard.writeText('د. سارة: Sara@Clinic.example، ٠٩٤٤ ٣٢١ ٦٥٤'));
  await reseller.getByTestId('paste-identity').click();
  const goOn = async (step: string) => {
    await reseller.getByTestId('wizard-next').click();
    await reseller.getByTestId('wizard-step-indicator-title').getByText(step).waitFor();
    await reseller.waitForTimeout(DOUBLE_TAP_MS);
  };
  await goOn('الاسم');
  await reseller.getByTestId('create-user-first-name').fill('سارة');
  await reseller.getByTestId('create-user-last-name').fill('النجّار');
  await goOn('العيادة');
  await reseller.getByTestId('org-mode-new').click();
  await reseller.getByTestId('organization-name-input').fill('عيادة البيلسان');
  await goOn('الأدوار');
  await goOn('المراجعة');
  await reseller.getByTestId('form-submit').click();
  // The account must exist before Sara asks for a code.
  await reseller.getByText('عيادة البيلسان').waitFor();

  const sara = await clinic.openDevice(PHONE);
  await sara.goto('/auth/sign-in');
  // In the pasted message the address has capitals; written small, it must lead to the same
  // account.
  await sara.getByTestId('email-or-phone-input').fill('sara@clinic.example');
  await sara.getByTestId('sign-in-button').click();
  await sara.getByTestId('magic-link-code-input').fill(await clinic.readCode('sara@clinic.example'));
  await sara.getByTestId('submit-code-button').click();
  const [made] = clinic.server.services.rows.find('organizations', { name: 'عيادة البيلسان' });
  await sara.waitForURL(`**/setup?*org=${made?.id}*`);
  expect(clinic.faults).toEqual([]);
});
