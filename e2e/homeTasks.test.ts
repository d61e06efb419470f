/*
 * Tests the order of tasks on the dashboard: that it survives a reload, that it leaves the tasks
 * tab alone, and that two devices agree on it after changes without a server. The tests share the
 * owner's page, and each goes back to the dashboard with openHome, because the page may have been
 * left on another tab. They read whatever order they find instead of expecting fixed names, so
 * tasks that an earlier test moved or added do no harm.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { middleOf } from './support/middleOf.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
let rana: Page;
beforeAll(async () => {
  clinic = await openClinic();
  rana = await clinic.signIn('owner', DESKTOP);
  await waitForFirstSync(rana);
  await waitForAppCache(rana);
});
afterAll(() => clinic.close());

const openHome = async (page: Page) => {
  await page.getByTestId('tab-dashboard').click();
  await page.getByTestId('dashboard-task-composer').waitFor();
  await handles(page).first().waitFor();
};
/**
 * Every task has one drag handle, whose label also carries the task's name; order and names are
 * both read from the handles.
 */
const handles = (page: Page) => page.getByTestId('home-tasks').getByTestId(/^handle-/);
/** The open tasks in the order of the page. */
const tasksOn = (page: Page) =>
  handles(page).evaluateAll((all) => all.map((handle) => handle.getAttribute('aria-label')?.replace('ترتيب: ', '')));

/**
 * Reads the order key from the server's rows, not from the page, and so tells whether a move has
 * been uploaded.
 */
const stored = (description = '') => clinic.server.services.rows.find('todos', { description })[0]?.order_key;

const drag = async (page: Page, from: number, to: number) => {
  const start = await middleOf(handles(page).nth(from));
  const end = await middleOf(handles(page).nth(to));
  await page.mouse.move(start.x, start.y);
  await page.mouse.down();
  // Moves straight down or up in ten steps, so that the page sees a drag under way and not a
  // single jump.
  await page.mouse.move(start.x, end.y, { steps: 10 });
  await page.mouse.up();
};
/**
 * Enter is pressed twice without a pause. A task that was added twice by this would fail the later
 * check that each name is there once.
 */
const add = async (page: Page, task: string) => {
  await page.getByTestId('dashboard-task-composer').fill(task);
  await page.getByTestId('dashboard-task-composer').press('Enter');
  await page.getByTestId('dashboard-task-composer').press('Enter');
  await expect.poll(() => tasksOn(page)).toContain(task);
};

const listedOn = async (page: Page) => {
  await page.getByTestId('tab-tasks').click();
  const rows = page.getByTestId(/^task-check-/);
  await rows.first().waitFor();
  return rows.evaluateAll((all) => all.map((row) => row.getAttribute('aria-label')));
};

it('keeps tasks where they were put, by mouse or keyboard, and leaves the list of tasks as it was', async () => {
  const listed = await listedOn(rana);
  await openHome(rana);
  const [first, second, third, fourth, ...others] = await tasksOn(rana);
  await drag(rana, 0, 3);
  // Moving index 0 to index 3 turns A B C D into B C D A; whatever follows keeps its place.
  const dragged = [second, third, fourth, first, ...others];
  expect(await tasksOn(rana)).toEqual(dragged);
  // The new key must have reached the server before the reload, so that the page can't come back
  // with the old order.
  await expect.poll(() => stored(first)).not.toBe('a0');
  await rana.reload();
  await expect.poll(() => tasksOn(rana)).toEqual(dragged);

  await handles(rana).nth(3).press('Enter');
  const up = rana.getByRole('menuitem', { name: 'نقل لأعلى' });
  // The menu stays open between steps, so three presses take the task from index 3 back to index
  // 0.
  for (let step = 0; step < 3; step++) await up.press('Enter');
  await expect.poll(() => tasksOn(rana)).toEqual([first, second, third, fourth, ...others]);
  await up.press('Escape');
  expect(await listedOn(rana)).toEqual(listed);
  expect(clinic.faults).toEqual([]);
});

it('agrees on one order, with each task once, after two devices were changed offline', async () => {
  const huda = await clinic.signIn('assistant', DESKTOP);
  // Both devices need their data and the cached application before the server stops, as they work
  // on their own from then on.
  await waitForFirstSync(huda);
  await waitForAppCache(huda);
  await Promise.all([openHome(rana), openHome(huda)]);
  await clinic.server.stop();
  await add(rana, 'شراء مصباح');
  await drag(rana, 1, 3);
  await add(huda, 'تجديد العقد');
  await drag(huda, 2, 1);
  await clinic.server.restart();
  await expect.poll(() => tasksOn(huda)).toContain('شراء مصباح');
  await expect.poll(() => tasksOn(rana)).toContain('تجديد العقد');
  // Both additions have crossed by now. The assistant's order is read once as the goal, and the
  // owner's page is polled until it matches.
  await expect.poll(async () => (await tasksOn(rana)).join()).toBe((await tasksOn(huda)).join());
  const tasks = await tasksOn(rana);
  expect(new Set(tasks).size).toBe(tasks.length);

  // The two tasks that were added offline have the same order key; another task still fits between them.
  await drag(rana, 4, 1);
  const [top, moved] = await tasksOn(rana);
  // The top task stays, and the one that was at index 4 is now second.
  expect([top, moved]).toEqual([tasks[0], tasks[4]]);
  await expect.poll(() => tasksOn(huda)).toEqual(await tasksOn(rana));
  expect(clinic.faults).toEqual([]);
});

it('leaves the next task alone when Space follows a click that ticked one off', async () => {
  await openHome(rana);
  const [first = '', next = ''] = await tasksOn(rana);
  const box = (name: string) => rana.getByTestId('home-tasks').getByRole('checkbox', { name, exact: true });
  await box(first).click();
  await expect.poll(() => tasksOn(rana)).not.toContain(first);
  // The click left the focus on a box that has gone with its task. Space must not reach the box
  // that moved up into its place.
  await rana.keyboard.press('Space');
  expect(await box(next).getAttribute('aria-checked')).toBe('false');
  expect(clinic.faults).toEqual([]);
});
