/*
 * Books, moves, cancels and deletes appointments through the pages, and checks the rows on the
 * server. The owner is signed in on a phone and a desktop, and an assistant with fewer rights on a
 * desktop; the tests share these three pages, and each adds a patient of its own. The helpers open
 * a patient's appointments, then a form, then save or choose a status. Saving only shows that the
 * form has closed, so the tests poll the server for what was stored. Two tests stop the server and
 * start it again, to see what offline work leads to.
 */
import { isDeepStrictEqual } from 'node:util';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

type Appointment = StoredRow<'patient_appointments'>;

let clinic: Clinic;
let phone: Page;
let desktop: Page;
/** An assistant who may change only her own appointments. */
let huda: Page;
let organizationId: string;

const since = new Date(Date.now() - 30 * DAY_MS).toISOString();
const times = { created_at: since, updated_at: since };
const addPatient = (first_name: string) =>
  clinic.add('patient_profiles', { organization_id: organizationId, first_name, ...times });

const begun = new Date();
/** Far from the appointments of the demonstration, and still the same day if the test runs over midnight. */
const at = (hour: number, days = 70) => {
  const moment = new Date(begun);
  moment.setDate(moment.getDate() + days);
  moment.setHours(hour, 0, 0, 0);
  return moment.toISOString();
};
const stored = (id: string) => clinic.server.services.rows.read('patient_appointments', id);

beforeAll(async () => {
  clinic = await openClinic();
  organizationId = clinic.memberOf('doctor').organization_id ?? '';
  // The rights are taken away before the assistant signs in below, so her page starts with them
  // denied.
  for (const action of ['add', 'edit'] as const) clinic.setRight('assistant', `non_own_appointments.${action}`, 'deny');
  [phone, desktop, huda] = await Promise.all([
    clinic.signIn('owner', PHONE),
    clinic.signIn('owner', DESKTOP),
    clinic.signIn('assistant', DESKTOP),
  ]);
});
afterAll(() => clinic.close());

/**
 * The test id holds more than the prefix and the appointment's id, so the pattern allows for
 * anything in between.
 */
const block = (page: Page, id: string): Locator => page.getByTestId(new RegExp(`^appointment-block-.*${id}`));
const openAppointments = async (page: Page, patientId: string, ids: readonly string[]) => {
  await page.goto(`/patients/${patientId}/appointments`);
  // The cache matters to callers that stop the server next, and the blocks show that the booked
  // rows have reached this device.
  await Promise.all([waitForFirstSync(page), waitForAppCache(page), ...ids.map((id) => block(page, id).waitFor())]);
};
const openAppointment = async (page: Page, id: string) => {
  await block(page, id).click();
  await page.getByTestId('appointment-form').waitFor();
};
const save = async (page: Page) => {
  await page.getByTestId('form-save').click();
  // The form goes away once the change is accepted on the device. The server may still not have
  // it.
  await page.getByTestId('appointment-form').waitFor({ state: 'detached' });
};
const choose = async (page: Page, item: string) => {
  await page.getByTestId('appointment-status-menu-trigger').click();
  await page.getByTestId(item).click();
};
const answer = (page: Page, choice: string) =>
  page.getByTestId('question-dialog').getByRole('button', { name: choice }).click();
const shownStatus = (page: Page) => page.getByTestId('appointment-status-menu-trigger').innerText();

