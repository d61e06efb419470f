/*
 * Renders the whole calendar over a test clinic's database and checks it through the screen, the
 * keyboard and the stored rows. Both tests go through `showCalendar`, which stores a patient and a
 * visit at noon before it renders, and returns once the visit's block is found. One test then
 * changes the sync status, the other edits the visit while its row changes underneath. They share
 * `clinic`, which is opened anew before each test and closed after it.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { addHours, setHours, startOfDay } from 'date-fns';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { Calendar } from './Calendar';
import './CalendarForms';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // `Calendar` shows only a spinner until its width is known, so elements report a size of 1200 by
  // 800.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 1200, 800));
  Object.assign(Element.prototype, { scroll: () => {}, setPointerCapture: () => {} });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await clinic.close();
});

const noon = setHours(startOfDay(new Date()), 12);

/**
 * One hour from `start`: noon gives 12:00 to 13:00 local time, written as UTC strings.
 */
const at = (start: Date) => ({ starts_at: start.toISOString(), ends_at: addHours(start, 1).toISOString() });

/** The calendar of a day with one appointment. */
const showCalendar = async () => {
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'samer', organization_id: 'clinic', first_name: 'سامر' } as never)
    .execute();
  await clinic.db
    .insertInto('patient_appointments')
    .values({ id: 'visit', patient_profile_id: 'samer', status: 'scheduled', ...at(noon) } as never)
    .execute();
  const user = await clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <EmbeddedAddress>
        <Calendar />
      </EmbeddedAddress>
    </UserProvider>,
  );
  return { user, block: await screen.findByRole('button', { name: /سامر/ }) };
};

it('covers the day with a spinner until the first sync is complete', async () => {
  // Set before rendering, so that the first render already finds the sync incomplete.
  clinic.currentStatus.isFirstSyncCompleted = false;
  await showCalendar();
  await screen.findByTestId('calendar-arriving');
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await waitFor(() => expect(screen.queryByTestId('calendar-arriving')).toBeNull());
});

it('updates an open appointment with a colleague’s changes, and keeps what is typed', async () => {
  const { user, block } = await showCalendar();
  act(() => block.focus());
  await user.keyboard('{Enter}');
  const time = () => screen.findByTestId<HTMLInputElement>('appointment-time');
  expect((await time()).value).toBe('12:00 م');
  await user.type(await screen.findByTestId('appointment-notes'), 'ألم');

  // The doctor moves it meanwhile.
  await clinic.db
    .updateTable('patient_appointments')
    .set(at(addHours(noon, 2)))
    .execute();
  // The open form is expected to show the new start after this: 12:00 and two hours make 2:00.
  await clinic.sync();
  await waitFor(async () => expect((await time()).value).toBe('2:00 م'));
  await user.click(screen.getByTestId('form-save'));
  // The row must hold both changes: a form that saved the values it was opened with would put the
  // visit back to noon.
  await waitFor(async () => {
    const [row] = await clinic.db.selectFrom('patient_appointments').selectAll().execute();
    expect(row).toMatchObject({ notes: 'ألم', starts_at: addHours(noon, 2).toISOString() });
  });
});
