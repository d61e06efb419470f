/*
 * Changes a clinic's working hours on two devices and compares what the pages show with the stored
 * periods. Both pages stay open on the same future week for both tests, and the second test goes
 * on from the week that the first one saved, so their order matters. Within a test, hours are
 * opened, days closed and the editor saved through small helpers, while `storedHours` and
 * `storedDays` read the rows afresh at each call and can therefore be polled.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { middleOf } from './support/middleOf.ts';
import { showWeeks } from './support/showWeeks.ts';

/** A Sunday after all that the demonstration plans. */
const sunday = new Date();
// Sunday is day 0, so taking off the weekday lands on one: from a Wednesday (3) it is 67 days
// ahead. `setDate` carries days beyond the month's end into the following months.
sunday.setDate(sunday.getDate() + 70 - sunday.getDay());
const date = dateText(sunday);

let clinic: Clinic;
let owner: Page;
/** The receptionist has a phone, and may change the clinic's hours too. */
let reception: Page;
/** The owner's place in this clinic, one of two that they have. */
let ownerId: string;

beforeAll(async () => {
  clinic = await openClinic();
  const { user_id } = clinic.memberOf('owner');
  const { organization_id } = clinic.memberOf('doctor');
  // The user alone would match both of the owner's places, so the doctor's organization picks the
  // one in this clinic.
  ownerId =
    clinic.server.services.rows.find('user_organization_associations', { organization_id, user_id })[0]?.id ?? '';
  clinic.setRight('receptionist', 'organization_settings.edit', 'allow');
  [owner, reception] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('receptionist', PHONE)]);
  await showWeeks(owner, { user_id, organization_id });
  await Promise.all([owner, reception].map((page) => page.goto(`/appointments?custom=${date}`)));
  // Closing a day that has visits opens a sheet that lists them.
  for (const page of [owner, reception]) {
    // Playwright runs the handler whenever the sheet turns up before an action, so no step below
    // has to know whether a closed day had visits.
    await page.addLocatorHandler(page.getByTestId('closed-visits-close'), (close) => close.click());
  }
});
afterAll(() => clinic.close());

const openHours = async (page: Page) => {
  await page.getByTestId('calendar-options-trigger').click();
  await page.getByTestId('calendar-schedule').click();
  await page.getByTestId('editable-accordion-toggle-saturday').waitFor();
};
const closeDay = async (page: Page, day: string) => {
  // The day has to be unfolded first, as the switch that closes it is inside.
  await page.getByTestId(`editable-accordion-toggle-${day}`).click();
  await page.getByTestId(`org-schedule-day-${day}-closed`).click();
};
const save = async (page: Page) => {
  await page.getByTestId('schedule-save').click();
  // A vanished editor says nothing about the server yet, which is why the tests poll the stored
  // rows after saving.
  await page.getByTestId('schedule-editor').waitFor({ state: 'detached' });
};

const isDisabled = (page: Page, control: string) => page.getByTestId(control).isDisabled();

/** "monday 10:00-14:00" for each stored period. */
const textsOf = (rows: readonly { day_of_week: string | null; starts_at: string | null; ends_at: string | null }[]) =>
  rows.map((row) => `${row.day_of_week} ${row.starts_at?.slice(0, 5)}-${row.ends_at?.slice(0, 5)}`).sort();
const storedHours = () => {
  const { organization_id } = clinic.memberOf('doctor');
  return textsOf(clinic.server.services.rows.find('organization_work_schedules', { organization_id }));
};
/**
 * A closed day has no period and so is missing here; a day with two periods counts once.
 */
const storedDays = () => new Set(storedHours().map((period) => period.split(' ')[0]));