it("books by suggestion in four taps from a patient's page, also without a network", async () => {
  const patientId = addPatient('لؤلؤة');
  await phone.goto(`/patients/${patientId}`);
  const book = phone.getByRole('button', { name: 'موعد جديد' });
  // The data and the application must both be on the phone before the server stops, or the form
  // could not open.
  await Promise.all([waitForFirstSync(phone), waitForAppCache(phone), book.waitFor()]);
  await clinic.server.stop();
  await book.tap();
  // The first suggestion is filled in already.
  const suggestion = phone.getByTestId(/^start-suggestion-\d/).nth(1);
  // The test id ends with the start in milliseconds: 'start-suggestion-1700000000000' gives
  // 1700000000000.
  const start = Number((await suggestion.getAttribute('data-testid'))?.split('-').at(-1));
  await suggestion.tap();
  await phone.getByTestId('form-save').tap();
  await phone.getByTestId('appointment-form').waitFor({ state: 'detached' });
  await phone.getByText(/^حُجز الموعد: /).waitFor();
  // The new number in the tab's name has moved its neighbours: the line below the chosen tab must follow.
  await phone.getByRole('tab', { name: 'المواعيد ١' }).waitFor();
  // Measures how far the left edge of the line is from that of the chosen tab. If either is not
  // there, the result is null, which doesn't pass as less than 2, so the poll goes on.
  const lineBesideTab = () =>
    phone.getByRole('tablist').evaluate((row) => {
      const line = row.lastElementChild?.firstElementChild?.getBoundingClientRect();
      const tab = row.querySelector('[aria-selected="true"]')?.getBoundingClientRect();
      return line && tab ? Math.abs(line.left - tab.left) : null;
    });
  await expect.poll(lineBesideTab).toBeLessThan(2);

  await clinic.server.restart();
  const booked = () => clinic.server.services.rows.find('patient_appointments', { patient_profile_id: patientId });
  // The array must match in length too: one appointment, not a second one from sending again. It
  // lasts an hour although no length was chosen.
  await expect
    .poll(booked)
    .toMatchObject([{ starts_at: new Date(start).toISOString(), ends_at: new Date(start + HOUR_MS).toISOString() }]);
  expect(start).toBeGreaterThan(Date.now());
  expect(clinic.faults).toEqual([]);
});

