/*
 * Drives one server that has an `https:` origin, a mail server and sign-up by invitation through
 * browser pages, with the codes read from real mails. The tests build on each other and must run
 * in this order. The first founds the clinic and leaves `rana` signed in and `organizationId` set;
 * the second takes the server down under her page and starts it again; the third adds a photo
 * there and then resets her password on a second device.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import { createInvite } from '../apps/server/src/invites/createInvite.ts';
import { completeOnboarding } from '../apps/server/src/onboarding/completeOnboarding.ts';
import { openClinic as foundClinic } from '../apps/server/src/onboarding/openClinic.ts';
import { rightsOf } from '../apps/server/src/rights/rightsOf.ts';
import { startMailServer } from '../apps/server/src/test/startMailServer.ts';
import { type Clinic, DESKTOP, enterPassword, openClinic, PASSWORD, PHONE } from './support/clinic.ts';
import { makePicture } from './support/makePicture.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

/** A clinic's own server: behind a proxy, at an `https:` address, with a mail server. */

const RANA = 'rana@clinic.test';
const HUDA = 'huda@clinic.test';

let mail: Awaited<ReturnType<typeof startMailServer>>;
let clinic: Clinic;
// The mail server starts first, because its address is part of the clinic's settings.
beforeAll(async () => {
  mail = await startMailServer();
  clinic = await openClinic(undefined, undefined, {
    origin: 'https://myapp.clinic.test',
    smtpUrl: mail.url,
    mailFrom: 'clinic@mail.test',
    supportEmail: 'help@clinic.test',
    signUp: 'invited',
  });
});
// In reverse order of the start, so that the clinic's server never runs without its mail server.
afterAll(async () => {
  await clinic.close();
  await mail.stop();
});

/** The code in the next mail to an address. */
const readCode = async (to: string): Promise<string> => {
  await expect.poll(() => mail.find(to), { timeout: 20_000 }).toBeDefined();
  // Takes the newest mail to the address out of the list, so that a later call waits for a new
  // one. Without a match `findLastIndex` would give -1 and `splice` would take the last mail to
  // anyone, so the wait above has to come first.
  const [received] = mail.mails.splice(
    mail.mails.findLastIndex((sent) => sent.to === to),
    1,
  );
  // Exactly six digits that stand alone: a longer number such as 1234567 gives no match.
  return /\b\d{6}\b/.exec(received?.text ?? '')?.[0] ?? '';
};

/**
 * Returns as soon as the code is submitted, without waiting for an outcome, since callers expect
 * different ones: onboarding for the founder and the invitee, a refusal for the stranger.
 */
const signUp = async (email: string): Promise<Page> => {
  const page = await clinic.openDevice(PHONE);
  await page.goto('/auth/sign-up');
  await page.getByTestId('email-or-phone-input').fill(email);
  await page.getByTestId('new-password-input').fill(PASSWORD);
  await page.getByTestId('confirm-password-input').fill(PASSWORD);
  await page.getByTestId('sign-up-button').click();
  await page.getByTestId('otp-input').fill(await readCode(email));
  await page.getByTestId('verify-otp-button').click();
  return page;
};
const isInClinic = (page: Page) => page.getByRole('heading', { name: 'المرضى' }).waitFor();

/**
 * Gives '' while there is no account, which is what the check on the stranger compares with.
 */
const accountOf = (email: string) => clinic.server.services.accounts.findAccount({ email })?.id ?? '';

let rana: Page;
let organizationId: string;

