/*
 * Checks the appointments page against a running server, with an owner and a doctor signed in on
 * separate devices. They share one quiet day, filled in beforeAll, and blocks are found by the
 * name in their label because the first test changes the time. Order matters: the second test
 * counts the appointments made so far, and the last takes rights from the doctor without giving
 * them back.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { dateText } from './support/dateText.ts';
import { middleOf } from './support/middleOf.ts';
import { atHour, quietDay, times } from './support/quietDay.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/** The height of an hour at the usual zoom, in points. */
const HOUR = 100;
const [LULUA, MARJANA] = ['لؤلؤة', 'مرجانة'] as const;

let clinic: Clinic;
let rana: Page;
let samer: Page;
/** Samer's patient, with her appointment. */
let patientId: string;
let appointmentId: string;

beforeAll(async () => {
  clinic = await openClinic();
  const { organization_id, id: samerId } = clinic.memberOf('doctor');
  const addPatient = (first_name: string) => clinic.add('patient_profiles', { organization_id, first_name, ...times });
  const book = (patient_profile_id: string, hour: number, assigned_organization_member_id: string | null) =>
    clinic.add('patient_appointments', {
      patient_profile_id,
      assigned_organization_member_id,
      starts_at: atHour(hour),
      ends_at: atHour(hour + 1),
      status: 'scheduled',
      ...times,
    });
  patientId = addPatient(LULUA);
  appointmentId = book(patientId, 11, samerId);
  // No doctor is assigned, so this one is not among the doctor's own and goes once others'
  // appointments are denied.
  book(addPatient(MARJANA), 14, null);
  clinic.add('member_blocked_times', {
    organization_id,
    member_id: samerId,
    starts_at: atHour(15),
    ends_at: atHour(16),
    reason: 'غداء',
    ...times,
  });
  [rana, samer] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('doctor', DESKTOP)]);
});
afterAll(() => clinic.close());

const openDay = async (page: Page) => {
  await page.goto(`/appointments?day=${dateText(quietDay)}`);
  await blockOf(page, LULUA).waitFor();
};
/**
 * Matches part of the label, so the reason of a blocked time works as well as a patient's name.
 * Blocks inside aria-hidden parts are left out.
 */
const blockOf = (page: Page, name: string) =>
  page.getByTestId('calendar').locator(`[data-block][aria-label*="${name}"]:not([aria-hidden=true] *)`);
/**
 * The mouse takes coordinates of the viewport, so a block has to be scrolled there before its
 * middle is measured.
 */
const bringIntoSight = async (block: Locator) => {
  await block.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  return middleOf(block);
};
const press = async (page: Page, name: string) => {
  const { x, y } = await bringIntoSight(blockOf(page, name));
  await page.mouse.click(x, y);
};
/**
 * Negative hours move the block up, to an earlier time: -1 is 100 points.
 */
const move = async (page: Page, name: string, hours: number) => {
  const { x, y } = await bringIntoSight(blockOf(page, name));
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x, y + hours * HOUR, { steps: 5 });
  await page.mouse.up();
};
const save = async (page: Page) => {
  await page.getByTestId('form-save').click();
  await page.getByTestId('appointment-form').waitFor({ state: 'detached' });
};

it('agrees on one time for an appointment that two devices moved while the server was away', async () => {
  // Both devices must hold the appointment before the server stops, or they would have nothing to
  // move.
  await Promise.all([rana, samer].map(waitForFirstSync));
  await Promise.all([rana, samer].map(openDay));
  await clinic.server.stop();
  await move(rana, LULUA, 1);
  await move(samer, LULUA, -1);
  const labels = () => Promise.all([rana, samer].map((page) => blockOf(page, LULUA).getAttribute('aria-label')));
  // Labels carry the time, so two different ones show that the devices disagree, one at 12 and the
  // other at 10.
  await expect.poll(async () => new Set(await labels()).size).toBe(2);
  await clinic.server.restart();
  await expect.poll(async () => new Set(await labels()).size).toBe(1);
  // Either move may win, but start and end are checked as a pair: 10 with 13 would fail, and so
  // would the old 11 to 12.
  const { starts_at, ends_at } = clinic.server.services.rows.read('patient_appointments', appointmentId) ?? {};
  expect([
    [atHour(10), atHour(11)],
    [atHour(12), atHour(13)],
  ]).toContainEqual([starts_at, ends_at]);
  expect(clinic.faults).toEqual([]);
});

it('books for the patient whose page was open, but for none once another clinic is chosen', async () => {
  const patient = rana.getByTestId('appointment-patient');
  const chooseClinic = async (name: string) => {
    await rana.getByTestId('profile-button').click();
    await rana.getByRole('menuitemcheckbox', { name }).click();
  };
  const bookOnCalendar = async () => {
    await rana.goto(`/patients/${patientId}`);
    await rana.getByTestId('book-on-calendar').click();
    await expect.poll(() => patient.innerText()).toContain(LULUA);
  };
  await bookOnCalendar();
  await rana.keyboard.press('Escape');
  await patient.waitFor({ state: 'detached' });
  await chooseClinic('عيادة النور');
  // The address must have lost the booking before the form is opened again, since what follows
  // checks that no patient is carried over.
  await expect.poll(() => rana.url()).not.toContain('booking');
  await rana.getByTestId('add-appointment-button').click();
  await expect.poll(() => patient.innerText()).toContain('ابحث عن المريض');
  await rana.keyboard.press('Escape');
  await patient.waitFor({ state: 'detached' });

  await chooseClinic('عيادة الياسمين');
  await bookOnCalendar();
  // The first free time is filled in.
  await expect.poll(() => rana.getByTestId('appointment-time').inputValue()).not.toBe('');
  await save(rana);
  await expect.poll(() => rana.url()).not.toContain('booking');
  // Counts on the server: the appointment from beforeAll and the one just saved.
  const booked = () =>
    clinic.server.services.rows.find('patient_appointments', { patient_profile_id: patientId }).length;
  await expect.poll(booked).toBe(2);
  expect(clinic.faults).toEqual([]);
});

it('takes from an open calendar what its user may no longer see or do', async () => {
  await openDay(samer);
  await blockOf(samer, MARJANA).waitFor();
  clinic.setRight('doctor', 'non_own_appointments.read_basic', 'deny');
  await blockOf(samer, MARJANA).waitFor({ state: 'detached' });
  await blockOf(samer, LULUA).waitFor();
  // Asks the device's own database, so the rows must be gone from it and not merely from view. A
  // row without a doctor would appear here as a null id.
  const system = await dataSystemOf(samer);
  const doctors = await system.evaluate(({ powersync }) =>
    powersync.getAll('select distinct assigned_organization_member_id as id from patient_appointments'),
  );
  expect(doctors).toEqual([{ id: clinic.memberOf('doctor').id }]);

  await press(samer, 'غداء');
  const form = samer.getByTestId('blocked-time-form');
  // The button has to be there first; otherwise its absence later would prove nothing about the
  // rights.
  await form.getByTestId('form-save').waitFor();
  for (const action of ['add', 'edit'] as const) clinic.setRight('doctor', `own_appointments.${action}`, 'deny');
  await form.getByText('ليس لديك صلاحية لتعديل هذه الفترة').waitFor();
  expect(await form.getByTestId('form-save').count()).toBe(0);
  await samer.keyboard.press('Escape');
  await form.waitFor({ state: 'detached' });
  expect(await samer.getByTestId('add-appointment-button').isDisabled()).toBe(true);
  expect(clinic.faults).toEqual([]);
});
