/*
 * Runs the blocked time form against a test clinic with its own database, from opening it through
 * the calendar's state to the rows that are stored. `open` renders the form's host and then opens
 * the form, and `save` presses the button and waits until the form has closed, after which
 * `stored` reads the table. Rights are taken away by adding to `clinic.refused` before the form is
 * opened. The viewer is "huda" throughout.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { BLOCKED_BLOCK_COLOR, type BlockedItemMeta } from '#/records/appointments/block/calendarItem';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { blockedTimeForm$, forgetCalendarForms, openBlockedTimeForm } from '../state/calendarForms';
import { CalendarBlockedTimeForm } from './CalendarBlockedTimeForm';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  viewerMemberId$.set('huda');
});
afterEach(async () => {
  viewerMemberId$.set(null);
  // The form's state lives outside React and would otherwise still be open in the next test.
  forgetCalendarForms();
  await clinic.close();
});

const addDoctors = async (...ids: string[]) => {
  // The order of the arguments is the order of joining: the first ID gets 2020, the second 2021.
  // The first is therefore the longest-serving. The single digit allows for ten IDs at most.
  for (const [index, id] of ids.entries()) await addMember(clinic.db, { id, created_at: `202${index}-01-01` });
};
const title = () => screen.getAllByRole('heading')[0]?.textContent;
const stored = () => clinic.db.selectFrom('member_blocked_times').selectAll().execute();
const prefill = { startsAt: '2026-12-22T10:00:00.000Z', endsAt: '2026-12-22T11:00:00.000Z' };
const open = async (...args: Parameters<typeof openBlockedTimeForm>) => {
  const user = await clinic.show(<CalendarBlockedTimeForm />);
  // The host is mounted while the form is closed, and the form then opens through the same
  // function as in the calendar. The arguments are the time to edit or null, the prefilled times,
  // and whether it is a whole day.
  await act(async () => openBlockedTimeForm(...args));
  await screen.findByTestId('blocked-time-form');
  return user;
};
const save = async (user: Awaited<ReturnType<typeof open>>) => {
  await user.click(screen.getByTestId('form-save'));
  // The form closes only after a save that succeeded, so the rows can be read once this has
  // passed.
  await waitFor(() => expect(blockedTimeForm$.isOpen.peek()).toBe(false));
};

/**
 * A stored time of the whole clinic, as it has no member. It is only passed to the form: the tests
 * that don't get as far as saving or deleting need no row for it.
 */
const existing: BlockedItemMeta = {
  type: 'member-blocked',
  id: 'leave',
  assigned_organization_member_id: null,
  assigned_doctor_user_id: null,
  assignee_name: null,
  starts_at: prefill.startsAt,
  ends_at: prefill.endsAt,
  start_date: null,
  reason: null,
  is_all_day: false,
  color: BLOCKED_BLOCK_COLOR,
};

it('proposes the longest-serving doctor, and closes the whole clinic where none is chosen', async () => {
  await addDoctors('rana', 'omar');
  const user = await open(null, prefill);
  expect(title()).toBe('فترة بلا مواعيد جديدة');
  expect(document.activeElement).toBe(screen.getByTestId('blocked-time-reason'));
  // The proposal arrives after the doctors have loaded. Clearing the field earlier would find
  // nothing to clear.
  await screen.findByText('rana');
  await user.click(screen.getByLabelText('تفريغ الطبيب'));
  await user.type(screen.getByTestId('blocked-time-reason'), 'صيانة');
  await clinic.sync();
  await save(user);
  // A null member is what closes the whole clinic.
  expect(await stored()).toMatchObject([
    { member_id: null, starts_at: prefill.startsAt, ends_at: prefill.endsAt, start_date: null, reason: 'صيانة' },
  ]);
});

it('can be saved only after the doctors have loaded, since without one the whole clinic would close', async () => {
  await addDoctors('rana', 'omar');
  let letGo = () => {};
  // A transaction that stays open until `letGo` is called holds up the loading of the doctors, so
  // the form can be examined while it waits.
  const busy = clinic.db.transaction().execute(
    () =>
      new Promise<void>((resolve) => {
        letGo = resolve;
      }),
  );
  const user = await open(null, prefill);
  expect(screen.queryByTestId('form-save')).toBeNull();
  // The reason gets the focus, and with it what is typed, once Tab can lead on to the button.
  const reason = screen.getByTestId('blocked-time-reason');
  // The form itself has the focus, since the reason isn't handed the ref while the doctors load.
  expect(document.activeElement).toBe(screen.getByTestId('blocked-time-form'));
  // Enter submits without a button, too. `save` returns null while the form waits, and the single
  // row expected at the end shows that nothing was stored here.
  await user.keyboard('{Enter}');
  letGo();
  await waitFor(() => expect(document.activeElement).toBe(reason));
  await busy;
  await screen.findByTestId('form-save');
  await save(user);
  // Nothing was chosen by hand: this is the proposal that saving had to wait for.
  expect(await stored()).toMatchObject([{ member_id: 'rana' }]);
});

