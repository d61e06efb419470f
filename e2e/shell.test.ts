/*
 * Tests what surrounds the single pages: tabs, addresses, keyboard focus, notices, invitations and
 * the way back. The tests share one clinic but open their own sessions, and most end by expecting
 * that the clinic has recorded no faults. Database rows are read or written directly where the
 * screen gives no access to them, as for a patient's id or the operators' notices. Focus and
 * history are checked by polling, because they settle only after the key press or navigation has
 * returned.
 */
import type { Locator } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, enterPassword, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const shownTabs = '[data-testid^="tab-"]';

it('shows each member the tabs that they may open, and explains the others', async () => {
  const [rana, huda] = await Promise.all([
    clinic.signIn('owner', { viewport: { width: 390, height: 844 } }),
    clinic.signIn('assistant'),
  ]);
  // On a phone, all tabs stand beside the profile button, which covers none.
  expect(await rana.locator(shownTabs).count()).toBe(6);
  const [last, profile] = await Promise.all(
    ['tab-insights', 'profile-button'].map((id) => rana.getByTestId(id).boundingBox()),
  );
  // The tab has to begin where the profile button ends, or further along. Rounding down forgives
  // fractions of a pixel: a button at 10.5 that is 48.3 wide ends at 58.8, so a tab at 58 still
  // passes.
  expect(last?.x).toBeGreaterThanOrEqual(Math.floor((profile?.x ?? 0) + (profile?.width ?? 0)));
  await rana.getByRole('link', { name: 'الإحصائيات' }).click();
  await rana.getByRole('heading', { name: 'الإحصائيات' }).waitFor();

  expect(await huda.getByRole('link', { name: 'الإحصائيات' }).count()).toBe(0);
  await huda.goto('/insights');
  // Once the tabs are there, the application has decided what to show. Only then does the missing
  // title prove that the address did not open the page.
  await huda.getByRole('link', { name: 'المرضى' }).waitFor();
  expect(await huda.getByRole('heading', { name: 'الإحصائيات' }).count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('opens any address, a form by its link only once, and leads home from a wrong one', async () => {
  const rana = await clinic.signIn('owner');
  await rana.goto('/patients?new=patient');
  await rana.getByTestId('patient-form').waitFor();
  // The first visit uses up the request in the address, so loading the page again must show the
  // list without the form.
  await rana.reload();
  await rana.getByTestId('patients').waitFor();
  expect(await rana.getByTestId('patient-form').count()).toBe(0);
  await rana.goto('/no/such/page');
  await rana.getByRole('button', { name: 'العودة إلى الشاشة الرئيسية' }).click();
  await rana.getByTestId('patients').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('redirects short, old and future addresses', async () => {
  const rana = await clinic.signIn('owner');
  // Any patient of the clinic whose name ends in الياسمين will do. With pluck, get returns the
  // bare id instead of a row.
  const patientId = clinic.server.services.store.sqlite
    .prepare(
      "select p.id from patient_profiles p join organizations o on o.id = p.organization_id where o.name like '%الياسمين'",
    )
    .pluck()
    .get();
  const patient = `/patients/${patientId}`;
  // Each case holds the address asked for, the one it has to end at, and a title. In the second,
  // startDate becomes xFrom and patient=7 is dropped; its title may be anything, since it depends
  // on the patient. The third loses its closing slash and gains /notes. The tasks must stay last,
  // because the steps after the loop expect to return there.
  const cases: [string, string, string | RegExp][] = [
    ['/dashboard', '/dashboard', 'الصفحة الرئيسية'],
    [`${patient}/transactions?startDate=2026-12-01&patient=7`, `${patient}/transactions?xFrom=2026-12-01`, /./],
    [`${patient}/treatments/7/`, `${patient}/treatments/7/notes`, 'المعالجة'],
    ['/transactions/all?new=payment', '/transactions/all', 'قبض دفعة'],
    ['/tasks', '/tasks', 'المهام'],
  ];
  for (const [address, place, heading] of cases) {
    await rana.goto(address);
    await rana.waitForURL(clinic.url + place);
    await rana.getByRole('heading', { name: heading }).first().waitFor();
  }

  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitem', { name: 'الإعدادات' }).click();
  await rana.getByRole('dialog', { name: 'الإعدادات' }).getByRole('link', { name: 'الأمان' }).click();
  await rana.getByRole('heading', { name: 'الأمان' }).waitFor();
  await rana.keyboard.press('Escape');
  await rana.getByRole('dialog').waitFor({ state: 'detached' });
  await rana.waitForURL(`${clinic.url}/tasks`);
  expect(clinic.faults).toEqual([]);
});

it('has each title at the same place on computers, and a patient’s filters in one row', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  // Opens a tab and measures its title. The right edge is compared because the text runs from
  // right to left: titles of different lengths begin there and end at different places on the
  // left.
  const placeOf = async (tab: string, title: string) => {
    await rana.getByTestId(`tab-${tab}`).click();
    const heading = rana.getByTestId('screen-header').getByRole('heading', { name: title, exact: true });
    await heading.waitFor();
    return heading.evaluate((element) => {
      const { right, top } = element.getBoundingClientRect();
      return { right, top, size: getComputedStyle(element).fontSize };
    });
  };
  const first = await placeOf('dashboard', 'الصفحة الرئيسية');
  expect(await placeOf('tasks', 'المهام')).toEqual(first);
  expect(await placeOf('treatments', 'المعالجات')).toEqual(first);
  expect(await placeOf('insights', 'الإحصائيات')).toEqual(first);

  await rana.getByTestId('tab-patients').click();
  await rana
    .getByTestId(/^patient-row-(?!ellipsis)/)
    .first()
    .click();
  const filters = rana.getByRole('group', { name: 'تصفية المعالجات' });
  const topOf = async (name: string) => (await filters.getByRole('button', { name }).boundingBox())?.y;
  // Two buttons with the same top edge stand in one row. If the filters wrapped, the second would
  // lie lower.
  expect(await topOf('تاريخ البدء')).toBe(await topOf('حالة المعالجة'));
  expect(clinic.faults).toEqual([]);
});

it('leads a keyboard from the search to a patient and back to the row, and past the list under the settings', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  const hasFocus = (control: Locator) => control.evaluate((element) => element === document.activeElement);
  const search = rana.getByTestId('patient-search');
  await rana.getByTestId('patients').waitFor();
  // The browser opens its own search unless the page prevents that.
  const answers = await rana.evaluateHandle(() => {
    const found: boolean[] = [];
    // This listener runs in the capture phase, before handlers on the elements further in. The
    // timeout postpones the reading until they are done, when defaultPrevented is final.
    const note = (event: KeyboardEvent) => event.key === 'f' && setTimeout(() => found.push(event.defaultPrevented));
    addEventListener('keydown', note, { capture: true });
    return found;
  });
  await rana.keyboard.press('ControlOrMeta+f');
  // Pressed again with the focus already in the search field, where the browser's own search has
  // to stay away too.
  await rana.keyboard.press('ControlOrMeta+f');
  await expect.poll(() => answers.jsonValue()).toEqual([true, true]);
  await rana.keyboard.press('Enter');
  expect(await hasFocus(search)).toBe(true);

  // The fourth row, so that a focus which merely falls on the start of the list would not pass for
  // a return to this one.
  const row = rana.getByTestId(/^patient-row-(?!ellipsis)/).nth(3);
  await row.focus();
  await rana.keyboard.press('Enter');
  await rana.waitForURL(/patients\/./);
  const heading = rana.getByTestId('screen-header').getByRole('heading');
  await expect.poll(() => hasFocus(heading)).toBe(true);
  await rana.goBack();
  await expect.poll(() => hasFocus(row)).toBe(true);

  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitem', { name: 'الإعدادات' }).click();
  const settings = rana.getByRole('dialog', { name: 'الإعدادات' });
  await expect.poll(() => hasFocus(settings)).toBe(true);
  // Each press has to find its next stop inside the panel. A focus that slipped to the list
  // beneath would give a count of 0.
  for (let press = 0; press < 3; press++) {
    await rana.keyboard.press('Tab');
    expect(await settings.locator(':focus').count()).toBe(1);
  }
  await rana.keyboard.press('Escape');
  // The menu item that opened the settings is gone by now, so the focus has to return to the
  // button that opened the menu.
  await expect.poll(() => hasFocus(rana.getByTestId('profile-button'))).toBe(true);
  expect(clinic.faults).toEqual([]);
});

it('gives the focus back to the profile button when the sign-out is called off', async () => {
  const rana = await clinic.signIn('owner');
  const opener = rana.getByTestId('profile-button');
  await opener.focus();
  await rana.keyboard.press('Enter');
  // The question is opened from a menu that closes. After Escape, the focus must not be lost with
  // the menu item but go to the profile button.
  await rana.getByRole('menuitem', { name: 'تسجيل الخروج' }).press('Enter');
  await rana.getByTestId('question-dialog').waitFor();
  await rana.keyboard.press('Escape');
  await rana.getByTestId('question-dialog').waitFor({ state: 'detached' });
  await expect.poll(() => opener.evaluate((element) => element === document.activeElement)).toBe(true);
});

it('opens the requested address after the sign-in, and keeps it while the clinic opens', async () => {
  const page = await clinic.openDevice();
  const place = '/appointments?day=2026-12-24';
  await page.goto(place);
  await page.getByTestId('welcome-sign-in').click();
  await page.getByTestId('email-or-phone-input').waitFor();
  // The requested address has to survive a reload in the middle of the sign-in, not just the way
  // through its pages.
  await page.reload();
  await enterPassword(page, 'doctor@demo.quorvelane.test');
  await page.waitForURL(place);
  // Whoever loses patience with the first download loads the page again.
  await page.reload();
  await page.getByTestId('tab-appointments').waitFor();
  await expect.poll(() => page.url()).toBe(clinic.url + place);
  expect(clinic.faults).toEqual([]);
});

it("shows the operators' notices until they are closed in one of the tabs", async () => {
  const { rows, store } = clinic.server.services;
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const notices = { upkeep: 'صيانة الليلة من الثانية حتى الثالثة', news: 'رقم الدعم الفنّي تغيّر' };
  // Writes both notices with their texts in one transaction, so that no notice can be read without
  // its translation.
  store.transaction(() => {
    for (const [id, message] of Object.entries(notices)) {
      // The ids come back in the test ids: upkeep is found as system-alert-upkeep, and as
      // signin-alert-upkeep before the sign-in.
      rows.write('system_alerts', { id, level: 'warn', dismissibility: 'dismissable', audience: 'all', ...times });
      rows.write('alert_translations', { id: `${id}-ar`, alert_id: id, locale: 'ar_SY', message, ...times });
    }
  });
  const page = await clinic.openDevice();
  await page.goto('/auth');
  await page.getByTestId('signin-alert-upkeep').waitFor();
  await clinic.signInOn(page, 'doctor');
  // A page in the same context shares its cookies and storage, as a second tab of one browser
  // does.
  const otherTab = await page.context().newPage();
  await otherTab.goto('/patients');
  await otherTab.getByTestId('system-alert-upkeep').waitFor();
  await page.getByTestId('system-alert-dismiss-upkeep').click();
  // The notice was closed in the first tab and has to vanish here without a reload.
  await otherTab.getByTestId('system-alert-upkeep').waitFor({ state: 'detached' });
  await otherTab.getByTestId('system-alert-dismiss-news').click();
  await page.reload();
  await page.getByTestId('patients').waitFor();
  // One notice was closed in each tab. After the reload neither may return, so both choices must
  // have been stored.
  expect(await page.getByTestId(/^system-alert-/).count()).toBe(0);
});

it('leads from the link of an invitation through the sign-in into the new clinic', async () => {
  const page = await clinic.openDevice({ viewport: { width: 390, height: 844 } });
  await page.goto('/invite');
  await page.getByTestId('invite-landing-sign-in').click();
  await enterPassword(page, 'doctor@demo.quorvelane.test');
  await page.getByText('عيادة النور').waitFor();
  await page.getByRole('radio', { name: 'قبول' }).click();
  await page.getByTestId('invite-continue').click();
  await page.getByTestId('profile-button').click();
  // The checked item is the clinic now open, so accepting the invitation has also switched to it.
  await page.getByRole('menuitemcheckbox', { name: 'عيادة النور', checked: true }).waitFor();
  expect(await page.getByTestId('invites-menu-count').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('asks before going back from a changed form, also in browsers without the Navigation API', async () => {
  const rana = await clinic.openDevice();
  // Has to be set before the sign-in loads the first page, because an init script runs ahead of
  // the scripts of each later load. That is why this test opens a bare device and signs in
  // afterwards.
  await rana.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }));
  await clinic.signInOn(rana, 'owner');
  await rana.getByTestId('patients').getByRole('link').first().click();
  await rana.getByTestId('patient-edit').click();
  const address = rana.url();
  await rana.getByTestId('patient-note').fill('حسّاسية');
  // The open question holds the navigation back, so goBack may never finish. It gives up after a
  // second, and its error is ignored because the following lines check the outcome.
  await rana.goBack({ timeout: 1000 }).catch(() => null);
  await rana.getByRole('button', { name: 'متابعة التعديل' }).click();
  expect(await rana.getByTestId('patient-note').inputValue()).toBe('حسّاسية');
  expect(rana.url()).toBe(address);
  // Asked a second time, now to give up the changes. This closes the form but stays with the
  // patient.
  await rana.goBack({ timeout: 1000 }).catch(() => null);
  await rana.getByRole('button', { name: 'إغلاق دون حفظ' }).click();
  await rana.getByTestId('patient-note').waitFor({ state: 'detached' });
  // With the form gone, nothing is left to ask about, and a single step back leaves the patient.
  await rana.goBack({ timeout: 1000 }).catch(() => null);
  await rana.getByTestId('patient-edit').waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});

it('keeps a changed form when back is pressed twice in a hurry', async () => {
  const rana = await clinic.signIn('owner');
  await rana.getByTestId('patients').getByRole('link').first().click();
  await rana.getByTestId('patient-edit').click();
  const address = rana.url();
  await rana.getByTestId('patient-note').fill('حسّاسية');
  // The browser itself asks when the second press would leave the application.
  rana.on('dialog', (dialog) => dialog.dismiss());
  // Starts both steps back without waiting for the first, so the second arrives while the first is
  // still being dealt with.
  await Promise.all([1, 2].map(() => rana.goBack({ timeout: 1000 }).catch(() => null)));
  // The address may change for a moment before it is restored, so it is polled before the text in
  // the form is checked.
  await expect.poll(() => rana.url()).toBe(address);
  expect(await rana.getByTestId('patient-note').inputValue()).toBe('حسّاسية');
  expect(clinic.faults).toEqual([]);
});
