/*
 * Renders the checkbox and the context menu of a task in a test clinic and checks both what they
 * show and what reaches the database. All of it works on the task 'gloves', which is inserted
 * before each test without an assignee. The rights are tested twice: directly through
 * `taskBucketGates`, and by the items that the menu offers.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { Pressable } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Text } from '#/components/Text';
import { openTestClinic } from '#test/openTestClinic';
import { TaskCompletionToggle } from './TaskCompletionToggle';
import { TaskContextMenu } from './TaskContextMenu';
import { taskBucketGates } from './tasksPermissions';
import { deleteTask } from './taskWrites';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.db
    .insertInto('todos')
    .values({ id: 'gloves', description: 'طلب قفازات' } as never)
    .execute();
});
afterEach(() => clinic.close());

const stored = () => clinic.db.selectFrom('todos').select('completed_at').executeTakeFirst();

// A task without an assignee isn't the viewer's own, not even when the viewer has no member id and
// both are null.
it.each([
  ['me', 'me', 'own'],
  ['omar', 'me', 'others'],
  [null, 'me', 'others'],
  [null, null, 'others'],
])('for a task of %s, the viewer %s needs the rights for "%s" tasks', (assignee, viewer, bucket) => {
  // Own tasks have all rights and others none, so the gates reveal which of the two kinds was
  // applied.
  const rights = { canEditOwn: true, canDeleteOwn: true, canEditNonOwn: false, canDeleteNonOwn: false };
  const isOwn = bucket === 'own';
  expect(taskBucketGates(rights, assignee, viewer)).toEqual({ canEdit: isOwn, canDelete: isOwn });
});

const onBlockPress = vi.fn();
/**
 * The block around the checkbox is pressable itself, which makes a press that gets through to it
 * noticeable.
 */
const showToggle = () =>
  clinic.show(
    <Pressable role="button" onPress={onBlockPress}>
      <TaskCompletionToggle taskId="gloves" name="طلب قفازات" assignedMemberId={null} completedAt={null} color="blue" />
    </Pressable>,
  );

it('completes and reopens a task by its checkbox, without pressing the block around it', async () => {
  const user = await showToggle();
  await user.click(screen.getByRole('checkbox', { name: 'طلب قفازات', checked: false }));
  // `getByRole` doesn't wait, so the box must be ticked as soon as the click is done, while the
  // stored row is polled for below.
  screen.getByRole('checkbox', { checked: true });
  await waitFor(async () => expect(await stored()).toMatchObject({ completed_at: /./ }));
  // The click has left the focus on the checkbox, so Enter reopens the task from the keyboard.
  await user.keyboard('{Enter}');
  await waitFor(async () => expect(await stored()).toEqual({ completed_at: null }));
  expect(onBlockPress).not.toHaveBeenCalled();
});

it('shows a task as open again when it could not be completed', async () => {
  const user = await showToggle();
  // The row goes while its checkbox is still on screen, so there is nothing left to complete.
  await deleteTask(clinic.db, 'gloves');
  await user.click(screen.getByTestId('task-toggle-gloves'));
  // The failure shows only some time after the click, so this query waits for the box to be clear.
  await screen.findByRole('checkbox', { checked: false });
});

const openMenu = async (...refused: string[]) => {
  // The task has no assignee, so the rights to tasks of others apply. They are refused before the
  // menu is rendered.
  for (const right of refused) clinic.refused.add(`non_own_tasks.${right}`);
  const onAfterAction = vi.fn();
  const user = await clinic.show(
    <TaskContextMenu
      task={{ id: 'gloves', description: 'طلب قفازات', assigned_organization_member_id: null }}
      completed={false}
      onAfterAction={onAfterAction}
      trigger={({ onContextMenu, ref }) => (
        <Pressable ref={ref} {...{ onContextMenu }}>
          <Text>طلب قفازات</Text>
        </Pressable>
      )}
    />,
  );
  // Presses the right button on the text; the event bubbles up to the Pressable that carries the
  // handler.
  await user.pointer({ keys: '[MouseRight]', target: screen.getByText('طلب قفازات') });
  return { user, onAfterAction };
};
/**
 * `queryAllByRole` gives an empty list where `getAllByRole` would throw, which the case without
 * any items needs.
 */
const items = () => screen.queryAllByRole('menuitem').map((item) => item.textContent);

// The right to edit governs the completion item and the right to delete the other one, each on its
// own.
it.each([
  [[], ['تحديد كمكتملة', 'حذف']],
  [['edit'], ['حذف']],
  [['delete'], ['تحديد كمكتملة']],
  [['edit', 'delete'], []],
])('without the rights to %j offers %j', async (refused, offered) => {
  await openMenu(...refused);
  expect(items()).toEqual(offered);
});

it('deletes a task after a confirmation', async () => {
  const { user, onAfterAction } = await openMenu();
  // Searches within the menu, so that the same word elsewhere on the screen can't match.
  await user.click(within(await screen.findByRole('menu')).getByText('حذف'));
  await screen.findByText('لا يمكن استعادة هذه المهمة بعد حذفها');
  // Choosing the item only asks: until the button is pressed, the row must still be there.
  expect(await stored()).toBeDefined();
  await user.click(screen.getByRole('button', { name: 'حذف المهمة' }));
  await waitFor(() => expect(onAfterAction).toHaveBeenCalledOnce());
  // Read once, without waiting: `onAfterAction` must not be called before the row is gone.
  expect(await stored()).toBeUndefined();
});