it('warns of a conflict without blocking; moves, cancels, restores and deletes', async () => {
  const patientId = addPatient('مرجانة');
  // This one is moved from 10:00 to 13:00 below, right onto the next one, which makes the
  // conflict.
  const id = clinic.book(patientId, at(10), at(11));
  clinic.book(patientId, at(13), at(14));
  await openAppointments(desktop, patientId, [id]);
  // The appointment is in sight also after the window was narrow.
  for (const width of [800, 1440]) await desktop.setViewportSize({ width, height: 900 });
  const isInSight = async () => {
    // A block that is not drawn has no box and counts as 0 wide, so it is not in sight. Being
    // wider than 800 also proves that the layout has followed the window back to 1440.
    const { x = 0, width = 0 } = (await block(desktop, id).boundingBox()) ?? {};
    return x > 0 && width > 800;
  };
  await expect.poll(isInSight).toBe(true);
  await openAppointment(desktop, id);
  await desktop.getByTestId('appointment-time').fill('13:00');
  await desktop
    .getByTestId('conflict-warnings')
    .getByText(/المريض لديه موعد آخر في هذا الوقت \(١:٠٠.*٢:٠٠/)
    .waitFor();
  // One Tab from the minutes must lead to the notes: the text typed here is expected in `notes`.
  await desktop.getByTestId('appointment-minutes').focus();
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.type('بعد الأشعة');
  await save(desktop);
  // Only the start was filled in, and the end has moved along: 10–11 has become 13–14, still one
  // hour. The conflict did not stop the saving.
  await expect.poll(() => stored(id)).toMatchObject({ starts_at: at(13), ends_at: at(14), notes: 'بعد الأشعة' });

  await openAppointment(desktop, id);
  await choose(desktop, 'cancel-appointment');
  await answer(desktop, 'إلغاء الموعد');
  await expect.poll(() => shownStatus(desktop)).toContain('ملغى');
  // The status and the time of cancelling change together, and restoring must clear the time
  // again.
  await expect.poll(() => stored(id)).toMatchObject({ status: 'cancelled', canceled_at: expect.any(String) });
  await choose(desktop, 'restore-appointment');
  await expect.poll(() => stored(id)).toMatchObject({ status: 'scheduled', canceled_at: null });
  await choose(desktop, 'delete-appointment');
  await answer(desktop, 'حذف الموعد');
  await block(desktop, id).waitFor({ state: 'detached' });
  // Deleting removes the row from the server, unlike cancelling, which keeps it.
  await expect.poll(() => stored(id)).toBeUndefined();
  expect(clinic.faults).toEqual([]);
});

it('leaves no appointment that ends before it starts, or is cancelled and completed, when two devices were offline', async () => {
  const patientId = addPatient('فيروزة');
  // Three hours long, so that each device can shorten it in its own way: the phone to 10–11, the
  // computer to 12–13. Merged column by column, the start of one and the end of the other would
  // give 12–11.
  const moved = clinic.book(patientId, at(10), at(13));
  const over = clinic.book(patientId, at(10, -2), at(11, -2));
  await Promise.all([phone, desktop].map((page) => openAppointments(page, patientId, [moved, over])));
  await clinic.server.stop();

  // On the phone, the first appointment ends sooner, and the past one is marked as completed.
  await openAppointment(phone, moved);
  await phone.getByTestId('appointment-hours').fill('1');
  await save(phone);
  await openAppointment(phone, over);
  await choose(phone, 'completed');
  // Choosing a status leaves the form open, so it is closed by hand.
  await phone.getByTestId('layer-close-button').click();
  // On the computer, the first one starts later, and the past one is cancelled.
  await openAppointment(desktop, moved);
  await desktop.getByTestId('appointment-time').fill('12:00');
  await desktop.getByTestId('appointment-hours').fill('1');
  await save(desktop);
  await openAppointment(desktop, over);
  await choose(desktop, 'cancel-appointment');
  await answer(desktop, 'إلغاء الموعد');
  await desktop.getByTestId('layer-close-button').click();

  await clinic.server.restart();
  /** The patient's appointments on a device; undefined until it has sent everything. */
  const heldBy = async (page: Page) => {
    const system = await dataSystemOf(page);
    return system.evaluate(async ({ powersync }, patient) => {
      // PowerSync keeps local changes in `ps_crud` until they are uploaded. While any are left,
      // this device's rows may still change.
      const unsent = await powersync.getAll('select id from ps_crud');
      // A fixed order lets the two lists be compared item by item.
      const sql = 'select * from patient_appointments where patient_profile_id = ? order by id';
      return unsent.length > 0 ? undefined : ((await powersync.getAll(sql, [patient])) as Appointment[]);
    }, patientId);
  };
  const haveTheSame = async () => {
    const [here, there] = await Promise.all([phone, desktop].map(heldBy));
    // Two devices that are both still sending would give undefined twice, which counts as equal,
    // so that is ruled out first.
    return here !== undefined && isDeepStrictEqual(here, there);
  };
  await expect.poll(haveTheSame).toBe(true);
  const rows = new Map((await heldBy(phone))?.map((row) => [row.id, row]));
  const { starts_at, ends_at } = rows.get(moved) ?? {};
  // Either device may win, but its start and end must stay together.
  expect([`${at(10)} ${at(11)}`, `${at(12)} ${at(13)}`]).toContain(`${starts_at} ${ends_at}`);
  const { status, canceled_at } = rows.get(over) ?? {};
  expect(['completed', 'cancelled']).toContain(status);
  // A time of cancelling goes with the cancelled status and no other.
  expect(canceled_at !== null).toBe(status === 'cancelled');
  const notices = await Promise.all([phone, desktop].map((page) => page.getByTestId('refused-changes').count()));
  // One device's changes were refused and it says so, while the other shows nothing. Sorting
  // leaves open which is which.
  expect(notices.toSorted()).toEqual([0, 1]);
  expect(clinic.faults).toEqual([]);
});

it('lets an assistant with few rights book and cancel only for herself, and read the rest', async () => {
  const patientId = addPatient('زمرّدة');
  // Booked for the doctor, so to the assistant it is somebody else's appointment.
  const others = clinic.book(patientId, at(10), at(11), {
    assigned_organization_member_id: clinic.memberOf('doctor').id,
  });
  await openAppointments(huda, patientId, [others]);
  await openAppointment(huda, others);
  // She can open the form to read it, but has no button to save.
  expect(await huda.getByTestId('form-save').count()).toBe(0);
  await huda.keyboard.press('Escape');
  await huda.getByTestId('appointment-form').waitFor({ state: 'detached' });

  await huda.getByTestId('add-appointment-button').click();
  await huda
    .getByTestId(/^start-suggestion-\d/)
    .first()
    .click();
  await save(huda);
  // She chose only a time, so finding the row under her own membership shows that the form booked
  // it for her.
  const own = () =>
    clinic.server.services.rows.find('patient_appointments', {
      patient_profile_id: patientId,
      assigned_organization_member_id: clinic.memberOf('assistant').id,
    })[0];
  await expect.poll(own).toBeDefined();
  const id = own()?.id ?? '';
  await openAppointment(huda, id);
  await huda.getByTestId('appointment-status-menu-trigger').click();
  // Even her own appointment she can't delete, though she can cancel it.
  expect(await huda.getByTestId('delete-appointment').isDisabled()).toBe(true);
  await huda.getByTestId('cancel-appointment').click();
  await answer(huda, 'إلغاء الموعد');
  await expect.poll(() => stored(id)?.status).toBe('cancelled');
  expect(clinic.faults).toEqual([]);
});
