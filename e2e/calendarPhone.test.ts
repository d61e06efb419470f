/*
 * Checks the calendar on a phone whose one page and finger are shared by all the tests. beforeAll
 * books an hour at ten on the first and on the second of three days in a row; the tests then
 * swipe, turn the phone, and drag. Order matters: the fourth test moves the first appointment to
 * the second day, while two before it expect it on the first.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { dateText } from './support/dateText.ts';
import { fingerOn, touchesOn } from './support/fingerOn.ts';
import { middleOf } from './support/middleOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const FRIDAY = 5;

/** Ten weeks ahead, the demonstration has no appointments. */
const dayAt = (days: number) => {
  // Counts in calendar days, so it is ten o'clock local time even when the clocks change in
  // between.
  const day = new Date();
  day.setHours(10, 0, 0, 0);
  day.setDate(day.getDate() + 70 + days);
  return { tenOClock: day, date: dateText(day) };
};
const [first, second, third] = [dayAt(0), dayAt(1), dayAt(2)];

let clinic: Clinic;
let page: Page;
let finger: Awaited<ReturnType<typeof fingerOn>>;
/** The appointments of لؤلؤة and مرجانة, on the first and the second day. */
let ofFirst: string;
let ofSecond: string;

beforeAll(async () => {
  clinic = await openClinic();
  const { organization_id } = clinic.memberOf('receptionist');
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const book = (first_name: string, { tenOClock }: typeof first) =>
    clinic.book(
      clinic.add('patient_profiles', { organization_id, first_name, ...times }),
      tenOClock.toISOString(),
      new Date(tenOClock.getTime() + HOUR_MS).toISOString(),
    );
  ofFirst = book('لؤلؤة', first);
  ofSecond = book('مرجانة', second);
  page = await clinic.signIn('receptionist', PHONE);
  finger = await fingerOn(page);
});
afterAll(() => clinic.close());

const blockOf = (name: string) =>
  page.getByTestId('calendar').locator(`[data-block][aria-label*="${name}"]:not([aria-hidden=true] *)`);
const expectDay = ({ date }: typeof first) => expect.poll(() => page.url()).toContain(date);

it('turns the days under a finger, and shows what the next one holds before it is let go', async () => {
  await waitForFirstSync(page);
  await page.goto(`/appointments?custom=${first.date}`);
  await blockOf('لؤلؤة').waitFor();
  // Unlike blockOf, this also matches inside aria-hidden parts, so it can find a day that is not
  // yet turned to.
  const next = page.getByTestId('calendar').getByText('مرجانة');
  // The next day is drawn after the shown one.
  await next.waitFor({ state: 'attached' });
  const touch = await touchesOn(page);
  // Not awaited yet: on a slow machine the finger would rest, which picks up the block below.
  const isDown = touch('touchStart', { x: 60, y: 600 });
  for (let x = 80; x <= 320; x += 20) await touch('touchMove', { x, y: 600 });
  await isDown;
  // Later days lie to the left, below zero, so a positive middle means the next day has come in
  // while the finger is still down.
  await expect.poll(async () => (await middleOf(next)).x).toBeGreaterThan(0);
  await touch('touchEnd');
  await expectDay(second);
  await blockOf('مرجانة').waitFor();

  // The next swipe may come before the day has arrived.
  await finger({ x: 60, y: 600 }, 25, 0);
  await expectDay(third);
  // A swipe may also begin on the hours, at the edge of the screen.
  for (const _ of [1, 2]) await finger({ x: 370, y: 600 }, -25, 0);
  await expectDay(first);
  await blockOf('لؤلؤة').waitFor();
});

it('keeps the hours in sight when the phone is turned', async () => {
  await page.goto(`/appointments?custom=${first.date}`);
  await blockOf('لؤلؤة').waitFor();
  await page.setViewportSize({ width: 844, height: 390 });
  await page.getByTestId('calendar-today').waitFor();
  await page.setViewportSize(PHONE.viewport);
  await page.getByTestId('calendar-date-picker-trigger').waitFor();
  await expect.poll(async () => (await middleOf(blockOf('لؤلؤة'))).y).toBeLessThan(PHONE.viewport.height);
});

it('keeps the all-day row where it is on a day off, which has no doctors above it', async () => {
  // Days from the first one to the next Friday: from a Wednesday, (5 - 3 + 7) % 7 is 2. The 7
  // keeps a Saturday from giving -1. The day before serves as the comparison.
  const dayOff = (FRIDAY - first.tenOClock.getDay() + 7) % 7;
  const allDay = page.locator('[data-testid="all-day-c0"]:not([aria-hidden=true] *)');
  const placeOn = async ({ date }: typeof first) => {
    await page.goto(`/appointments?custom=${date}`);
    return middleOf(allDay);
  };
  expect(await placeOn(dayAt(dayOff))).toEqual(await placeOn(dayAt(dayOff - 1)));
});

it('moves an appointment over the edge of the screen into the next day, also without the server', async () => {
  // With the server stopped, the reload below can load the app only from this cache.
  await waitForAppCache(page);
  await page.goto(`/appointments?custom=${first.date}`);
  await blockOf('لؤلؤة').waitFor();
  await clinic.server.stop();
  // A rest without a move selects the block, which brings out the handle.
  await finger(await middleOf(blockOf('لؤلؤة')), 0, 0, 600);
  const handle = await middleOf(page.getByTestId('block-drag-handle'));
  // Ten steps end 4 points from the left edge: from 204, each is -20. Held there, the block goes
  // on to the next day.
  await finger(handle, (4 - handle.x) / 10, 0);
  await expectDay(second);
  await blockOf('لؤلؤة').waitFor();
  // The block is drawn in its new place before that is stored.
  const system = await dataSystemOf(page);
  // Once the change waits for upload it is on the device, so it outlasts the reload.
  await expect.poll(() => system.evaluate(({ currentStatus }) => currentStatus.pendingUploadCount)).toBeGreaterThan(0);
  await page.reload();
  await blockOf('لؤلؤة').waitFor();

  await clinic.server.restart();
  const startsAt = () => clinic.server.services.rows.read('patient_appointments', ofFirst)?.starts_at;
  await expect.poll(startsAt).toBe(second.tenOClock.toISOString());
});

it('lists the appointments of the chosen day, and opens them', async () => {
  // The flag is set before the page is loaded, so that it is there when the app starts.
  await page.evaluate(() => localStorage.setItem('device/devFeatureFlags', '{"enable_appointments_agenda_view":true}'));
  await page.goto(`/appointments?custom=${second.date}`);
  await page.getByTestId(`agenda-add-${second.date}`).waitFor();
  // Both appointments are on this day by now, so the id tells them apart.
  await page.getByTestId(`agenda-appointment-${ofSecond}`).tap();
  await page.getByTestId('appointment-form').getByText('مرجانة').waitFor();
  expect(clinic.faults).toEqual([]);
});
