/*
 * Drives the security settings in a real browser and checks the outcome on screen and, in places,
 * in the server's own services. The tests share one clinic and mostly one page, which beforeAll
 * signs in as the doctor, so they depend on the order they are written in: the password, the phone
 * number and the e-mail address each stay as the test before left them. Tests that need another
 * account open a device of their own. Sent codes come from clinic.readCode, and authenticator
 * codes are computed with totpCode from the secret shown on the page.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { totpCode } from '../apps/server/src/auth/secondFactors/totp.ts';
import { addAuthenticator } from './support/addAuthenticator.ts';
import { type Clinic, openClinic, PASSWORD, PHONE, signOutOn } from './support/clinic.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';

let clinic: Clinic;
/**
 * Signed in once and used by every test that declares no page of its own. The two tests at the end
 * shadow it with a new device.
 */
let page: Page;
beforeAll(async () => {
  clinic = await openClinic();
  page = await clinic.signIn('doctor');
  await page.goto('/settings');
  await page.getByRole('link', { name: 'الأمان' }).click();
});
afterAll(() => clinic.close());

const email = 'doctor@demo.quorvelane.test';

it('changes the password and adds a number to sign in with', async () => {
  await page.getByTestId('open-change-password').click();
  await page.getByTestId('current-password-input').fill(PASSWORD);
  await page.getByTestId('new-password-input').fill('another-1234');
  await page.getByTestId('confirm-password-input').fill('another-1234');
  await page.getByTestId('change-password').click();
  // The button disappears together with its dialog. Waiting for that keeps the next click from
  // meeting a dialog that is still open.
  await page.getByTestId('change-password').waitFor({ state: 'detached' });

  await page.getByTestId('open-add-phone').click();
  await page.getByTestId('add-phone-input').fill('+963 944 700 002');
  await page.getByTestId('send-phone-code').click();
  await page.getByTestId('phone-verify-code-input').waitFor();
  // Codes are filed under the bare digits, so +963 944 700 002 is looked up as 963944700002.
  await page.getByTestId('phone-verify-code-input').fill(await clinic.readCode('963944700002'));
  await page.getByTestId('verify-phone').click();
  await page.getByTestId('dialog-done').click();
  await page.getByTestId('open-add-phone').click();
  // The same number in its local form: the leading 0 stands for 963, so 0944 700 002 also becomes
  // 963944700002. The page has to recognise it as the current number instead of sending another
  // code.
  await page.getByTestId('add-phone-input').fill('0944 700 002');
  await page.getByTestId('send-phone-code').click();
  await page.getByText('هذا هو رقم هاتفك الحالي.').waitFor();
  await page.getByTestId('layer-close-button').click();
  const account = clinic.server.services.accounts.findAccount({ email });
  expect(account?.phone).toBe('963944700002');
  expect(await clinic.server.services.accounts.hasPassword(account, 'another-1234')).toBe(true);

  await page.getByTestId('unlink-phone').click();
  await page.getByRole('button', { name: 'نعم، إلغاء الربط' }).click();
  await page.getByTestId('unlink-phone').waitFor({ state: 'detached' });
  // The account is looked up again because the one found above was read before the number was
  // unlinked.
  expect(clinic.server.services.accounts.findAccount({ email })?.phone).toBeNull();
});

it('changes the e-mail address by two codes that arrive one after the other', async () => {
  await page.getByTestId('change-email').click();
  // The current address in capitals has to count as the same address, so the comparison must
  // ignore case.
  await page.getByTestId('new-email-input').fill(email.toUpperCase());
  await page.getByTestId('request-email-change').click();
  await page.getByText('هذا هو بريدك الحالي.').waitFor();
  await page.getByTestId('new-email-input').fill('Sami@new.test');
  await page.getByTestId('request-email-change').click();
  await page.getByTestId('new-email-code-input').fill(await clinic.readCode('sami@new.test'));
  await page.getByTestId('verify-email-change').click();
  // One code is not enough. The new address has been proved here, and the change stays pending
  // until the code sent to the old address is entered as well.
  await page.getByText('قد يتطلب إتمام التغيير تأكيد البريد الآخر').waitFor();
  await page.getByTestId('current-email-code-input').fill(await clinic.readCode(email));
  await page.getByTestId('verify-email-change').click();
  await page.getByTestId('verify-email-change').waitFor({ state: 'detached' });
  expect(await page.getByTestId('new-email-input').count()).toBe(0);
  await page.getByText('sami@new.test').waitFor();
});

/**
 * Saves a name through the profile page and returns only when the server has it. The account must
 * already exist, because its id is looked up once, while the profile row is read again on each
 * poll. The contact is an e-mail address or a phone number, since some accounts here have only one
 * of them.
 */
