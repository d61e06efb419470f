/*
 * Follows invitations from the owner's wizard to the new member's phone and back to the team list.
 * The owner's page stays in the team settings and is shared by most tests, so each closes its
 * sheet before the next opens the wizard. Helpers split the way into steps: createInvite makes an
 * invitation, signUp opens an account and stops where a code is asked for, and join accepts.
 * Between them a test types a code or picks the invitation that was found.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { rightsOf } from '../apps/server/src/rights/rightsOf.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { DOUBLE_TAP_MS } from './support/doubleTap.ts';

/** Adds the direction marks that come along when a text is copied out of a message. */
const asCopied = (text: string) => `\u2066${text}\u2069\u200f`;
/**
 * Shifts each digit to its Arabic form: 7 becomes U+0667. Other characters stay as they are.
 */
const toArabicDigits = (text: string) => text.replace(/\d/g, (digit) => String.fromCharCode(0x0660 + Number(digit)));

let clinic: Clinic;
/** The owner, at the computer of the reception. */
let rana: Page;
beforeAll(async () => {
  clinic = await openClinic();
  rana = await clinic.signIn('owner', DESKTOP);
  await rana.goto('/settings/team');
});
afterAll(() => clinic.close());

/**
 * An email goes before a phone number, and with neither the wizard makes a code. The last field
 * names a permission to switch off.
 */
type Invitee = {
  name: string;
  role?: 'doctor' | 'assistant' | 'admin';
  email?: string;
  phone?: string;
  without?: string;
};

/** Fills the wizard in, up to the button that makes the invitation. */
const fillWizard = async ({ name, role = 'assistant', email, phone, without }: Invitee) => {
  await rana.getByRole('button', { name: 'إضافة مستخدم' }).click();
  await rana.getByTestId(`role-tile-${role}`).click();
  await rana.getByTestId('wizard-next').click();
  await rana.getByTestId('invite-permissions-editable-later').waitFor();
  if (without) await rana.getByTestId(`permission-${without}`).click();
  // The next click is on the same button as before. The pause keeps the two from being taken for a
  // double tap.
  await rana.waitForTimeout(DOUBLE_TAP_MS);
  await rana.getByTestId('wizard-next').click();
  await rana.getByTestId('invite-name').fill(name);
  await rana.getByTestId('invite-name-honorific').click();
  await rana.getByRole('option').first().click();
  if (email) await rana.getByTestId('invite-email').fill(email);
  else if (phone) {
    // The wizard starts with the email field, so email is switched off and phone on before the
    // number can be typed.
    await rana.getByTestId('invite-has-email').click();
    await rana.getByTestId('invite-has-phone').click();
    await rana.getByTestId('invite-phone').fill(phone);
  } else await rana.getByTestId('invite-mode-code').click();
  await rana.waitForTimeout(DOUBLE_TAP_MS);
};

const createInvite = async (invitee: Invitee) => {
  await fillWizard(invitee);
  await rana.getByRole('button', { name: 'إنشاء الدعوة' }).click();
  await rana.getByTestId('invitee-presence-later').waitFor();
};

/**
 * Waits until the sheet is gone, as it would otherwise cover what the next step clicks.
 */
const closeSheet = async () => {
  await rana.keyboard.press('Escape');
  await rana.getByRole('dialog').waitFor({ state: 'detached' });
};

/** Follows the invitation's link on a new phone, and opens an account there. */
const signUp = async (typed: string, contact = typed): Promise<Page> => {
  // The second argument is the form under which the server files the code, which may differ from
  // what was typed: +963 944 717 171 is looked up as 963944717171.
  const page = await clinic.openDevice(PHONE);
  await page.goto('/invite');
  await page.getByTestId('invite-landing-sign-up').click();
  await page.getByTestId('email-or-phone-input').fill(typed);
  // An account with an email address needs a password; one with a phone number is asked for the
  // code alone.
  if (contact.includes('@')) {
    await page.getByTestId('new-password-input').fill('first-password');
    await page.getByTestId('confirm-password-input').fill('first-password');
  }
  await page.getByTestId('sign-up-button').click();
  await page.getByTestId('otp-input').fill(await clinic.readCode(contact));
  await page.getByTestId('verify-otp-button').click();
  await page.getByTestId('onboarding-start-invited').click();
  await page.getByTestId('onboarding-next').click();
  await page.getByTestId('invite-code-input').waitFor();
  return page;
};

const join = async (page: Page) => {
  await page.getByTestId('onboarding-next').click();
  await page.getByText('من دعوة «').waitFor();
};

const memberNamed = (name: string) => rana.locator('[data-testid^=member-]').filter({ hasText: name }).first();

