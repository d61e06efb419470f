/*
 * Walks two new accounts through the first steps, from signing up to a working clinic. A dentist
 * founds her own clinic and adds a patient within a limited number of presses, and an assistant
 * accepts an invitation to an existing one. Both start with `signUp`, whose helpers click and
 * count on the page it opened. The results are checked on the page and, for the dentist, in the
 * server's rows too.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createInvite } from '../apps/server/src/invites/createInvite.ts';
import { rightsOf } from '../apps/server/src/rights/rightsOf.ts';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { DOUBLE_TAP_MS } from './support/doubleTap.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** The presses, besides typing, that a dentist may need for all first steps. */
const MOST_PRESSES = 20;

/** A phone in Damascus, with an account that was just opened there. */
const signUp = async (email: string) => {
  const page = await clinic.openDevice({ ...PHONE, timezoneId: 'Asia/Damascus' });
  let presses = 0;
  // Counts each click made through it. Filling a field or clicking on the page directly leaves the
  // count as it is.
  const pressOn = (target: Locator) => {
    presses++;
    return target.click();
  };
  const press = (testId: string) => pressOn(page.getByTestId(testId));
  /** Goes on from the step that shows this, as it is proposed. */
  const goOnFrom = async (testId: string) => {
    // Matches the beginning of a test id, so `add-service-` finds a service whatever follows the
    // dash. Several elements may match, hence `first`.
    await page.locator(`[data-testid^="${testId}"]`).first().waitFor();
    // The step may have appeared at once after the last press. Without the pause, the next one
    // could fall within the time of a double tap.
    await page.waitForTimeout(DOUBLE_TAP_MS);
    await press('onboarding-next');
  };
  await page.goto('/auth/sign-up');
  await page.getByTestId('email-or-phone-input').fill(email);
  await page.getByTestId('new-password-input').fill('first-password');
  await page.getByTestId('confirm-password-input').fill('first-password');
  await press('sign-up-button');
  // The code is read after the press on the sign-up button has gone through, as it belongs to the
  // account being opened there.
  await page.getByTestId('otp-input').fill(await clinic.readCode(email));
  await press('verify-otp-button');
  // `countPresses` is a function because `presses` itself would be handed out as the number it is
  // now, which is 2.
  return { page, press, pressOn, goOnFrom, countPresses: () => presses };
};

const giveName = async (page: Page, firstName: string, lastName: string) => {
  await page.getByTestId('onboarding-first-name').fill(firstName);
  await page.getByTestId('onboarding-last-name').fill(lastName);
};

const isInClinic = (page: Page) => page.getByRole('heading', { name: 'المرضى' }).waitFor();

it('leads a dentist from a new account to the first patient', async () => {
  const { page, press, pressOn, goOnFrom, countPresses } = await signUp('lina@example.test');
  // Goes on without a choice, which has to be refused with a hint. The same step is then passed
  // with one.
  await goOnFrom('onboarding-start-own');
  await page.getByText('يلزم اختيار ما ينطبق عليك').waitFor();
  await press('onboarding-start-own');
  await goOnFrom('onboarding-start-own');
  await giveName(page, 'لينا', 'حداد');
  await goOnFrom('onboarding-basics');
  await goOnFrom('onboarding-look');
  await page.getByTestId('onboarding-clinic-name').fill('عيادة الريحان');
  await press('onboarding-city');
  await pressOn(page.getByRole('option', { name: 'دمشق', exact: true }));
  await goOnFrom('onboarding-clinic');
  await goOnFrom('onboarding-preferences');
  await page.getByTestId('hours-step').waitFor();
  // Loading the page anew in the middle must lead back to this step, with the earlier answers
  // kept.
  await page.reload();
  await goOnFrom('inline-schedule-clinic');
  await pressOn(page.getByRole('checkbox', { name: 'تنظيف وتلميع' }));
  for (const step of ['add-service-', 'onboarding-add-chair', 'onboarding-address']) await goOnFrom(step);
  await press('onboarding-hub-patient');
  await page.getByLabel('الاسم الأول').fill('سلمى');
  await press('form-save');
  await page.getByText('سلمى').first().waitFor();
  // The way above takes 18 presses: 2 to sign up, 15 for the steps up to the patient form, and 1
  // to save. The refused attempt at the start is among them.
  expect(countPresses()).toBeLessThanOrEqual(MOST_PRESSES);
  // The link that opened the form works only once.
  await press('tab-patients');
  await page.waitForTimeout(DOUBLE_TAP_MS);
  expect(await page.getByTestId('patient-form').count()).toBe(0);

  const { rows } = clinic.server.services;
  const find = () => rows.find('organizations', { name: 'عيادة الريحان' });
  // `others` would hold a second clinic of the same name, as a step sent twice could create.
  const [{ id: organization_id } = { id: '' }, ...others] = find();
  expect(others).toEqual([]);
  // The page can show the patient before the server has the row, so this is polled.
  await expect.poll(() => rows.find('patient_profiles', { organization_id }).length).toBe(1);
  expect(rows.find('organization_work_schedules', { organization_id }).length).toBeGreaterThan(0);

  await page.goto('/');
  await isInClinic(page);
  await page.getByText('سلمى').first().waitFor();
  expect(clinic.faults).toEqual([]);
});

it('brings an assistant who was invited into her clinic', async () => {
  const { services } = clinic.server;
  const { user_id, organization_id } = clinic.memberOf('owner');
  // The invitation is made directly on the server with the owner's rights, without going through
  // her pages.
  const owner = rightsOf(services.rows, user_id ?? '', organization_id ?? '');
  if (!owner) throw new Error('The owner has no rights');
  const contact = { kind: 'known', email: 'huda@example.test' } as const;
  createInvite(services, owner, {
    ...{ role: 'assistant', metadata: null, name: null, title: null, gender: 'female', contact },
  });

  // Signing up with the invited address is all that ties this account to the invitation; no link
  // is opened.
  const { page, press, goOnFrom } = await signUp(contact.email);
  await press('onboarding-start-assistant');
  await goOnFrom('onboarding-start-assistant');
  await page.getByRole('radio', { name: 'قبول' }).click();
  await page.waitForTimeout(DOUBLE_TAP_MS);
  await press('onboarding-next');
  await giveName(page, 'هدى', 'الشيخ');
  await goOnFrom('onboarding-basics');
  await goOnFrom('onboarding-look');
  await goOnFrom('inline-schedule-member');
  await goOnFrom('onboarding-address');
  await press('onboarding-hub-profile');
  await page.waitForURL('**/settings/profile');
  // Going back from the profile has to end in the clinic, not in the first steps, which are done.
  await page.goBack();
  await isInClinic(page);
  expect(clinic.faults).toEqual([]);
});
