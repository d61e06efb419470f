/*
 * Tests the field for new tasks against the database of a test clinic. Holding the write lock
 * makes storing slow, so that the tests can type on while a task is still waiting. They check what
 * ends up in the table, what is left in the field and which message is shown.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { toasts$ } from '#/components/toast';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { TaskComposer } from './TaskComposer';

/** Keeps the database busy, as a first sync does, until the returned function is called. */
const holdUp = (clinic: Awaited<ReturnType<typeof openTestClinic>>) => {
  // Does nothing until the lock is granted: only then does the callback run and put the promise's
  // resolve here.
  let finish = () => {};
  const sync = clinic.powersync.writeLock(() => new Promise<void>((resolve) => (finish = resolve)));
  return () =>
    act(async () => {
      // Waiting for the lock's end inside act lets React apply the updates that follow from it
      // before the test goes on.
      finish();
      await sync;
    });
};

const show = async () => {
  const clinic = await openTestClinic();
  // Allows everything. The member id is needed too, since the field adds nothing without one.
  const rana = { memberId: 'rana', can: () => true } as unknown as PermissionChecker;
  const user = await clinic.show(
    <PermissionCheckerContext value={rana}>
      <TaskComposer />
    </PermissionCheckerContext>,
  );
  return { clinic, user };
};

it('adds each task once, also those that are entered while the first is being stored', async () => {
  const { clinic, user } = await show();
  const goOn = holdUp(clinic);
  const box = screen.getByRole<HTMLInputElement>('textbox');
  // The second Enter meets an empty field and must add nothing. The last word has no Enter after
  // it, so it has to stay in the field.
  await user.type(box, 'طلب قفازات{Enter}{Enter}شراء مصباح{Enter}جرد');
  await goOn();
  const tasks = () => clinic.db.selectFrom('todos').select('description').orderBy('order_key').execute();
  await waitFor(async () => expect(await tasks()).toHaveLength(2));
  // The task entered last comes first, as each new one is put before the others.
  expect(await tasks()).toEqual([{ description: 'شراء مصباح' }, { description: 'طلب قفازات' }]);
  expect(box.value).toBe('جرد');
  await clinic.close();
});

it('gives a task back that could not be stored, beside what was typed since', async () => {
  const { clinic, user } = await show();
  // Makes every insert of a task fail in the database itself, so the error arises only after the
  // field was emptied.
  await clinic.powersync.execute(
    'create trigger full before insert on ps_data__todos begin select raise(abort, "disk full"); end',
  );
  const goOn = holdUp(clinic);
  const box = screen.getByRole<HTMLInputElement>('textbox');
  await user.type(box, 'طلب قفازات{Enter}جرد');
  await goOn();
  await waitFor(() => expect(box.value).toBe('طلب قفازات جرد'));
  expect(toasts$.get()).toMatchObject([{ tone: 'error' }]);
  await clinic.close();
});

it('keeps a text that is too long to be saved, and says so', async () => {
  const { clinic, user } = await show();
  const box = screen.getByRole<HTMLInputElement>('textbox');
  // One character more than is allowed. It is pasted, as typing it key by key would take long.
  const text = 'ا'.repeat(MAX_TEXT_LENGTH + 1);
  await user.click(box);
  await user.paste(text);
  await user.keyboard('{Enter}');
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ text: TOO_LONG_ERROR }]));
  expect(box.value).toBe(text);
  // The text was refused before any write, so the table is still empty.
  expect(await clinic.db.selectFrom('todos').select('id').execute()).toEqual([]);
  await clinic.close();
});