const enterName = async (page: Page, contact: { email: string } | { phone: string }, first: string, last: string) => {
  await page.goto('/settings/profile');
  await page.getByTestId('profile-first-name').fill(first);
  await page.getByTestId('profile-last-name').fill(last);
  await page.getByTestId('profile-save').click();
  const { accounts, rows } = clinic.server.services;
  const user_id = accounts.findAccount(contact)?.id ?? '';
  await expect.poll(() => rows.find('user_profiles', { user_id })[0]?.last_name).toBe(last);
};

it('says why an account with Google cannot be linked', async () => {
  // A second device lets Layla sign in to her own account while the doctor stays signed in on the
  // shared page.
  const layla = await clinic.openDevice();
  await layla.goto('/');
  await layla.getByTestId('google-sign-in').click();
  await layla.getByRole('button', { name: 'ليلى نصّار' }).click();
  await clinic.passFirstSteps(layla);
  // An account without a name and a clinic would give up its address to whoever proves it.
  await enterName(layla, { email: 'layla@gmail.test' }, 'ليلى', 'نصّار');
  // Back on the doctor's page, which the previous test left on the security settings. The chosen
  // Google account already opens Layla's account, so linking it has to be refused.
  await page.getByTestId('link-google').click();
  await page.getByRole('button', { name: 'ليلى نصّار' }).click();
  await page.getByText('أو أن هذا الحساب مرتبط بمستخدم آخر').waitFor();
  await page.getByRole('button', { name: 'حسنًا' }).click();

  // Once unlinked, it no longer opens its own account either.
  await layla.goto('/settings/security');
  await layla.getByTestId('unlink-google').click();
  await layla.getByRole('button', { name: 'نعم، إلغاء الربط' }).click();
  // The offer to link again shows that the unlinking is complete. Signing out earlier could cut it
  // short.
  await layla.getByTestId('link-google').waitFor();
  await signOutOn(layla);
  await layla.getByTestId('google-sign-in').click();
  await layla.getByRole('button', { name: 'ليلى نصّار' }).click();
  await layla.getByText('أُلغي ربط حساب Google أو Apple هذا بحسابك').waitFor();
});

/** Adds an authenticator application, and gives its secret. */
const addAuthenticatorApp = async (page: Page) => {
  await page.getByTestId('add-totp').click();
  await page.getByTestId('totp-friendly-name-input').fill('هاتفي');
  await page.getByTestId('enroll-totp').click();
  const secret = (await page.getByTestId('totp-secret').textContent()) ?? '';
  await page.getByTestId('totp-next').click();
  await page.getByTestId('other-sessions-note').waitFor();
  // Computed from the secret just read from the page, as an authenticator application would do it,
  // for the present moment.
  await page.getByTestId('totp-code-input').fill(totpCode(secret));
  await page.getByTestId('activate-totp').click();
  await page.getByTestId('dialog-done').click();
  await page.getByTestId('factor-totp').getByText('مفعّل').waitFor();
  return secret;
};

it('adds an authenticator application, and takes it away only after its code', async () => {
  const secret = await addAuthenticatorApp(page);

  await page.getByRole('button', { name: 'إلغاء هذه الطريقة' }).click();
  await page.getByRole('button', { name: 'نعم، إلغاء التفعيل' }).click();
  // Asks for the code of 30 seconds from now. With steps of 30 seconds, a code used in step 100
  // for the activation is followed here by that of step 101 or later, so the same step is not used
  // twice. The server has to accept a code one step ahead of its clock.
  await page.getByTestId('step-up-code').fill(totpCode(secret, Date.now() + 30_000));
  await page.getByRole('button', { name: 'تأكيد' }).click();
  await page.getByTestId('factor-totp').waitFor({ state: 'detached' });
});