it('sets the week in the list and on the grid, gives it to a member, and calendar and bookings follow', async () => {
  await openHours(owner);
  await owner.getByTestId('editable-accordion-toggle-monday').click();
  const monday = owner.getByTestId('org-schedule-day-monday').first();
  await monday.getByLabel('إلى').fill('14:00');
  // The new period starts an hour after the last one ends and takes an hour: after 14:00 it is
  // 15:00-16:00, as the stored rows show below.
  await monday.getByText('إضافة فترة دوام').click();
  await closeDay(owner, 'sunday');
  await expect.poll(() => isDisabled(owner, 'org-schedule-undo')).toBe(false);
  // Undo opens Sunday again and redo has to close it again: if it didn't, Sunday would be among
  // the stored days.
  await owner.getByTestId('org-schedule-undo').click();
  await owner.getByTestId('org-schedule-redo').click();

  await owner.getByTestId('org-schedule-mode-calendar').click();
  // The column of one element and the height of another meet in Friday's column, halfway down the
  // grid, where the click adds a period.
  const { x } = await middleOf(owner.getByTestId('org-schedule-calendar-day-friday'));
  const { y } = await middleOf(owner.getByTestId('org-schedule-calendar'));
  await owner.mouse.click(x, y);
  await owner.getByRole('button', { name: /^الجمعة، / }).waitFor();

  await owner.getByTestId(`schedule-subject-list-item-${ownerId}`).click();
  await owner.getByTestId('member-hours-custom').click();
  // The clinic's hours aren't saved yet at this point, so the copy has to take them from the
  // editor; one save then stores both.
  await owner.getByTestId('member-hours-copy-clinic').click();
  await save(owner);
  await expect.poll(storedHours).toContain('monday 15:00-16:00');
  expect(storedHours()).toContain('monday 10:00-14:00');
  expect([...storedDays()].sort()).toEqual(['friday', 'monday', 'saturday', 'thursday', 'tuesday', 'wednesday']);
  const own = clinic.server.services.rows.find('member_work_schedules', { organization_association_id: ownerId });
  expect(textsOf(own)).toEqual(storedHours());

  // The calendar's week begins on Saturday, too.
  const closed = owner.getByTestId('week-view-column-bg-c1').first().locator('> *');
  // Column c1 is the second one, Sunday in a week that begins on Saturday. One shade of full
  // height means that the whole day is closed.
  await expect.poll(() => closed.evaluateAll((shades) => shades.map((shade) => shade.style.height))).toEqual(['100%']);
  await owner.getByTestId('add-appointment-button').click();
  const suggestions = owner.getByTestId(/^start-suggestion-\d/);
  // `evaluateAll` doesn't wait, and an empty list would pass the check below without proving
  // anything.
  await suggestions.first().waitFor();
  const starts = await suggestions.evaluateAll((all) =>
    all.map((one) => Number(one.dataset.testid?.split('-').at(-1))),
  );
  // Each test id ends with the start in milliseconds, and day 0 is the closed Sunday.
  expect(starts.map((start) => new Date(start).getDay())).not.toContain(0);
  await owner
    .getByTestId('appointment-date')
    .fill(`${sunday.getDate()}/${sunday.getMonth() + 1}/${sunday.getFullYear()}`);
  await owner.getByTestId('appointment-time').fill('11:00');
  await owner.getByTestId('conflict-warnings').getByText('هذا الوقت خارج دوام العيادة.').waitFor();
  await owner.getByTestId('layer-close-button').click();
  await owner.getByTestId('question-dialog').getByRole('button', { name: 'إغلاق دون حفظ' }).click();
  expect(clinic.faults).toEqual([]);
});

it('never silently replaces the week of a colleague who changes it at the same time, or without a network', async () => {
  // Both editors are open before either changes anything, so both start from the same stored week.
  await Promise.all([openHours(reception), openHours(owner)]);
  await owner.getByTestId('schedule-subject-list-item-clinic').click();
  await closeDay(reception, 'thursday');
  await closeDay(owner, 'tuesday');
  await save(owner);
  // The notice has to be there before the second save: from then on, replacing the other week is a
  // choice.
  await reception.getByTestId('schedule-changed-meanwhile').waitFor();
  await save(reception);
  await expect.poll(() => storedDays().has('thursday')).toBe(false);
  // A save stores the whole week and not the one changed day, so Tuesday, which the owner had just
  // closed, is open again.
  expect(storedDays().has('tuesday')).toBe(true);

  await Promise.all([openHours(reception), openHours(owner)]);
  // Stopped after both editors have loaded, so that both changes are made and saved while neither
  // can reach the server.
  await clinic.server.stop();
  await closeDay(reception, 'monday');
  await closeDay(owner, 'wednesday');
  await Promise.all([save(reception), save(owner)]);
  await clinic.server.restart();
  const notices = () => Promise.all([owner, reception].map((page) => page.getByTestId('refused-changes').count()));
  // Which device gets through first is open, so the counts are sorted: one page has a refused
  // change and the other has none.
  await expect.poll(async () => (await notices()).toSorted()).toEqual([0, 1]);
  // Exactly one closing took effect. If the reception's did, Monday is gone and Wednesday is still
  // there; otherwise it is the other way round.
  expect(storedDays().has('monday')).not.toBe(storedDays().has('wednesday'));
  expect(clinic.faults).toEqual([]);
});
