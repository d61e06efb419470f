/*
 * Drives the week grid of the gallery with mouse, fingers and keyboard, and reads what it reports
 * in week-done. openWeek gives a test its own page, an item to act on and the signed distance to
 * the next day; gestures are worked out from that distance and HOUR, and expectDone polls the
 * report. Within a test, a gesture starts where the last one left the item, so their order
 * matters. One clinic serves all the tests.
 */
import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { fingerOn, touchesOn } from './support/fingerOn.ts';
import { middleOf } from './support/middleOf.ts';

const TABLET = { viewport: { width: 820, height: 1100 }, hasTouch: true, isMobile: true };
/** The height of an hour at the usual zoom, in points. */
const HOUR = 100;

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

type Direction = 'rtl' | 'ltr';

/** The grid of the gallery: on its first day an item lies from 9:30 to 10:00. */
const openWeek = async (device: Parameters<Clinic['openDevice']>[0], direction: Direction = 'rtl') => {
  const page = await clinic.openDevice(device);
  await page.goto('/gallery');
  const week = page.getByTestId('week');
  const item = week.locator('[data-block="0-0"]:not([aria-hidden=true] *)');
  await item.waitFor();
  if (direction === 'ltr') await page.getByRole('radio', { name: 'من اليسار' }).click();
  const center = () => week.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  await center();

  /** What has just been done to an item: on which day of the week, and from when to when. */
  const readDone = async () => {
    // The day on which the item ends is skipped, so one that runs past midnight counts for the day
    // it begins on. Text that does not match leaves the parts undefined, and the poll tries again.
    const [, what, day, from, to] =
      /^(.*?):.*?(\S+) (\S+) – \S+ (\S+)$/.exec(dropDirectionMarks(await page.getByTestId('week-done').innerText())) ??
      [];
    // Counts from Saturday: getDay() gives 6 for it, and (6 + 1) % 7 is 0.
    return [what, day && (new Date(day).getDay() + 1) % 7, `${from} – ${to}`];
  };
  const expectDone = (what: string, day: number, times: string) => expect.poll(readDone).toEqual([what, day, times]);
  // From one day to the next it is the item's width and the strip its column leaves free beside
  // it. Later days lie to the left in rtl, so nextDay is negative there.
  const width = ((await item.boundingBox())?.width ?? 0) + (device === DESKTOP ? 14 : 28);
  return { page, week, item, center, expectDone, nextDay: direction === 'rtl' ? -width : width };
};

/**
 * Gives a handle to the element, not a number, so that later calls read its scrollTop as it is
 * then.
 */
const scrollerIn = (week: Locator) =>
  week.evaluateHandle((element) => {
    const scrolls = (inner: Element) =>
      inner.scrollHeight > inner.clientHeight && getComputedStyle(inner).overflowY === 'auto';
    return [...element.querySelectorAll('*')].find(scrolls) ?? element;
  });

const hasFocus = (control: Locator) => control.evaluate((element) => element === document.activeElement);

/**
 * Leaves the button down, so that a caller can wait or press Escape before letting go.
 */
const dragWithMouse = async ({ mouse }: Page, from: { x: number; y: number }, right: number, down: number) => {
  await mouse.move(from.x, from.y);
  await mouse.down();
  await mouse.move(from.x + right, from.y + down, { steps: 5 });
};

it.each(['rtl', 'ltr'] as const)('moves, resizes and makes items with a mouse, %s', async (direction) => {
  const { page, week, item, expectDone, nextDay } = await openWeek(DESKTOP, direction);
  await dragWithMouse(page, await middleOf(item), 2 * nextDay, HOUR);
  await page.mouse.up();
  await expectDone('نقل', 2, '10:30 – 11:00');

  // A point just inside the top (-1) or bottom (1) edge, measured anew because the item has moved
  // or grown since the last drag.
  const edgeOf = async (edge: -1 | 1) => {
    const { x, y } = await middleOf(item);
    const { height = 0 } = (await item.boundingBox()) ?? {};
    return { x, y: y + edge * (height / 2 - 3) };
  };
  // An item that is resized stays in its day, wherever the mouse goes.
  await dragWithMouse(page, await edgeOf(1), nextDay, HOUR / 2);
  await page.mouse.up();
  await expectDone('تغيير المدّة', 2, '10:30 – 11:30');
  await dragWithMouse(page, await edgeOf(-1), -nextDay, -HOUR);
  await page.mouse.up();
  await expectDone('تغيير المدّة', 2, '09:30 – 11:30');

  // The free strip beside the item, at the end of its day's column.
  const { x, y } = await middleOf(item);
  // The item's edge is 7 points short of half a day from its middle, so 4 points short lies in the
  // strip. The middle is 10:30; 90 points higher is 9:36, and the drag of 95 points ends at 10:33.
  // The selection widens to whole quarters, from 9:30 to 10:45.
  const beside = { x: x + nextDay / 2 - Math.sign(nextDay) * 4, y: y - HOUR * 0.9 };
  await dragWithMouse(page, beside, 0, HOUR * 0.95);
  await page.mouse.up();
  await page.getByTestId('week-add').click();
  await expectDone('إضافة', 2, '09:30 – 10:45');

  await page.mouse.click(beside.x, beside.y - HOUR);
  const add = page.getByTestId('week-add');
  await expect.poll(() => add.isEnabled()).toBe(true);
  await page.mouse.click(beside.x, beside.y - 2 * HOUR);
  await expect.poll(() => add.isEnabled()).toBe(false);

  await dragWithMouse(page, await middleOf(item), nextDay, 0);
  // Escape comes while the button is still down and gives up the drag, so the last report is still
  // that of the added item.
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await week.click({ position: { x: 5, y: 5 } });
  await expectDone('إضافة', 2, '09:30 – 10:45');
  expect(clinic.faults).toEqual([]);
  await page.context().close();
});

