/*
 * Tests the whole task panel against a test clinic with two open and two completed tasks. The
 * tests find the tasks by the labels of their checkboxes and compare these in the order of the
 * page. Rights are taken away through the clinic's set of refused ones, before the panel is shown.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { Tasks } from './Tasks';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Both pairs are inserted in the reverse of the order in which they should appear, so a list
  // that isn't sorted fails the test.
  const task = { organization_id: 'clinic' };
  await clinic.insert(
    'todos',
    { ...task, id: 'gloves', description: 'طلب قفازات', order_key: 'a1' },
    { ...task, id: 'lamp', description: 'شراء مصباح', order_key: 'a0' },
    { ...task, id: 'late', description: 'جرد المواد', completed_at: '2026-12-02' },
    { ...task, id: 'early', description: 'صيانة الضاغط', completed_at: '2026-12-01' },
  );
});
afterEach(() => clinic.close());

const boxes = () => screen.getAllByRole('checkbox').map((box) => box.getAttribute('aria-label'));

it('shows open tasks in their order, and on request the completed ones, which can be reopened', async () => {
  const user = await clinic.show(<Tasks />);
  await waitFor(() => expect(boxes()).toEqual(['شراء مصباح', 'طلب قفازات']));
  await user.click(await screen.findByRole('button', { name: 'المهام المكتملة (2)' }));
  // The first two boxes are the open tasks, so the completed ones start at index 2.
  await waitFor(() => expect(boxes().slice(2)).toEqual(['صيانة الضاغط', 'جرد المواد']));

  await user.click(screen.getByRole('checkbox', { name: 'صيانة الضاغط' }));
  // A double click must count as one tick. If its second click were taken for another, a third
  // event would follow and the task would be open again.
  await user.dblClick(screen.getByRole('checkbox', { name: 'طلب قفازات' }));
  expect(clinic.track.mock.calls).toEqual([
    ['task:uncompleted', { taskId: 'early' }],
    ['task:completed', { taskId: 'gloves' }],
  ]);
  await waitFor(async () => {
    // Repeated with each attempt, until the writes have reached the list.
    await clinic.sync();
    // The reopened task has no order key and comes first. The one just ticked off closes the
    // completed ones.
    expect(boxes()).toEqual(['صيانة الضاغط', 'شراء مصباح', 'جرد المواد', 'طلب قفازات']);
  });
});

it('moves the focus to the next task after one was ticked off by keyboard', async () => {
  const user = await clinic.show(<Tasks />);
  (await screen.findByRole('checkbox', { name: 'شراء مصباح' })).focus();
  await user.keyboard('{Enter}');
  // The row that had the focus leaves the page here, and a browser then drops the focus unless it
  // is moved on.
  await waitFor(async () => {
    await clinic.sync();
    expect(boxes()).toEqual(['طلب قفازات']);
  });
  await waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toBe('طلب قفازات'));
});

// Each case gives the refused rights, the number of tasks that can be moved and whether one can be
// added. Neither open task has an assignee, so the right to edit others' tasks decides about both.
it.each([
  ['everything', [], 2, true],
  ['reading alone', ['non_own_tasks.edit', 'own_tasks.add'], 0, false],
])('offers a member with the rights for %s only what these allow', async (_, refused, movable, canAdd) => {
  for (const right of refused) clinic.refused.add(right);
  await clinic.show(<Tasks />);
  const lamp = await screen.findByRole('checkbox', { name: 'شراء مصباح' });
  expect(lamp.getAttribute('aria-disabled')).toBe(movable > 0 ? null : 'true');
  // Searched within the list alone. Each movable task has one handle, whose name begins with this
  // word.
  expect(within(screen.getByTestId('home-tasks')).queryAllByRole('button', { name: /^ترتيب/ })).toHaveLength(movable);
  expect(screen.queryByTestId('dashboard-task-composer') !== null).toBe(canAdd);
});

it('shows nobody tasks that they may not read, though the device still has them', async () => {
  clinic.refused.add('non_own_tasks.read');
  await clinic.show(<Tasks />);
  // Gives the queries time to be read first, as a panel that has read nothing yet shows no tasks
  // to anybody.
  await clinic.sync();
  expect(screen.queryByRole('checkbox')).toBeNull();
  expect(screen.queryByTestId('completed-tasks')).toBeNull();
});
