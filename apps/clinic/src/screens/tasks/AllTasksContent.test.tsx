/*
 * Opens the task list on a test clinic with two tasks and moves the time over midnight while it
 * stays on screen. The filters for overdue tasks and for tasks due today must follow the new day
 * without any action by the user. The time lives in three places, the faked `Date`, `today$` and
 * `minute$`, which have to be changed together.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { clearRememberedUrlState } from '#/library/lists/urlState/createRestoreController';
import { minute$, today$ } from '#/library/locale/deviceLocale';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { AllTasksContent } from './AllTasksContent';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

/**
 * One minute before midnight in local time.
 */
const EVENING = new Date(2026, 11, 22, 23, 59);

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // Otherwise a filter chosen in one test could be restored in the next.
  clearRememberedUrlState();
  // Fakes only `Date`, so that `waitFor` and the `findBy` queries go on with real timers.
  vi.useFakeTimers({ toFake: ['Date'], now: EVENING });
  today$.set('2026-12-22');
  minute$.set(EVENING.getTime());
  clinic = await openTestClinic();
  const task = { organization_id: 'clinic', due_is_all_day: 1 };
  await clinic.insert(
    'todos',
    {
      ...task,
      id: 'gloves',
      description: 'طلب قفازات',
      due_at: new Date(2026, 11, 22).toISOString(),
      due_date: '2026-12-22',
    },
    {
      ...task,
      id: 'lamp',
      description: 'شراء مصباح',
      due_at: new Date(2026, 11, 21).toISOString(),
      due_date: '2026-12-21',
    },
  );
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
});

const show = () =>
  clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <EmbeddedAddress>
        <AllTasksContent embedded />
      </EmbeddedAddress>
    </UserProvider>,
  );
/**
 * `queryAll` gives an empty list instead of throwing, which the last test relies on.
 */
const tasks = () => screen.queryAllByTestId(/^task-row-/).map((row) => row.textContent);

/** Midnight passes while the list stays open. */
const passMidnight = () => {
  const midnight = new Date(2026, 11, 23);
  // The clock moves first, so that whatever reacts to the observables already reads the new date.
  vi.setSystemTime(midnight);
  act(() => {
    today$.set('2026-12-23');
    minute$.set(midnight.getTime());
  });
};

it('lists the tasks of a day as overdue as soon as it is over', async () => {
  const user = await show();
  await waitFor(() => expect(tasks()).toHaveLength(2));
  await user.click(await screen.findByRole('button', { name: 'الحالة' }));
  await user.click(await screen.findByRole('menuitemcheckbox', { name: 'المتأخرة' }));
  await waitFor(() => expect(tasks()).toHaveLength(1));

  // Only the lamp, due on the 21st, was overdue. On the 23rd the gloves of the 22nd are too, which
  // makes 2.
  passMidnight();
  await waitFor(() => expect(tasks()).toHaveLength(2));
});

it('filters tasks that are due today, and after midnight those of the new day', async () => {
  const user = await show();
  await user.click(await screen.findByRole('button', { name: 'تاريخ الوجوب' }));
  await user.click(await screen.findByRole('menuitemcheckbox', { name: 'اليوم' }));
  await waitFor(() => expect(tasks()).toEqual([expect.stringContaining('طلب قفازات')]));

  passMidnight();
  await waitFor(() => expect(tasks()).toEqual([]));
});
