/*
 * Drives the task list through real browser pages: on a phone, in the panel beside the calendar,
 * and for a member who may read no tasks but his own. One clinic is opened before the tests and
 * shared by them, so what one test adds is still there for the next, and each looks for a name of
 * its own. A test signs in, waits for the first sync, acts by pointer and keyboard, and reads the
 * outcome from rows, the address or a downloaded file.
 */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { dateText } from './support/dateText.ts';
import { findMissedByFingers } from './support/findMissedByFingers.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const STATUS_PILL = 'tasks-quick-filters-group-1';
/**
 * Takes a page or a part of it, because beside the calendar the same task also has a checkbox in
 * the calendar itself.
 */
const taskIn = (list: Page | Locator, name: string) => list.getByRole('checkbox', { name, exact: true });

/** Chooses in the menu of a pill, and closes it. */
const narrow = async (page: Page, pill: Locator, choice: string) => {
  await pill.click();
  // The match must be exact: «المكتملة» is also the end of «غير المكتملة», so a loose one would
  // fit both choices.
  await page.getByRole('menuitemcheckbox', { name: choice, exact: true }).click();
  await page.keyboard.press('Escape');
};

it('adds a task on a phone, ticks it off, finds it among the completed ones, and takes that back', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  // Unknown filters, and a member of no clinic here, are ignored.
  await rana.goto('/tasks?status=lost&due=someday&member=0a1b2c3d-0000-4000-8000-00000000000a');
  await waitForFirstSync(rana);
  // The pattern counts test ids that go on with hex digits and a dash, as an id does, and passes
  // over those that go on with another word. More than five rows show that the unknown filters did
  // not empty the list.
  await expect.poll(() => rana.getByTestId(/^task-row-[\da-f]+-/).count()).toBeGreaterThan(5);

  await rana.getByTestId('task-search').fill('قفّازات');
  await expect.poll(() => rana.getByTestId(/^task-row-[\da-f]+-/).count()).toBe(1);
  await rana.getByRole('button', { name: 'مهمة جديدة' }).click();
  // Spaces are no name. The next fill needs the form to be open still, so the test would stop
  // there if this save had closed it.
  await rana.getByTestId('task-name').fill('   ');
  await rana.getByRole('button', { name: 'حفظ' }).click();
  await rana.getByTestId('task-name').fill('شراء لمبات');
  await rana.getByRole('button', { name: 'حفظ' }).click();
  await rana.getByTestId('task-form').waitFor({ state: 'detached' });
  // The new task is shown, though it doesn't match the search.
  const lamps = taskIn(rana, 'شراء لمبات');
  await lamps.click();
  await rana.getByRole('status').filter({ hasText: 'أُنجزت المهمة' }).waitFor();
  const status = rana.getByTestId(STATUS_PILL);
  // A ticked task has to leave the list of open ones, and come back once the filter asks for
  // completed ones.
  await narrow(rana, status, 'غير المكتملة');
  await lamps.waitFor({ state: 'detached' });
  await narrow(rana, status, 'المكتملة');
  await expect.poll(() => rana.url()).toContain('status=completed');
  expect(await lamps.isChecked()).toBe(true);
  await lamps.click();
  await lamps.waitFor({ state: 'detached' });

  // Without the reset, the filter for completed tasks would go on hiding the one that was just
  // unticked.
  await rana.getByTestId('tasks-quick-filters-pill-reset').click();
  await rana.getByTestId('task-search').fill('لمبات');
  await expect.poll(() => rana.getByTestId(/^task-row-[\da-f]+-/).count()).toBe(1);
  expect(await lamps.isChecked()).toBe(false);
  expect(await findMissedByFingers(rana)).toEqual([]);
  expect(clinic.faults).toEqual([]);
});

