/*
 * Fills one quiet day with four appointments and a task, and checks which of them the calendar
 * shows under different filters. The day is prepared once and the tests only read it, each through
 * a sign-in of its own. They set the filters with pills, with a drawer by keyboard, and by touch.
 * The calendar's text is polled until it holds just the expected items, since it is drawn again
 * after each choice.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { atHour, quietDay, times } from './support/quietDay.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
let address: string;

/**
 * In the order of their hours, from 11 to 15. `shown` filters this list, so expected items must be
 * written in this order too.
 */
const ITEMS = ['لؤلؤة', 'مرجانة', 'فيروزة', 'ياقوتة', 'جرد المخزن'];
const [LULUA, MARJANA, FAYRUZA, YAQUTA, STOCK] = ITEMS as [string, string, string, string, string];

beforeAll(async () => {
  clinic = await openClinic();
  const { organization_id, id: samerId } = clinic.memberOf('doctor');
  const { rows } = clinic.server.services;
  // The owner has two clinics: `memberOf` could name their place in the other one.
  const { user_id } = clinic.memberOf('owner');
  const ranaId = rows.find('user_organization_associations', { organization_id, user_id })[0]?.id;
  const chair = (name: string) => ({ assigned_chair_id: rows.find('chairs', { organization_id, name })[0]?.id });
  const service = (name: string) => ({ treatment_type_id: rows.find('treatment_types', { name })[0]?.id });
  // Adds a patient, a treatment and an appointment of one hour that belongs to both. `more` brings
  // the doctor and the chair, and for one of them the cancelling.
  const book = (first_name: string, hour: number, more: Partial<StoredRow<'patient_appointments'>>) => {
    const patient_profile_id = clinic.add('patient_profiles', { organization_id, first_name, ...times });
    const treatment_id = clinic.add('treatments', {
      patient_profile_id,
      ...service(first_name === LULUA ? 'تنظيف وتلميع' : 'معالجة لبّية'),
      ...times,
    });
    clinic.book(patient_profile_id, atHour(hour), atHour(hour + 1), { treatment_id, ...more });
  };
  const rana = { assigned_organization_member_id: ranaId };
  const samer = { assigned_organization_member_id: samerId };
  const first = chair('الكرسي ١');
  const second = chair('الكرسي ٢');
  // Each pair of doctor and chair occurs once: a filter by both leaves a single appointment. The
  // last one is cancelled, for the filter that hides those.
  book(LULUA, 11, { ...rana, ...first });
  book(MARJANA, 12, { ...rana, ...second });
  book(FAYRUZA, 13, { ...samer, ...second });
  book(YAQUTA, 14, { ...samer, ...first, status: 'cancelled', canceled_at: times.created_at });
  // The task has a doctor but neither chair, patient nor service, which shows how such filters
  // treat it.
  clinic.add('todos', {
    organization_id,
    description: STOCK,
    due_at: atHour(15),
    due_is_all_day: 0,
    assigned_organization_member_id: samerId,
    ...times,
  });
  address = `/appointments?day=${dateText(quietDay)}`;
});
afterAll(() => clinic.close());

/** The items of this day that the calendar shows. */
const shown = async (page: Page) => {
  const text = await page.getByTestId('calendar').innerText();
  return ITEMS.filter((item) => text.includes(item));
};
/**
 * The lists must be equal, so an item that should be hidden fails this as much as one that is not
 * there.
 */
const shows = (page: Page, items: string[]) => expect.poll(() => shown(page)).toEqual(items);
const pills = (page: Page) => page.getByTestId('appointment-quick-filters');
const chooseInPill = async (page: Page, pill: string, choice: string) => {
  await pills(page).getByRole('button', { name: pill, exact: true }).click();
  await page.getByRole('menuitemcheckbox', { name: choice, exact: true }).click();
  // The menu stays open after a choice, as several can be checked, so it is closed here.
  await page.keyboard.press('Escape');
};
const openDrawer = async (page: Page) => {
  await page.getByTestId('appointment-filters-button').click();
  return page.getByTestId('appointment-filters');
};
const apply = async (page: Page) => {
  await page.getByTestId('appointment-filters-apply').click();
  // Waiting for the drawer to go keeps the next step from reaching into it.
  await page.getByTestId('appointment-filters').waitFor({ state: 'detached' });
};

