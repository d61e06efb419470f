import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '../../../../test/openTestClinic';
import { PermissionCheckerContext } from '../../../library/permissions/permissionChecker';
import type { TaskFormRow } from '../taskMetaToRow';
import { TaskFormLayer } from './TaskFormLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;

beforeEach(async () => {
  clinic = await openTestClinic();
  for (const [id, first_name] of [
    ['lina', 'لينا'],
    ['omar', 'عمر'],
  ]) {
    await clinic.insert('user_profiles', { id: `${id}-profile`, user_id: id, first_name });
    await clinic.insert('user_organization_associations', { id, user_id: id, organization_id: 'clinic', roles: '[]' });
  }
});
afterEach(() => clinic.close());

const lina = { memberId: 'lina' } as PermissionChecker;
const onClose = vi.fn();
const open = (props: Partial<ComponentProps<typeof TaskFormLayer>> = {}) => {
  onClose.mockReset();
  return clinic.show(
    <PermissionCheckerContext value={lina}>
      <TaskFormLayer isOpen onClose={onClose} {...props} />
    </PermissionCheckerContext>,
  );
};
type User = Awaited<ReturnType<typeof open>>;

const GLOVES = {
  id: 'gloves',
  organization_id: 'clinic',
  description: 'طلب قفازات',
  assigned_organization_member_id: null,
  due_at: new Date(2027, 0, 15, 10).toISOString(),
  due_is_all_day: 0,
};
const openStored = async (change: object = {}) => {
  const task = { ...GLOVES, ...change };
  await clinic.insert('todos', task);
  return open({ existingTask: task as unknown as TaskFormRow });
};

const tasks = () => clinic.db.selectFrom('todos').selectAll().execute();
const field = (name: string) => screen.getByTestId<HTMLInputElement>(`task-${name}`);
const retype = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
const save = async (user: User) => {
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
};

it('adds a task of one’s own for the day that was chosen', async () => {
  const dayStart = new Date(2027, 0, 15).toISOString();
  const user = await open({ newTaskDueAt: dayStart, newTaskDueIsAllDay: true });
  expect(screen.queryByTestId('task-completed')).toBeNull();
  await user.click(screen.getByTestId('form-save'));
  await screen.findByText('هذا الحقل إجباريّ');
  await retype(user, 'name', ' طلب قفازات ');
  await save(user);
  expect(await tasks()).toMatchObject([
    {
      description: 'طلب قفازات',
      notes: null,
      assigned_organization_member_id: 'lina',
      due_at: dayStart,
      due_date: '2027-01-15',
      due_is_all_day: 1,
      completed_at: null,
    },
  ]);
});

it('writes only what was changed here', async () => {
  const user = await openStored();
  await retype(user, 'notes', 'مقاس وسط');
  const byColleague = { completed_at: 'then', due_at: 'later', assigned_organization_member_id: 'omar' };
  await clinic.db.updateTable('todos').set(byColleague).execute();
  await save(user);
  expect(await tasks()).toMatchObject([{ ...byColleague, description: GLOVES.description, notes: 'مقاس وسط' }]);
});
