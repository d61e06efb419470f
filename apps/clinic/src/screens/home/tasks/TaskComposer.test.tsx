import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { toasts$ } from '#/components/toast';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { TaskComposer } from './TaskComposer';

const show = async () => {
  const clinic = await openTestClinic();
  const rana = { memberId: 'rana', can: () => true } as unknown as PermissionChecker;
  const user = await clinic.show(
    <PermissionCheckerContext value={rana}>
      <TaskComposer />
    </PermissionCheckerContext>,
  );
  return { clinic, user };
};

it('adds a task once, and keeps what is typed meanwhile for the next one', async () => {
  const { clinic, user } = await show();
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

it('keeps a text that is too long to be saved, and says so', async () => {
  const { clinic, user } = await show();
  const box = screen.getByRole<HTMLInputElement>('textbox');
  const text = 'ا'.repeat(MAX_TEXT_LENGTH + 1);
  await user.click(box);
  await user.paste(text);
  await user.keyboard('{Enter}');
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ text: TOO_LONG_ERROR }]));
  expect(box.value).toBe(text);
  expect(await clinic.db.selectFrom('todos').select('id').execute()).toEqual([]);
  await clinic.close();
});