onlyInChromium('registers a passkey and signs in with it', async () => {
  await addAuthenticator(page);
  await page.getByTestId('add-passkey').click();
  await page.getByTestId('passkey-friendly-name-input').fill('حاسوب العيادة');
  await page.getByTestId('register-passkey').click();
  await page.getByTestId('dialog-done').click();
  await page.getByTestId('passkey').getByText('حاسوب العيادة').waitFor();

  // The passkey has to open the account without a password or a code. It also leaves the shared
  // page signed in again for the next test.
  await signOutOn(page);
  await page.getByTestId('welcome-sign-in').click();
  await page.getByTestId('passkey-sign-in-button').click();
  await page.getByTestId('profile-button').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('finishes or removes a phone that was only half added, and lets its codes move to a new number', async () => {
  // Goes to the page by its address, because the passkey test ends elsewhere when it runs and is
  // skipped in other browsers.
  await page.goto('/settings/security');
  const phone = '963944700003';
  // A locator is resolved anew at each use, so this one still fits after the factor has been
  // removed, added again and moved to another number.
  const factor = page.getByTestId('factor-phone');
  // Starts adding the phone and closes the layer at the code, which leaves the factor waiting for
  // its activation. It runs twice, because one half-added phone is removed and the other is
  // finished.
  const breakOff = async () => {
    await page.getByTestId('add-phone-mfa').click();
    await page.getByTestId('phone-mfa-input').fill(`+${phone}`);
    await page.getByTestId('enroll-phone-mfa').click();
    await page.getByTestId('phone-mfa-code-input').waitFor();
    await page.getByTestId('layer-close-button').click();
    await factor.getByText('بانتظار التفعيل').waitFor();
  };
  await breakOff();
  await page.getByRole('button', { name: 'إلغاء هذه الطريقة' }).click();
  // Without exact, the name would also match any button that merely contains this word.
  await page.getByRole('button', { name: 'إزالة', exact: true }).click();
  await factor.waitFor({ state: 'detached' });

  await breakOff();
  await factor.click();
  await page.getByTestId('resume-phone-mfa').click();
  await page.getByTestId('phone-mfa-code-input').fill(await clinic.readCode(phone));
  await page.getByTestId('activate-phone-mfa').click();
  await factor.getByText('مفعّل').waitFor();

  // A new number takes the codes along, if its owner wants that.
  const newPhone = '963944700004';
  await page.getByTestId('open-add-phone').click();
  await page.getByTestId('add-phone-input').fill(`+${newPhone}`);
  await page.getByTestId('send-phone-code').click();
  await page.getByTestId('phone-verify-code-input').fill(await clinic.readCode(newPhone));
  await page.getByTestId('verify-phone').click();
  // The page shows the last four digits in Arabic numerals: ٠٠٠٣ is the end of 963944700003, the
  // number that still receives the codes.
  await page.getByTestId('factor-left-behind').getByText('٠٠٠٣').waitFor();
  await page.getByTestId('move-phone-factor').click();
  // A second code to the same number: the first proved it for the account, this one activates it
  // as a factor.
  await page.getByTestId('phone-mfa-code-input').fill(await clinic.readCode(newPhone));
  await page.getByTestId('activate-phone-mfa').click();
  await factor.getByText('٠٠٠٤').waitFor();
  // The factor has moved to the new number. Two entries would mean that the old one had stayed
  // beside it.
  expect(await factor.count()).toBe(1);
  expect(clinic.faults).toEqual([]);
});

/**
 * Needs a device that is not signed in and a number without an account. Each caller therefore
 * passes a number of its own.
 */
const signUpByPhone = async (page: Page, phone: string) => {
  await page.goto('/auth/sign-up');
  await page.getByTestId('email-or-phone-input').fill(`+${phone}`);
  await page.getByTestId('sign-up-button').click();
  await page.getByTestId('otp-input').fill(await clinic.readCode(phone));
  await page.getByTestId('verify-otp-button').click();
  await clinic.passFirstSteps(page);
};

it('adds an e-mail address to an account that was opened by phone, and signs in with it', async () => {
  const page = await clinic.openDevice(PHONE);
  const email = 'hala@clinic.test';
  await signUpByPhone(page, '963944700021');
  await page.goto('/settings/security');
  const secret = await addAuthenticatorApp(page);

  await page.getByTestId('change-email').click();
  await page.getByTestId('add-email-input').fill(' \u2066Hala@Clinic.test\u2069 ');
  await page.getByTestId('send-email-code').click();
  // A wrong code must leave the form open, so that the right one can be entered in the same field.
  await page.getByTestId('email-verify-code-input').fill('000000');
  await page.getByTestId('verify-email').click();
  await page.getByText('الرمز غير صحيح').waitFor();
  await page.getByTestId('email-verify-code-input').fill(await clinic.readCode(email));
  await page.getByTestId('verify-email').click();
  await page.getByTestId('dialog-done').click();
  await page.getByText(email).waitFor();
  // Adding an address must not switch off the authenticator application that was set up before it.
  await page.getByTestId('factor-totp').getByText('مفعّل').waitFor();

  const other = await clinic.openDevice();
  await other.goto('/auth/sign-in');
  await other.getByTestId('email-or-phone-input').fill(email);
  await other.getByTestId('sign-in-button').click();
  await other.getByTestId('magic-link-code-input').fill(await clinic.readCode(email));
  await other.getByTestId('submit-code-button').click();
  // The code from the mailbox is only the first step, since the account has a second factor. The
  // shifted time again avoids the step already used for the activation.
  await other.getByTestId('mfa-code-input').fill(totpCode(secret, Date.now() + 30_000));
  await other.getByTestId('verify-mfa-button').click();
  await other.getByTestId('profile-button').waitFor();
});

it('lets somebody who works in no clinic yet enter their name', async () => {
  const page = await clinic.openDevice(PHONE);
  await signUpByPhone(page, '963944700022');
  await enterName(page, { phone: '963944700022' }, 'لينا', 'درويش');
});