onlyInChromium('lets the first dentist found her clinic, and after her only those whom she invites', async () => {
  const { services } = clinic.server;
  // Once onboarding shows, the account exists and `accountOf` can find it.
  await (await signUp(RANA)).getByTestId('onboarding-next').waitFor();
  // The clinic is founded by calling the server's own function, not by clicking through the
  // onboarding pages.
  organizationId = foundClinic(services, accountOf(RANA), {
    name: 'عيادة الريحان',
    country: 'SY',
    preferences: {
      primaryHexColor: null,
      numberingSystem: 'follow_locale',
      currencyDisplayPreference: 'standard',
      hourCycle: 'h12',
      toothNumberingSystem: 'iso_3950',
    },
  });
  completeOnboarding(services, accountOf(RANA));
  // A new device, because the page from `signUp` is still in the middle of onboarding.
  rana = await clinic.openDevice(DESKTOP);
  await rana.goto('/auth/sign-in');
  await enterPassword(rana, RANA);
  await isInClinic(rana);

  const stranger = await signUp('stranger@clinic.test');
  // The refusal comes only after the code. Waiting for it first makes the check below mean
  // "refused" and not "not created yet".
  await stranger.getByText(/^لا يُفتح حساب هنا إلا بدعوة/).waitFor();
  expect(accountOf('stranger@clinic.test')).toBe('');

  const owner = rightsOf(services.rows, accountOf(RANA), organizationId);
  if (!owner) throw new Error('The owner has no rights');
  const invitee = { role: 'assistant', metadata: null, name: 'هدى', title: null, gender: 'female' } as const;
  // The invite has to exist before Huda signs up, or she would be turned away like the stranger.
  // Her email address is what links the two.
  createInvite(services, owner, { ...invitee, contact: { kind: 'known', email: HUDA } });
  const huda = await signUp(HUDA);
  await huda.getByTestId('onboarding-start-assistant').click();
  await huda.getByTestId('onboarding-next').click();
  await huda.getByRole('radio', { name: 'قبول' }).waitFor();
});

onlyInChromium('names whoever keeps the server to people who need help, also without a network', async () => {
  const isNamed = async () => {
    await rana.goto('/settings/support/new');
    // `count()` doesn't wait, so the address must be on the page before the absence of the
    // composer proves anything.
    await rana.getByText('help@clinic.test').waitFor();
    expect(await rana.getByTestId('support-composer').count()).toBe(0);
  };
  await isNamed();
  // The next `goto` has no server to load from, so the app must be cached before the stop.
  await waitForAppCache(rana);
  await clinic.server.stop();
  await isNamed();
  await clinic.server.restart();
});

onlyInChromium('keeps a photo, and shows it on another device after a forgotten password', async () => {
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const patient = clinic.add('patient_profiles', { organization_id: organizationId, first_name: 'سلمى', ...times });
  await rana.goto(`/patients/${patient}/documents`);
  // Listens before the click, since the event could otherwise pass unnoticed.
  const chooser = rana.waitForEvent('filechooser');
  await rana.getByTestId('add-first-documents').click();
  await (await chooser).setFiles([makePicture('منظر.bmp', [200, 20, 90], 600, 400)]);
  const { rows } = clinic.server.services;
  await expect
    .poll(() => rows.find('patient_documents', { patient_profile_id: patient })[0]?.upload_status)
    .toBe('succeeded');
  // The stranger was refused.
  expect(clinic.faults.filter((fault) => !fault.includes(' 422 '))).toEqual([]);

  // This device has never held the photo, so what it shows must have come from the server.
  const phone = await clinic.openDevice(PHONE);
  await phone.goto('/auth/forgot-password');
  await phone.getByTestId('forgot-password-email-input').fill(RANA);
  await phone.getByTestId('forgot-password-submit-button').click();
  // Rana's sign-up mail was removed when its code was read, so this can only return the code of
  // the reset.
  await phone.getByTestId('otp-input').fill(await readCode(RANA));
  await phone.getByTestId('verify-reset-code-button').click();
  await phone.getByTestId('new-password-input').fill('second-password');
  await phone.getByTestId('confirm-password-input').fill('second-password');
  await phone.getByTestId('update-password-button').click();
  await phone.getByTestId('reset-password-success').waitFor();
  await phone.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await isInClinic(phone);
  await phone.goto(`/patients/${patient}/documents`);
  const picture = phone.getByTestId(/^explorer-item-/).locator('img');
  // An image has a natural width of 0 until its bytes are loaded and decoded; an `img` element
  // alone would prove nothing.
  await expect.poll(() => picture.evaluate((shown) => (shown as HTMLImageElement).naturalWidth)).toBeGreaterThan(0);
});
