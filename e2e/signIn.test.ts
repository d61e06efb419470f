/*
 * Drives the sign-in pages in real browsers against one demonstration clinic that the whole file
 * shares. A test opens its own device with an empty profile, fills fields by test id, and takes
 * one-time codes either from the server's outbox or from `totpCode`. Because the server outlives
 * the single test, accounts keep what earlier tests did to them: the owner, the doctor and the
 * assistant have an authenticator app from `enrollApp` on, and the doctor's password changes
 * halfway. `enrollApp` talks to the server directly, so that no browser is signed in by it.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { totpCode } from '../apps/server/src/auth/secondFactors/totp.ts';
import { type Clinic, openClinic, PASSWORD } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
// Closes the devices before the server and then deletes the data folder, so nothing may use the
// clinic afterwards.
afterAll(() => clinic.close());

/**
 * `fill` replaces what the field held, so a second call with the same test id corrects an earlier
 * entry.
 */
const enter = async (page: Page, testID: string, text: string, button: string) => {
  await page.getByTestId(testID).fill(text);
  await page.getByTestId(button).click();
};
/** Waits for the clinic, or for the first steps to one. */
const waitUntilIn = (page: Page) =>
  page.getByTestId('profile-button').or(page.getByTestId('onboarding-next')).waitFor();
/**
 * Looks each digit up by its own value as an index: '407' becomes '٤٠٧'. Spaces and other
 * characters stay.
 */
const arabic = (code: string) => code.replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)] ?? '');

it('lets a doctor in by a code, says when it is wrong, and takes it in Arabic digits', async () => {
  const page = await clinic.openDevice();
  await page.goto('/');
  await page.getByTestId('welcome-sign-in').click();
  await enter(page, 'email-or-phone-input', 'doctor@demo.quorvelane.test', 'sign-in-button');
  await enter(page, 'magic-link-code-input', '000 000 000', 'submit-code-button');
  // Nine digits were typed, and the field must keep six with one space between the groups. `\s`
  // also accepts other kinds of space than the plain one.
  expect(await page.getByTestId('magic-link-code-input').inputValue()).toMatch(/^000\s000$/);
  await page.getByText('الرمز غير صحيح أو انتهت صلاحيته.').waitFor();
  // The same field must take a correct code after a wrong one. `readCode` polls the outbox, as the
  // message may still be on its way.
  await enter(
    page,
    'magic-link-code-input',
    arabic(await clinic.readCode('doctor@demo.quorvelane.test')),
    'submit-code-button',
  );
  await waitUntilIn(page);
});

it('opens the pages before signing in without the scripts of the clinic and without fonts, also in older browsers', async () => {
  const page = await clinic.openDevice();
  const warnings: string[] = [];
  page.on('console', (message) => message.type() === 'warning' && warnings.push(message.text()));
  // Runs before the scripts of a page at each navigation, so the pages find a browser that lacks
  // this part of `Intl`.
  await page.addInitScript(() => Reflect.deleteProperty(Intl, 'DurationFormat'));
  // A page that needed one of these scripts would fail to show its field below.
  await page.route('**/__common-*', (route) => route.abort());
  // A handler that does nothing leaves the request pending for good: the font neither arrives nor
  // fails, and the page must be usable all the same.
  await page.route('**/*.woff2', () => {});
  for (const [address, wanted] of [
    ['/', 'welcome-sign-in'],
    ['/auth/sign-in', 'password-input'],
    ['/auth/sign-up', 'email-or-phone-input'],
    ['/auth/forgot-password', 'forgot-password-email-input'],
  ] as const) {
    // Goes on as soon as the navigation is committed. Waiting for the load event, as by default,
    // could hang on the fonts that are never answered.
    await page.goto(address, { waitUntil: 'commit' });
    await page.getByTestId(wanted).waitFor();
  }
  // The list has grown over all four addresses, so a single such warning on one of them fails the
  // test.
  expect(warnings.filter((text) => text.includes('trying again'))).toEqual([]);
});

/** Adds an authenticator app to an account. Returns its secret, and a session that was verified with it. */
const enrollApp = async (email: string) => {
  // Posts JSON and gives the parsed answer without looking at its status: a refusal shows only by
  // the fields that are then absent.
  const call = async (path: string, body: object, token?: string) => {
    const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
    const url = `${clinic.server.url}/auth/v1/${path}`;
    return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json();
  };
  // Signs in with the common password, so this works only as long as the account still has it. The
  // token from here authorises the three calls below, and `verify` answers with the session that
  // is returned.
  const { access_token } = await call('token?grant_type=password', { email, password: PASSWORD });
  const { id, totp } = await call('factors', { factor_type: 'totp', friendly_name: 'هاتفي' }, access_token);
  const challenge = await call(`factors/${id}/challenge`, {}, access_token);
  const code = totpCode(totp.secret);
  const session = await call(`factors/${id}/verify`, { challenge_id: challenge.id, code }, access_token);
  return { secret: totp.secret as string, session };
};

