import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { act, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { TaskComposer } from './TaskComposer';

it('adds a task once, and keeps what is typed meanwhile for the next one', async () => {
  const clinic = await openTestClinic();
  const rana = { memberId: 'rana', can: () => true } as unknown as PermissionChecker;
  const user = await clinic.show(
    <PermissionCheckerContext value={rana}>
      <TaskComposer />
    </PermissionCheckerContext>,
  );
  let finish = () => {};
  const sync = clinic.powersync.writeLock(() => new Promise<void>((resolve) => (finish = resolve)));
  const box = screen.getByRole<HTMLInputElement>('textbox');
  await user.type(box, 'طلب قفازات{Enter}{Enter}شراء مصباح');
  await act(async () => {
    finish();
    await sync;
  });
  await waitFor(() => expect(box.value).toBe('شراء مصباح'));
  const tasks = await clinic.db.selectFrom('todos').select('description').execute();
  expect(tasks).toEqual([{ description: 'طلب قفازات' }]);
  await clinic.close();
});
