/*
 * Checks what a receptionist and a doctor, signed in on separate devices, see and change in one
 * clinic. The tests book their own appointments in the same future week, act on one of the two
 * pages or on both, and then poll the row on the server. Blocks are found by id. Rights that a
 * test denies are given back in it, but the closed day of the last test stays.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { middleOf } from './support/middleOf.ts';
import { showWeeks } from './support/showWeeks.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/** The height of an hour at the usual zoom, in points. */
const HOUR = 100;

/** A Sunday after all that the demonstration plans. The week begins the day before. */
const sunday = new Date();
// Adding 70 days keeps the weekday and taking off getDay() leads back to its Sunday: from a
// Wednesday that is 67 days.
sunday.setDate(sunday.getDate() + 70 - sunday.getDay());
/**
 * Days count from that Sunday, while the columns of the grid count from the Saturday before it:
 * days 2 is column c3. The copy keeps sunday itself unchanged.
 */
const at = (hour: number, days = 0, minutes = 0) => {
  const moment = new Date(sunday);
  moment.setDate(moment.getDate() + days);
  moment.setHours(hour, minutes, 0, 0);
  return moment.toISOString();
};
const date = dateText(sunday);

let clinic: Clinic;
let reception: Page;
let doctor: Page;
let doctorId: string;
/** The owner's place in this clinic, one of two that they have. */
let colleagueId: string;
const created = new Date().toISOString();
const times = { created_at: created, updated_at: created };

const addPatient = (first_name: string) =>
  clinic.add('patient_profiles', { organization_id: clinic.memberOf('doctor').organization_id, first_name, ...times });
const book = (first_name: string, startsAt: string, endsAt: string, more: Partial<StoredRow<'patient_appointments'>>) =>
  clinic.book(addPatient(first_name), startsAt, endsAt, more);
const stored = (id: string) => clinic.server.services.rows.read('patient_appointments', id);

beforeAll(async () => {
  clinic = await openClinic();
  const { id, organization_id } = clinic.memberOf('doctor');
  const { user_id } = clinic.memberOf('owner');
  // The owner has a place in another clinic too, so the search takes both the user and this
  // organization.
  const [colleague] = clinic.server.services.rows.find('user_organization_associations', { organization_id, user_id });
  [doctorId, colleagueId] = [id, colleague?.id ?? ''];
  [reception, doctor] = await Promise.all([clinic.signIn('receptionist', DESKTOP), clinic.signIn('doctor', DESKTOP)]);
  await showWeeks(reception, clinic.memberOf('receptionist'));
  await showWeeks(doctor, clinic.memberOf('doctor'));
});
afterAll(() => clinic.close());

const blockOf = (page: Page, id: string) =>
  page.getByTestId('calendar').locator(`[data-block="${id}"]:not([aria-hidden=true] *)`);
const openWeek = async (page: Page, ...ids: string[]) => {
  await waitForFirstSync(page);
  await page.goto(`/appointments?custom=${date}`);
  await Promise.all(ids.map((id) => blockOf(page, id).waitFor()));
};
/** Presses by coordinates: blocks have no listeners of their own, the grid has one for all. */
const press = async (page: Page, id: string, button: 'left' | 'right' = 'left') => {
  await blockOf(page, id).scrollIntoViewIfNeeded();
  const { x, y } = await middleOf(blockOf(page, id));
  await page.mouse.click(x, y, { button });
};
/**
 * Positive days go left, since later days lie there, and positive hours go down. A column that has
 * no box counts as width 0, and the block would stay in its day.
 */
const drag = async (page: Page, id: string, days: number, hours: number) => {
  const block = blockOf(page, id);
  await block.scrollIntoViewIfNeeded();
  const { x, y } = await middleOf(block);
  const { width = 0 } = (await page.getByTestId('week-view-column-bg-c1').first().boundingBox()) ?? {};
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x - days * width, y + hours * HOUR, { steps: 5 });
  await page.mouse.up();
};

it("follows a colleague's move in an open form, and saves a note without undoing it", async () => {
  const id = book('ياقوتة', at(11), at(12), { assigned_organization_member_id: doctorId });
  await Promise.all([openWeek(reception, id), openWeek(doctor, id)]);
  await press(reception, id);
  await reception.getByTestId('appointment-notes').fill('حساسية من البنسلين');
  await drag(doctor, id, 1, 2);
  await expect.poll(() => stored(id)).toMatchObject({ starts_at: at(13, 1), ends_at: at(14, 1) });
  // Saving waits until the form shows the new time, 13:00 as 1:00. A save that sent the old time
  // would put the appointment back to 11:00.
  await expect.poll(() => reception.getByTestId('appointment-time').inputValue()).toContain('١:٠٠');
  await reception.getByTestId('form-save').click();
  await expect.poll(() => stored(id)).toMatchObject({ notes: 'حساسية من البنسلين', starts_at: at(13, 1) });
  expect(clinic.faults).toEqual([]);
});