it('does not ask for the doctor where there is only one, and blocks that one’s time', async () => {
  await addDoctors('rana');
  const user = await open(null, prefill, true);
  expect(title()).toBe('يوم إجازة');
  // The field may be there until the doctors have loaded, since one doctor can't be told from
  // several before that.
  await waitFor(() => expect(screen.queryByTestId('blocked-time-member')).toBeNull());
  await save(user);
  // The end date is exclusive: a day off on the 22nd is stored as ending on the 23rd.
  expect(await stored()).toMatchObject([{ member_id: 'rana', start_date: '2026-12-22', end_date: '2026-12-23' }]);
});

it('turns a new day off into hours, whose end moves along with the start', async () => {
  await addDoctors('rana');
  const user = await open(null, prefill, true);
  await user.click(screen.getByTestId('blocked-time-all-day'));
  expect(title()).toBe('فترة بلا مواعيد جديدة');
  const start = screen.getByTestId('blocked-time-start');
  await user.clear(start);
  // Only the date is typed, and the time of 10:00 stays. While the field is cleared, the end
  // doesn't move. It then follows by the same two days, from 11:00 on the 22nd to 11:00 on the
  // 24th, and keeps the length of one hour.
  await user.type(start, '24/12/2026');
  await save(user);
  expect(await stored()).toMatchObject([
    { starts_at: '2026-12-24T10:00:00.000Z', ends_at: '2026-12-24T11:00:00.000Z', start_date: null },
  ]);
});

it('blocks the viewer’s own time where they may not choose a doctor', async () => {
  // Without this right the form has no field for the doctor, and the row gets the viewer's
  // membership although "rana" has served longest.
  clinic.refused.add('non_own_appointments.add');
  await addDoctors('rana', 'omar');
  const user = await open(null, prefill);
  expect(screen.queryByTestId('blocked-time-member')).toBeNull();
  expect(title()).toBe('فترة بلا مواعيد جديدة في جدولك');
  await save(user);
  expect(await stored()).toMatchObject([{ member_id: 'huda' }]);
});

it('refuses a time that ends before it begins', async () => {
  const user = await open(existing);
  expect(title()).toBe('تعديل فترة بلا مواعيد');
  const end = screen.getByTestId('blocked-time-end');
  await user.clear(end);
  // The year is 2025, so the end falls a year before the start. Changing the end doesn't move the
  // start along, and the validation stops the save.
  await user.type(end, '22/12/2025');
  await user.click(screen.getByTestId('form-save'));
  await screen.findByText('وقت الانتهاء يجب أن يكون بعد وقت البدء');
  expect(blockedTimeForm$.isOpen.peek()).toBe(true);
});

it('says below a reason that it is too long, since the form is not saved', async () => {
  const user = await open(existing);
  await user.click(screen.getByTestId('blocked-time-reason'));
  // One character more than allowed. Pasting enters it in one go, where typing would handle each
  // character separately.
  await user.paste('ا'.repeat(MAX_TEXT_LENGTH + 1));
  await user.click(screen.getByTestId('form-save'));
  await screen.findByText(TOO_LONG_ERROR);
  expect(blockedTimeForm$.isOpen.peek()).toBe(true);
});

it('deletes after a confirmation', async () => {
  // Deleting needs a real row, and the ID must be the one in `existing`. The cast lets the other
  // columns be left out.
  await clinic.db
    .insertInto('member_blocked_times')
    .values({ id: 'leave', organization_id: 'clinic' } as never)
    .execute();
  const user = await open({ ...existing, is_all_day: true });
  await user.click(screen.getByText('حذف'));
  await screen.findAllByText('حذف يوم إجازة');
  // The first press only opens the confirmation, so the row must still be there.
  expect(await stored()).toHaveLength(1);
  // Both the form and the confirmation have a button with this text. The confirmation comes later
  // in the document, hence the last match.
  await user.click(screen.getAllByText('حذف').at(-1) as HTMLElement);
  await waitFor(() => expect(blockedTimeForm$.isOpen.peek()).toBe(false));
  expect(await stored()).toEqual([]);
});

it('is read-only for users who may not edit the time', async () => {
  clinic.refused.add('non_own_appointments.edit');
  const user = await open(existing);
  screen.getByText('ليس لديك صلاحية لتعديل هذه الفترة');
  await user.type(screen.getByTestId('blocked-time-reason'), 'صيانة');
  // The typed text must not arrive, which shows that the field itself is read-only and not just
  // that the save button is missing.
  expect(screen.getByTestId<HTMLTextAreaElement>('blocked-time-reason').value).toBe('');
  expect(screen.queryByTestId('form-save')).toBeNull();
});