it('asks for the second factor before it shows anything of the clinic', async () => {
  const { secret } = await enrollApp('owner@demo.quorvelane.test');
  const other = await clinic.openDevice();
  await other.goto('/auth/sign-in');
  await other.getByTestId('email-or-phone-input').fill('owner@demo.quorvelane.test');
  await enter(other, 'password-input', PASSWORD, 'sign-in-button');
  await other.getByTestId('mfa-code-input').waitFor();
  // Going back from the code must lead to a usable form, in which the address and the password are
  // entered once more.
  await other.getByRole('button', { name: 'رجوع' }).click();
  await other.getByTestId('email-or-phone-input').fill('owner@demo.quorvelane.test');
  await enter(other, 'password-input', PASSWORD, 'sign-in-button');
  await other.getByTestId('mfa-code-input').waitFor();
  // Asks for a page of the clinic with only the password given. The next line can fill in the code
  // only if the question is still there instead of the patients.
  await other.goto('/patients');
  // Takes the code of the next 30-second step, because `enrollApp` has already used the current
  // one. Enrolled at second 25 and asked at second 40, this is the code for second 70: step 2, one
  // ahead of step 1. The server has to accept a code that is one step early.
  await enter(other, 'mfa-code-input', totpCode(secret, Date.now() + 30_000), 'verify-mfa-button');
  await waitUntilIn(other);
});

it('gives a forgotten password back to somebody with a second factor', async () => {
  const email = 'doctor@demo.quorvelane.test';
  // Has to come before the new password is set, since `enrollApp` signs in with the old one.
  const { secret } = await enrollApp(email);
  const page = await clinic.openDevice();
  await page.goto('/auth/forgot-password');
  await enter(page, 'forgot-password-email-input', email, 'forgot-password-submit-button');
  await enter(page, 'otp-input', await clinic.readCode(email), 'verify-reset-code-button');
  // The code from the message is not enough for an account with a second factor: this question
  // comes before the fields for the new password.
  await enter(page, 'mfa-code-input', totpCode(secret, Date.now() + 30_000), 'verify-mfa-button');
  await page.getByTestId('new-password-input').fill('second-password');
  await enter(page, 'confirm-password-input', 'second-password', 'update-password-button');
  await page.getByTestId('reset-password-success').waitFor();
  // The button leads straight in, without asking for the password that was just chosen.
  await page.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await waitUntilIn(page);
});

it('lets somebody in who goes back instead of choosing a new password', async () => {
  const email = 'receptionist@demo.quorvelane.test';
  const page = await clinic.openDevice();
  await page.goto('/auth/forgot-password');
  await enter(page, 'forgot-password-email-input', email, 'forgot-password-submit-button');
  await enter(page, 'otp-input', await clinic.readCode(email), 'verify-reset-code-button');
  await page.getByTestId('new-password-input').waitFor();
  // The code has already signed the person in by now, so going back enters the clinic, and no new
  // password was sent.
  await page.getByRole('button', { name: 'رجوع' }).click();
  await waitUntilIn(page);
});

it('opens an account, and gives a forgotten password back', async () => {
  const page = await clinic.openDevice();
  const email = 'lina@example.test';
  await page.goto('/auth/sign-up');
  // Starts listening before the click: a tab that opens faster than the next line runs would
  // otherwise be missed.
  const opened = page.context().waitForEvent('page');
  await page.getByRole('link', { name: 'شروط الخدمة' }).click();
  const terms = await opened;
  await terms.getByRole('heading', { name: 'شروط الخدمة' }).waitFor();
  await terms.close();
  await page.getByTestId('email-or-phone-input').fill(email);
  await page.getByTestId('new-password-input').fill('first-password');
  // The two passwords differ, so the form must stay open with its message. The second attempt only
  // replaces the confirmation.
  await enter(page, 'confirm-password-input', 'another', 'sign-up-button');
  await page.getByText('ينبغي أن تتطابق كلمة المرور في الحقلين السابقين').waitFor();
  await enter(page, 'confirm-password-input', 'first-password', 'sign-up-button');
  await page.getByTestId('otp-input').waitFor();
  await enter(page, 'otp-input', await clinic.readCode(email), 'verify-otp-button');
  await waitUntilIn(page);

  // Another device has nothing of the session that was just opened, as on a computer where the
  // person never signed in.
  const other = await clinic.openDevice();
  await other.goto('/auth/forgot-password');
  await enter(other, 'forgot-password-email-input', email, 'forgot-password-submit-button');
  await other.getByTestId('otp-input').waitFor();
  // `readCode` remembers which messages it has given out, so this is the code for the reset and
  // not the one of the sign-up again.
  await enter(other, 'otp-input', await clinic.readCode(email), 'verify-reset-code-button');
  await other.getByTestId('new-password-input').fill('second-password');
  await enter(other, 'confirm-password-input', 'second-password', 'update-password-button');
  await other.getByTestId('reset-password-success').waitFor();
  await other.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await waitUntilIn(other);
});