it('brings a colleague in by a code, with the rights that were chosen', async () => {
  await createInvite({ name: 'هدى الشيخ', without: 'patients.archive' });
  await rana.getByTestId('invitee-presence-later').click();
  await rana.getByTestId('share-next').click();
  const message = await rana.getByTestId('invite-message').innerText();
  // The code is the first run of eight digits in the message that the owner would send.
  const code = /\d{8}/.exec(message)?.[0] ?? '';
  await closeSheet();
  await rana.getByTestId('team-tab-members').click();
  // The list of members is open before the colleague joins, so the new name has to appear in it
  // without a reload.
  await memberNamed('رنا').waitFor();

  const huda = await signUp('huda@clinic.test');
  // A code such as 12345678 is typed as two groups of four Arabic digits with direction marks
  // around them; the field must still accept it.
  const typed = asCopied(toArabicDigits(`${code.slice(0, 4)} ${code.slice(4)}`));
  await huda.getByTestId('invite-code-input').fill(typed);
  await join(huda);
  await memberNamed('هدى الشيخ').waitFor();
  const { accounts, rows } = clinic.server.services;
  const userId = accounts.findAccount({ email: 'huda@clinic.test' })?.id ?? '';
  // Asks the server for the rights themselves: the two that were left on hold, and the one
  // switched off in the wizard doesn't.
  const rights = rightsOf(rows, userId, clinic.memberOf('assistant').organization_id ?? '');
  expect(['patients.view', 'patients.edit', 'patients.archive'].map((right) => rights?.may(right))).toEqual([
    true,
    true,
    false,
  ]);
  expect(clinic.faults).toEqual([]);
});

// The invitation and the account write the same contact differently: capitals, a space and
// direction marks in the address, a local number against an international one. The case with an
// email gives no contact, so signUp uses what was typed.
it.each([
  { name: 'سعاد خليل', email: asCopied(' Suad@Clinic.test'), typed: 'suad@clinic.test' },
  { name: 'نادر حسن', phone: '0944 717 171', typed: '+963 944 717 171', contact: '963944717171' },
])('finds $name by the address or number that the invitation names', async ({ typed, contact, ...invitee }) => {
  await createInvite(invitee);
  await closeSheet();
  const page = await signUp(typed, contact);
  // No code is typed here; the invitation is already offered for acceptance.
  await page.getByRole('radio', { name: 'قبول' }).click();
  await join(page);
  await rana.getByTestId('team-tab-members').click();
  await memberNamed(invitee.name).waitFor();
});

it('opens a second clinic in place of the first, whose calendar was open', async () => {
  const samer = await clinic.signIn('doctor', DESKTOP);
  const openCalendar = () => samer.getByRole('link', { name: 'المواعيد' }).click();
  // The button may exist more than once in the page, so the first visible one is taken.
  const newAppointment = samer.getByRole('button', { name: 'إضافة موعد' }).filter({ visible: true }).first();
  await openCalendar();
  await newAppointment.waitFor();
  await samer.getByTestId('profile-button').click();
  await samer.getByTestId('invites-menu-item').click();
  await samer.getByRole('radio', { name: 'قبول' }).first().click();
  await samer.getByTestId('invite-continue').click();
  await samer.getByRole('heading', { name: 'المرضى' }).waitFor();
  await openCalendar();
  await newAppointment.click();
  await samer.getByTestId('appointment-time').first().waitFor();
  // A calendar of the first clinic that had stayed in the page could open a second form.
  expect(await samer.getByTestId('appointment-form').count()).toBe(1);
});

it('makes one invitation, also when Enter is pressed twice', async () => {
  await fillWizard({ name: 'لينا', email: 'lina@clinic.test' });
  await rana.getByTestId('invite-email').press('Enter');
  // Goes to whatever has the focus by then, without waiting for the field, as a quick second press
  // would.
  await rana.keyboard.press('Enter');
  await rana.getByTestId('invitee-presence-later').waitFor();
  const { rows } = clinic.server.services;
  expect(rows.find('user_organization_invites', { invited_name: 'لينا' })).toHaveLength(1);
  await closeSheet();
});

it('makes whoever guesses codes wait, and says how long', async () => {
  const page = await signUp('guess@clinic.test');
  // Eleven guesses, from 00000010 to 00000020. Each waits for the error that bears its own code,
  // so no guess is sent before the last one was answered.
  for (let tries = 0; tries <= 10; tries++) {
    const code = `000000${10 + tries}`;
    await page.getByTestId('invite-code-input').fill(code);
    await page.getByTestId('onboarding-next').click();
    await page.getByTestId(`invite-row-error-${code}`).waitFor();
  }
  // The last guess is answered with a waiting time: two minutes, one minute, or seconds in Arabic
  // digits.
  expect(await page.getByTestId('invite-row-error-00000020').innerText()).toMatch(/بعد (دقيقتين|دقيقة|[٠-٩]+ ثانية)/);
});

it('keeps the list without a network, and what was typed until it is back', async () => {
  await fillWizard({ name: 'سمر', email: 'samar@clinic.test' });
  await clinic.server.stop();
  await rana.getByRole('button', { name: 'إنشاء الدعوة' }).click();
  await rana.getByRole('alert').filter({ hasText: 'الاتصال' }).waitFor();
  await clinic.server.restart();
  // The name and address aren't typed again: the wizard must have kept them through the failed
  // attempt.
  await rana.getByRole('button', { name: 'إنشاء الدعوة' }).click();
  await rana.getByTestId('invitee-presence-later').waitFor();
  await clinic.server.stop();
  await closeSheet();
  // Changing tabs there and back makes the page show the invitations anew while the server can't
  // be asked.
  await rana.getByTestId('team-tab-members').click();
  await rana.getByTestId('team-tab-invites').click();
  await rana.getByText('samar@clinic.test').waitFor();
});