it('lets a doctor move only own appointments, and none once the doctor may only read', async () => {
  const own = book('زمردة', at(9), at(10), { assigned_organization_member_id: doctorId });
  const other = book('لؤلؤة', at(9, 1), at(10, 1), { assigned_organization_member_id: colleagueId });
  await openWeek(doctor, own, other);
  // The drag that must fail comes first: once the allowed one after it has reached the server, the
  // first has had its chance as well.
  await drag(doctor, other, 1, 1);
  await drag(doctor, own, 1, 1);
  await expect.poll(() => stored(own)).toMatchObject({ starts_at: at(10, 1) });
  expect(stored(other)).toMatchObject({ starts_at: at(9, 1) });

  const addButton = doctor.getByTestId('add-appointment-button');
  const setRights = async (effect: 'deny' | null) => {
    for (const action of ['add', 'edit'] as const) clinic.setRight('doctor', `own_appointments.${action}`, effect);
    // The button follows the rights, so its state tells when the change has reached the doctor's
    // page.
    await expect.poll(() => addButton.isDisabled()).toBe(effect === 'deny');
  };
  await setRights('deny');
  // Were this drag to count, the next would end on Tuesday at 11:00 instead of Monday.
  await drag(doctor, own, 1, 0);
  await setRights(null);
  await drag(doctor, own, 0, 1);
  await expect.poll(() => stored(own)).toMatchObject({ starts_at: at(11, 1) });
  expect(clinic.faults).toEqual([]);
});

it('leads from the search to an appointment on a hidden day, at a hidden hour, of a doctor who is filtered out', async () => {
  // Five days after Sunday is Friday, a day off, and 3:00 lies outside the working hours.
  const id = book('زبرجدة', at(3, 5), at(4, 5), { assigned_organization_member_id: doctorId });
  await openWeek(reception);
  await reception.getByTestId('calendar-options-trigger').click();
  for (const what of ['days', 'hours']) await reception.getByTestId(`calendar-hide-off-${what}`).click();
  await reception.keyboard.press('Escape');
  await reception.getByRole('button', { name: 'إظهار أيام العطلة (موعد واحد)' }).waitFor();
  await reception.getByTestId(`appointment-quick-filters-pill-doctor.${colleagueId}`).click();
  // The count in the label goes when the filter drops the appointment. Without exact, the name
  // would match the label with the count as well.
  await reception.getByRole('button', { name: 'إظهار أيام العطلة', exact: true }).waitFor();

  await reception.getByTestId('appointments-search-trigger').click();
  await reception.getByTestId('appointments-search-input').fill('زبرجدة');
  await reception.getByTestId(`appointment-search-result-${id}`).click();
  const block = blockOf(reception, id);
  await block.waitFor();
  // waitFor does not ask whether the block is in the viewport, so its place is checked too: all of
  // it, and below the top 150 points.
  const isInSight = async () => {
    const { y = 0, height = 0 } = (await block.boundingBox()) ?? {};
    return y > 150 && y + height <= DESKTOP.viewport.height;
  };
  await expect.poll(isInSight).toBe(true);

  await press(reception, id, 'right');
  await reception.getByTestId('cancel-appointment').click();
  await reception.getByTestId('question-dialog').getByRole('button', { name: 'إلغاء الموعد' }).click();
  await expect.poll(() => stored(id)).toMatchObject({ status: 'cancelled' });
  expect(clinic.faults).toEqual([]);
});

it('closes the clinic for a day, and moves by keyboard the appointment that was on it, without a network', async () => {
  const id = book('عقيقة', at(15, 2), at(16, 2), { assigned_organization_member_id: doctorId });
  // Both the app and the appointment must be on the device before the server stops, or the reload
  // would show neither.
  await Promise.all([waitForAppCache(reception), openWeek(reception, id)]);
  await clinic.server.stop();
  await reception.reload();
  await blockOf(reception, id).waitFor();
  const { keyboard } = reception;

  await reception.locator('[data-testid="all-day-add-c3"]:not([aria-hidden=true] *)').press('Enter');
  await reception.getByTestId('all-day-add-blocked-c3').press('Enter');
  // Clearing the member makes it a closure of the whole clinic, stored below with a null
  // member_id.
  await reception.getByTestId('blocked-time-member-clear').press('Enter');
  await reception.getByTestId('blocked-time-reason').fill('صيانة');
  await reception.getByTestId('form-save').press('Enter');
  await reception.getByTestId(`closed-visit-${id}`).waitFor();
  await reception.getByTestId('closed-visits-close').press('Enter');
  await reception.getByTestId('all-day-c3').getByText('العيادة مغلقة').waitFor();

  await blockOf(reception, id).focus();
  await reception.getByTestId('block-drag-handle').waitFor();
  await keyboard.press('Tab');
  await keyboard.press('ArrowLeft');
  // One day to the left and a quarter down: Tuesday 15:00 becomes Wednesday 15:15.
  await keyboard.press('ArrowDown');
  // Waited for before the server returns, so that the move was surely made offline.
  await reception.getByTestId('time-changed').getByText(/٣:١٥/).waitFor();
  await clinic.server.restart();
  await expect.poll(() => stored(id)).toMatchObject({ starts_at: at(15, 3, 15) });
  const closures = clinic.server.services.rows.find('member_blocked_times', { reason: 'صيانة' });
  // The array must match in length too, so the closure was stored once.
  expect(closures).toMatchObject([{ member_id: null, start_date: expect.any(String) }]);
  expect(clinic.faults).toEqual([]);
});