it('ticks a task off in the list beside the calendar, which has filters of its own', async () => {
  const { organization_id, id: doctorId } = clinic.memberOf('doctor');
  // Earlier than all appointments: beside one, the task may be too narrow for its checkbox.
  const early = new Date();
  // Six o'clock in the time zone of the test process. toISOString writes the same moment in UTC,
  // so at UTC+3 it is stored as 03:00.
  early.setHours(6, 0, 0, 0);
  const now = new Date().toISOString();
  const task = { organization_id, assigned_organization_member_id: doctorId, created_at: now, updated_at: now };
  const id = clinic.add('todos', {
    ...task,
    description: 'معايرة الجهاز',
    due_at: early.toISOString(),
    due_is_all_day: 0,
  });

  const rana = await clinic.signIn('owner');
  await rana.goto(`/appointments?day=${dateText(early)}&member=${doctorId}`);
  await waitForFirstSync(rana);
  await rana.getByTestId('mini-app-rail-tasks').click();
  const panel = rana.getByTestId('mini-app-sidebar');
  const block = rana.getByTestId(`task-toggle-${id}`);
  await block.waitFor();
  // Kept to show that the panel's filter stays out of the page's address, while on /tasks the same
  // pill writes status=completed there.
  const address = rana.url();
  // With this filter a ticked task leaves the panel but not the calendar, where its state can
  // still be read from the block.
  await narrow(rana, panel.getByTestId(STATUS_PILL), 'غير المكتملة');
  await taskIn(panel, 'معايرة الجهاز').click();
  await taskIn(panel, 'معايرة الجهاز').waitFor({ state: 'detached' });
  await expect.poll(() => block.isChecked()).toBe(true);
  expect(rana.url()).toBe(address);

  await rana.getByRole('button', { name: 'تراجع' }).click();
  await taskIn(panel, 'معايرة الجهاز').waitFor();
  await expect.poll(() => block.isChecked()).toBe(false);
  expect(clinic.faults).toEqual([]);
});

it('shows, finds and exports only own tasks where a member may read no others', async () => {
  const { organization_id, id: doctorId } = clinic.memberOf('doctor');
  // 21:00 UTC on 4 March is midnight on 5 March at UTC+3. The export below has to print the day in
  // due_date, not the UTC day of due_at.
  const wholeDay = { due_at: '2026-03-04T21:00:00.000Z', due_is_all_day: 1, due_date: '2026-03-05' };
  const now = new Date().toISOString();
  const task = { organization_id, created_at: now, updated_at: now };
  clinic.add('todos', { ...task, ...wholeDay, description: 'جرد يخصّني', assigned_organization_member_id: doctorId });
  // The sign-in comes first because the second task goes into this page's own database. It is put
  // into the table behind PowerSync's view, where an insert queues no upload, and it has no
  // assignee.
  const samer = await clinic.signIn('doctor');
  // As if it had been there before the right was taken away, and the sync had not come by since.
  await (await dataSystemOf(samer)).evaluate(
    ({ powersync }, data) => powersync.execute('insert into ps_data__todos (id, data) values (uuid(), ?)', [data]),
    JSON.stringify({ ...task, description: 'جرد لا يخصّني' }),
  );
  await samer.getByTestId('tab-tasks').click();
  await waitForFirstSync(samer);
  await taskIn(samer, 'جرد يخصّني').waitFor();
  // The member's name should stand once for each row. An unassigned task among them would make the
  // rows outnumber the names.
  const own = await samer.getByTestId(/^task-row-[\da-f]+-/).count();
  expect(await samer.getByTestId('tasks').getByText('سامر عيد').count()).toBe(own);
  await samer.getByTestId('task-search').fill('جرد');
  // Both stocktaking tasks begin with this word, so a single hit means that the search keeps the
  // other one hidden too.
  await expect.poll(() => samer.getByTestId(/^task-row-[\da-f]+-/).count()).toBe(1);

  // Listening begins before the clicks, and the promise is awaited after them; otherwise a quick
  // download could be missed.
  const download = samer.waitForEvent('download');
  await samer.getByTestId('export-button').click();
  await samer.getByTestId('export-csv').click();
  const lines = (await readFile(await (await download).path(), 'utf8')).trim().split(/\r?\n/);
  expect(lines).toContain('# البحث: «جرد»');
  // The lines about filters end at an empty line, and the header follows it. With the empty line
  // at index 3, the header is at 4 and the rows begin at 5.
  const rows = lines.slice(lines.indexOf('') + 2);
  expect(rows).toEqual(['1,جرد يخصّني,سامر عيد,2026-03-05,غير منجزة,,']);
  expect(clinic.faults).toEqual([]);
});