it('filters the day with pills, remembers the filters, and clears them with one press', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  await rana.goto(address);
  await waitForFirstSync(rana);
  await shows(rana, ITEMS);

  const samer = pills(rana).getByRole('checkbox', { name: 'سامر عيد' });
  await samer.click();
  await shows(rana, [FAYRUZA, YAQUTA, STOCK]);
  await chooseInPill(rana, 'الكراسي', 'الكرسي ١');
  // Of this doctor's two appointments, 13:00 is in the second chair and 14:00 in the first. The
  // task stays, although it has no chair.
  await shows(rana, [YAQUTA, STOCK]);
  await chooseInPill(rana, 'المهام', 'إخفاء المهام');
  // Tasks have a filter of their own, and only this one takes the task away.
  await shows(rana, [YAQUTA]);
  await rana.reload();
  await shows(rana, [YAQUTA]);
  // The tab's address names no filters: they are remembered.
  await rana.getByTestId('tab-patients').click();
  await rana.getByTestId('patients').waitFor();
  await rana.getByTestId('tab-appointments').click();
  await shows(rana, [YAQUTA]);

  // One press clears the doctor, the chair and the hidden tasks together.
  await pills(rana).getByRole('checkbox', { name: 'الكل' }).click();
  await shows(rana, ITEMS);
  expect(await samer.isChecked()).toBe(false);

  // A doctor is chosen again before changing clinics, because this choice must not follow into the
  // other one.
  await samer.click();
  await shows(rana, [FAYRUZA, YAQUTA, STOCK]);
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).click();
  await shows(rana, []);
  // An empty day alone could come from a filter that was carried over. The checked 'all' and the
  // address without a doctor rule that out.
  await pills(rana).getByRole('checkbox', { name: 'الكل', checked: true }).waitFor();
  expect(rana.url()).not.toContain('doctor');
  expect(clinic.faults).toEqual([]);
});

it('filters the day in the drawer by keyboard, and gives the focus back', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  await rana.goto(address);
  await waitForFirstSync(rana);
  await shows(rana, ITEMS);
  const button = rana.getByTestId('appointment-filters-button');
  await button.focus();
  await rana.keyboard.press('Enter');
  // The drawer must put the focus on its first field by itself: the keys below go wherever the
  // focus is.
  await rana
    .getByTestId('appointment-filters')
    .getByRole('combobox', { name: 'المرضى' })
    .and(rana.locator(':focus'))
    .waitFor();
  await rana.keyboard.press('Enter');
  await rana.keyboard.type(MARJANA);
  // Enter would take whatever stands first, so the list must be down to the one name before it is
  // pressed.
  await expect.poll(() => rana.getByRole('option').allInnerTexts()).toEqual([MARJANA]);
  await rana.keyboard.press('Enter');
  // This closes the list of names and not the drawer, whose button is pressed next.
  await rana.keyboard.press('Escape');
  await apply(rana);
  await shows(rana, [MARJANA, STOCK]);
  // With the drawer gone, the focus is back on the button that opened it, so a keyboard user goes
  // on from there.
  await button.and(rana.locator(':focus')).waitFor();

  await openDrawer(rana);
  await rana.getByTestId('appointment-filters-clear').click();
  await rana.getByTestId('appointment-filters-cancelled').click();
  await apply(rana);
  // The other patients are back, so the choice of one was cleared, and the cancelled appointment
  // at 14:00 is now hidden.
  await shows(rana, [LULUA, MARJANA, FAYRUZA, STOCK]);
  expect(clinic.faults).toEqual([]);
});

it('filters the day by touch', async () => {
  const samer = await clinic.signIn('doctor', PHONE);
  await samer.goto(address);
  await waitForFirstSync(samer);
  await shows(samer, ITEMS);
  await pills(samer).getByRole('button', { name: 'الأطباء' }).tap();
  await samer.getByRole('menuitemcheckbox', { name: 'رنا الحلبي' }).tap();
  await samer.keyboard.press('Escape');
  // The task belongs to the other doctor and still shows: choosing a doctor filters appointments,
  // not tasks.
  await shows(samer, [LULUA, MARJANA, STOCK]);

  const drawer = await openDrawer(samer);
  await drawer.getByRole('combobox', { name: 'الخدمات' }).tap();
  await samer.getByRole('option', { name: 'تنظيف وتلميع' }).tap();
  // The list of services lies over the drawer and both can be closed, so the last button is that
  // of the list.
  await samer.getByTestId('layer-close-button').last().tap();
  await apply(samer);
  // The pill and the drawer work together: the chosen doctor has two appointments, and one of them
  // is a cleaning.
  await shows(samer, [LULUA, STOCK]);
  await samer.reload();
  await shows(samer, [LULUA, STOCK]);
  await pills(samer).getByRole('checkbox', { name: 'الكل' }).tap();
  await shows(samer, ITEMS);
  expect(clinic.faults).toEqual([]);
});