it('signs in with a Google account, also after giving up once, and while another tab is opened', async () => {
  const page = await clinic.openDevice();
  await page.goto('/');
  await page.getByTestId('google-sign-in').click();
  await page.getByRole('button', { name: 'إلغاء' }).click();
  await page.getByTestId('google-sign-in').click();
  await page.getByRole('button', { name: 'ليلى نصّار' }).waitFor();
  // A tab of the same context shares the stored data of the first, which is in the middle of its
  // sign-in. Loading the welcome page here must not disturb that.
  const other = await page.context().newPage();
  await other.goto('/');
  await other.getByTestId('google-sign-in').waitFor();
  await page.getByRole('button', { name: 'ليلى نصّار' }).click();
  await waitUntilIn(page);
});

it('asks for the second factor again before a sensitive action', async () => {
  const { secret, session } = await enrollApp('assistant@demo.quorvelane.test');
  const page = await clinic.openDevice();
  // Begins a sign-in with Google in another tab and closes it unfinished, so that the link below
  // meets a leftover attempt.
  const givenUp = await page.context().newPage();
  await givenUp.goto('/');
  await givenUp.getByTestId('google-sign-in').click();
  await givenUp.getByRole('button', { name: 'إلغاء' }).waitFor();
  await givenUp.close();
  // The session was verified with the second factor in `enrollApp`, so after the question the page
  // goes in without asking for a code.
  await page.goto(`/#access_token=${session.access_token}&refresh_token=${session.refresh_token}&type=magiclink`);
  // Anybody could have sent such a link, so the application asks first, whatever was begun in other tabs.
  const question = page.getByTestId('question-dialog');
  await question.getByText('assistant@demo.quorvelane.test').waitFor();
  await question.getByRole('button', { name: 'تسجيل الدخول' }).click();
  await waitUntilIn(page);
  await page.goto('/gallery');
  // `nth` counts from zero: this is the second button of that name in the gallery.
  await page.getByRole('button', { name: 'بعد التحقّق' }).nth(1).click();
  // Three digits are refused with a message about the length, and the field stays open for the
  // right code.
  await page.getByTestId('step-up-code').fill('123');
  await page.getByRole('button', { name: 'تأكيد' }).click();
  await page.getByText('الرمز مكوّن من ٦ أرقام').waitFor();
  await page.getByTestId('step-up-code').fill(arabic(totpCode(secret, Date.now() + 30_000)));
  await page.getByRole('button', { name: 'تأكيد' }).click();
  await page.getByText('نُفّذ الإجراء').waitFor();
});

it('has the back button at the same place on all pages of the sign-in', async () => {
  const page = await clinic.openDevice();
  const back = page.getByRole('button', { name: 'رجوع' });
  // Holds the boxes as text, because a set compares objects by identity: five equal boxes would
  // count as five places.
  const places = new Set<string>();
  for (const path of ['sign-in', 'sign-up', 'forgot-password', 'reset-password', 'qr']) {
    await page.goto(`/auth/${path}`);
    // For a button that isn't visible, `boundingBox` gives null, and five nulls would pass as one
    // place.
    await back.waitFor();
    places.add(JSON.stringify(await back.boundingBox()));
  }
  expect([...places]).toHaveLength(1);
});

it('says that a code may not come when too many were asked for, and takes the one of who has an account', async () => {
  const page = await clinic.openDevice();
  await page.goto('/auth/sign-in');
  const email = 'doctor@demo.quorvelane.test';
  await page.getByTestId('email-or-phone-input').fill(email);
  const ask = (name: number) =>
    fetch(`${clinic.server.url}/auth/v1/otp`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ email: `${name}@stranger.test` }),
    });
  // Uses up the room for codes with 150 different addresses, one request after the other.
  for (let name = 0; name < 150; name++) await ask(name);
  // Each second makes room for one more: the page asks just after that was taken.
  await page.context().route('**/auth/v1/otp*', async (route) => {
    let isFull = true;
    // An answer with a `code` is a refusal. The loop ends with the first request that gets
    // through, which has just taken the free place. `ask` runs in Node, so this route doesn't
    // catch its requests.
    while (isFull) isFull = 'code' in (await (await ask(150)).json());
    await route.continue();
  });
  await page.getByTestId('sign-in-button').click();
  await page.getByText('فلا يصل الرمز الآن إلا إلى من لديه حساب').waitFor();
  await enter(page, 'magic-link-code-input', await clinic.readCode(email), 'submit-code-button');
  // Waits only for the field to go, not for the clinic: the doctor may have a second factor from
  // an earlier test and is then asked for that next.
  await page.getByTestId('magic-link-code-input').waitFor({ state: 'detached' });
});