it('scrolls at its edges while a block is dragged there', async () => {
  const { page, week, item, expectDone } = await openWeek(DESKTOP);
  const { y = 0, height = 0 } = (await week.boundingBox()) ?? {};
  const from = await middleOf(item);
  await dragWithMouse(page, from, 0, y + height - 5 - from.y);
  // The grid scrolls a little each frame, and a busy machine draws fewer frames.
  const scroller = await scrollerIn(week);
  const left = () => scroller.evaluate((grid) => grid.scrollHeight - grid.clientHeight - grid.scrollTop);
  await expect.poll(left).toBeLessThan(1);
  await page.mouse.up();
  // The start stops at the day's last quarter, and the half hour runs on past midnight.
  await expectDone('نقل', 0, '23:45 – 00:15');
  await page.context().close();
});

it('scrolls under a finger that sets out from a block', async () => {
  const { page, week, item } = await openWeek(TABLET);
  const scroller = await scrollerIn(week);
  const scrolled = () => scroller.evaluate(({ scrollTop }) => scrollTop);
  const top = await scrolled();
  const finger = await fingerOn(page);
  await finger(await middleOf(item), 0, -15);
  await expect.poll(scrolled).toBeGreaterThan(top + 100);
  expect(await page.getByTestId('week-done').innerText()).toBe('');
  await page.context().close();
});

it.each(['rtl', 'ltr'] as const)(
  'turns and zooms under fingers, and lets them drag blocks only by handles, %s',
  async (direction) => {
    const { page, week, item, center, expectDone, nextDay } = await openWeek(TABLET, direction);
    const finger = await fingerOn(page);
    const isShown = async () => (await item.count()) > 0;
    // From a later day, since a finger has to stay on the screen.
    const later = week.locator('[data-block="0-11"]:not([aria-hidden=true] *)');
    // Days follow the finger, so in rtl a push to the right brings in the later ones.
    await finger(await middleOf(later), nextDay < 0 ? 40 : -40, 1);
    await expect.poll(isShown).toBe(false);
    await page.getByTestId('week-today').click();
    await expect.poll(isShown).toBe(true);
    await center();
    // Points are measured before a gesture, which would miss an item that is still sliding.
    await (await item.elementHandle())?.waitForElementState('stable');
    expect(await page.getByTestId('week-done').innerText()).toBe('');

    // A long rest selects the item and brings out its handles. The finger's steps add up to ten
    // times what is given: HOUR / 10 comes to an hour, from 9:30 to 10:30.
    await finger(await middleOf(item), 0, 0, 500);
    await finger(await middleOf(week.getByTestId('block-drag-handle')), nextDay / 10, HOUR / 10);
    await expectDone('نقل', 1, '10:30 – 11:00');
    await finger(await middleOf(week.getByTestId('block-resize-bottom-end')), nextDay / 10, HOUR / 20);
    await expectDone('تغيير المدّة', 1, '10:30 – 11:30');
    await finger(await middleOf(week.getByTestId('block-resize-top-start')), 0, -HOUR / 20);
    await expectDone('تغيير المدّة', 1, '10:00 – 11:30');

    // A tap beside the item only removes its handles. After that, a long press selects empty time.
    const { x, y } = await middleOf(item);
    // The item's middle is now 10:45, and 240 points higher is 8:21. An hour's drag ends at 9:21,
    // which widens to 8:15 and 9:30.
    const empty = { x, y: y - 2.4 * HOUR };
    await page.touchscreen.tap(empty.x, empty.y);
    await week.getByTestId('block-drag-handle').waitFor({ state: 'detached' });
    expect(await page.getByTestId('week-add').isEnabled()).toBe(false);
    await finger(empty, 0, HOUR / 10, 500);
    await page.getByTestId('week-add').click();
    await expectDone('إضافة', 1, '08:15 – 09:30');

    const touch = await touchesOn(page);
    const { height = 0 } = (await item.boundingBox()) ?? {};
    const [upper, lower] = [
      { x, y: y - 50 },
      { x, y: y + 50 },
    ];
    // The fingers start 100 points apart and end 200 apart, which about doubles the height.
    await touch('touchStart', upper, lower);
    for (let step = 5; step <= 50; step += 5)
      await touch('touchMove', { x, y: upper.y - step }, { x, y: lower.y + step });
    await touch('touchEnd');
    await expect.poll(async () => (await item.boundingBox())?.height).toBeGreaterThan(height * 1.7);
    expect(clinic.faults).toEqual([]);
    await page.context().close();
  },
);

it('reaches, opens and moves blocks by keyboard', async () => {
  const { page, item, expectDone } = await openWeek(DESKTOP);
  await page.getByTestId('week-zoom-fit').focus();
  await page.keyboard.press('Tab');
  await expect.poll(() => hasFocus(item)).toBe(true);
  await page.keyboard.press('Enter');
  await expectDone('اختيار', 0, '09:30 – 10:00');
  await page.keyboard.press('Tab');
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowDown');
  await expectDone('نقل', 1, '09:45 – 10:15');
  // Shift+Tab leads from the handles to what stands before the grid.
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => hasFocus(page.getByTestId('week-delete'))).toBe(true);
  await page.context().close();
});
