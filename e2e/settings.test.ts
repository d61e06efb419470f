/*
 * Checks how the settings open and close on computers and phones, and what different members find
 * there. On a wide window they lie as a panel over the page one was on, while a phone shows the
 * menu and each page in turn. The helpers find entries in the navigation and titles in the screen
 * header, so that equal words elsewhere on the page do not match. The tests share one clinic, but
 * each signs in on its own.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { accountDeletionsOf } from '../apps/server/src/auth/deletion/accountDeletions.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const chooseInProfileMenu = async (page: Page, name: string) => {
  await page.getByTestId('profile-button').click();
  await page.getByRole('menuitem', { name }).click();
};
const entry = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'الإعدادات' }).getByRole('link', { name });
const heading = (page: Page, name: string) => page.getByTestId('screen-header').getByRole('heading', { name });

it('opens over the clinic with the menu beside each page, and leads back to where one was', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  // The lookahead leaves out test ids such as patient-row-ellipsis and takes only the rows
  // themselves.
  await rana
    .getByTestId(/^patient-row-(?!ellipsis)/)
    .first()
    .click();
  await rana.waitForURL(/patients\/./);
  const place = rana.url();
  const panel = rana.getByRole('dialog', { name: 'الإعدادات' });
  // Kept as functions, so that each way out is tried only when the loop reaches it, with the panel
  // open again.
  const leaving = [
    () => rana.keyboard.press('Escape'),
    // On the tab bar, which is dimmed with all the rest.
    () => rana.mouse.click(1430, 450),
    // The other one is only for screen readers.
    () => rana.getByTestId('modal-close-button').last().click(),
    () => rana.goBack(),
  ];
  for (const leave of leaving) {
    await chooseInProfileMenu(rana, 'الإعدادات');
    // A wide window shows a page at once beside the menu. Which one comes first depends on the
    // member: the team for the owner, the services for the receptionist below.
    await heading(rana, 'الفريق الطبي').waitFor();
    await entry(rana, 'حول التطبيق').click();
    await heading(rana, 'حول التطبيق').waitFor();
    await entry(rana, 'الأمان').click();
    await heading(rana, 'الأمان').waitFor();
    expect(await panel.getByRole('link', { name: 'الأمان' }).getAttribute('aria-current')).toBe('page');
    await leave();
    await panel.waitFor({ state: 'detached' });
    // Several pages were opened in the panel, yet a single step back leads to the patient as well.
    // Moving between settings pages must therefore not pile up steps in the history.
    expect(rana.url()).toBe(place);
  }

  // Opened by its address, the page has nothing beneath it to go back to.
  await rana.goto('/settings/security');
  await heading(rana, 'الأمان').waitFor();
  await entry(rana, 'الدعم الفنّي').waitFor();
  expect(await panel.count()).toBe(0);
  expect(await rana.getByTestId('modal-close-button').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('lets no key reach what lies dimmed beneath the panel, also once the window has another size', async () => {
  const { store } = clinic.server.services;
  const { user_id } = clinic.memberOf('receptionist');
  // Scheduled before the sign-in, so that the notice with its cancel button is there when the
  // clinic opens.
  accountDeletionsOf(store).schedule(user_id ?? '');
  const page = await clinic.signIn('receptionist', { viewport: { width: 780, height: 900 } });
  const [notice, tabs] = [page.getByTestId('cancel-account-deletion'), page.getByTestId('profile-button')];
  // Counts each control only if no element around it is inert: "0,0" means that both are out of
  // reach, "1,1" that both can be used. A control that is absent also counts as 0, which is why
  // the notice is awaited first.
  const reachable = async () => {
    const found = await Promise.all([notice, tabs].map((one) => one.and(page.locator(':not([inert] *)')).count()));
    return found.join();
  };
  await notice.waitFor();
  await chooseInProfileMenu(page, 'الإعدادات');
  await heading(page, 'الخدمات').waitFor();
  await expect.poll(reachable).toBe('0,0');
  // The tabs move from below to beside the page.
  const { y: below = 0 } = (await tabs.boundingBox()) ?? {};
  await page.setViewportSize({ width: 1100, height: 700 });
  // Waits until the tabs have really moved. Otherwise the next check could still see the old
  // layout.
  await expect.poll(async () => (await tabs.boundingBox())?.y).not.toBe(below);
  expect(await reachable()).toBe('0,0');
  await page.keyboard.press('Escape');
  await expect.poll(reachable).toBe('1,1');
  expect(clinic.faults).toEqual([]);
});

it('leads a phone from the menu to a page and back, also where the page was opened from elsewhere', async () => {
  const sami = await clinic.signIn('doctor', PHONE);
  await sami.goto('/tasks');
  const back = () => sami.getByTestId('header-back-button').click();
  await chooseInProfileMenu(sami, 'الإعدادات');
  await entry(sami, 'الأمان').click();
  await heading(sami, 'الأمان').waitFor();
  // On a phone the page takes the place of the menu, unlike the panel on a computer, which shows
  // both.
  expect(await entry(sami, 'الأمان').count()).toBe(0);
  await back();
  await entry(sami, 'الأمان').waitFor();
  await back();
  await sami.waitForURL(`${clinic.url}/tasks`);

  // This item opens a settings page directly, without passing through the menu. Going back still
  // leads to the menu first and only then to the tasks.
  await chooseInProfileMenu(sami, 'المساعدة');
  await heading(sami, 'الحصول على المساعدة').waitFor();
  await back();
  await entry(sami, 'الأمان').waitFor();
  await back();
  await sami.waitForURL(`${clinic.url}/tasks`);
  expect(clinic.faults).toEqual([]);
});

it('keeps pages that a member may not see out of the menu, and says so at their address', async () => {
  const assistant = await clinic.signIn('assistant', PHONE);
  await assistant.goto('/settings');
  await entry(assistant, 'الأمان').waitFor();
  // The entry awaited above shows that the menu is drawn, so a count of 0 means that the wallets
  // were left out.
  expect(await entry(assistant, 'المحافظ').count()).toBe(0);
  await assistant.goto('/settings/wallets');
  await heading(assistant, 'المحافظ').waitFor();
  // The address still gives a page with its title, but without the means to add a wallet.
  expect(await assistant.getByTestId('add-wallet').count()).toBe(0);
  await assistant.getByTestId('header-back-button').click();
  await entry(assistant, 'الأمان').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('shows the developers’ page after enough presses on the version, and switches on what is unfinished', async () => {
  const page = await clinic.firstSignIn('owner', DESKTOP);
  await page.goto('/settings/about');
  const version = page.getByTestId('app-version');
  // Six presses must change nothing; the seventh reveals the entry.
  for (let press = 0; press < 6; press++) await version.click();
  expect(await entry(page, 'خيارات المطوّرين').count()).toBe(0);
  await version.click();
  await entry(page, 'خيارات المطوّرين').click();
  await page.getByTestId('enable_appointments_agenda_view').click();

  // Loads the application afresh, so the option that was switched on has to outlast the page.
  await page.goto('/appointments');
  await page
    .getByTestId(/^agenda-add-/)
    .first()
    .waitFor();

  await page.goto('/settings/developer');
  await page.getByTestId('hide-developer-options').click();
  await heading(page, 'حول التطبيق').waitFor();
  expect(await entry(page, 'خيارات المطوّرين').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});
