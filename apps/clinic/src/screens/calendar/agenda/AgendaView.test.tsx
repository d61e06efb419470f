/*
 * Renders the agenda in a test clinic that is opened anew for each test, and checks presses,
 * rights, task completion and scrolling. The real list is replaced by one that renders all rows at
 * once and records scroll calls in a shared spy. Rights and open forms live in module state, so
 * they are reset between tests along with the clinic. The last test drives its props through an
 * observable, to imitate items that load, vanish and return.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen, waitFor } from '@testing-library/react';
import { type ComponentProps, Fragment, type Ref, useImperativeHandle } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dayTimeAt } from '#/components/calendar/dayTime';
import type { PageList } from '#/components/lists/PageList';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { openTestClinic } from '#test/openTestClinic';
import { appointmentForm$, forgetCalendarForms } from '../state/calendarForms';
import { calendarRights$, NO_RIGHTS } from '../state/calendarRights';
import { AgendaView } from './AgendaView';

const scrollToIndex = vi.fn();
// jsdom has no layout, so that a virtual list would render no rows.
vi.mock('#/components/lists/PageList', () => ({
  PageList: ({ rows, keyOf, renderItem, ref }: ComponentProps<typeof PageList>) => {
    // `scrollToIndex` is the one method that the agenda calls on its list, so the handle needs
    // nothing else.
    useImperativeHandle(ref as Ref<object>, () => ({ scrollToIndex }));
    return rows.map((item, index) => <Fragment key={keyOf(item, index)}>{renderItem({ item, index })}</Fragment>);
  },
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  scrollToIndex.mockReset();
});
afterEach(async () => {
  calendarRights$.set(NO_RIGHTS);
  forgetCalendarForms();
  await clinic.close();
});

const originDate = new Date(2026, 11, 19);
/**
 * Minutes since midnight: 540 is 9:00 and 600 is 10:00.
 */
const on = (day: number) => ({ start: dayTimeAt(day, 540), end: dayTimeAt(day, 600) });
const items = [
  { id: 'samer', ...on(0), meta: { id: 'samer', patient_profile: { first_name: 'سامر' } } },
  { id: 'layan', ...on(1), meta: { id: 'layan', patient_profile: { first_name: 'ليان' } } },
];

it('opens appointments also for users who may not edit them', async () => {
  clinic.refused.add('non_own_appointments.edit');
  const user = await clinic.show(<AgendaView items={items} originDate={originDate} />);
  await user.click(screen.getByText('ليان'));
  expect(appointmentForm$.peek()).toEqual({ isOpen: true, appointment: { id: 'layan' } });
});

it('shows the button that books another appointment only to users who may add one', async () => {
  await clinic.show(<AgendaView items={items} originDate={originDate} />);
  expect(screen.queryByText('إضافة موعد')).toBeNull();
  act(() => calendarRights$.canAddAppointments.set(true));
  // The two items lie on two days, which gives two day headings.
  expect(screen.getAllByText('إضافة موعد')).toHaveLength(2);
});

it('shows a closed day, and ticks off a task among the hours', async () => {
  // Minute 1439 is short of the 1440 that `partOn` wants for a full day, so these times alone
  // don't make the closure an all-day item.
  const allDay = { start: dayTimeAt(0, 0), end: dayTimeAt(0, 1439) };
  const closure = { type: 'member-blocked', id: 'holiday', reason: 'عيد', is_all_day: true };
  const task = { type: 'task', id: 'order', description: 'طلب قفازات', completed_at: null };
  // The task must also exist as a database row, as its completion is read back from there below.
  await clinic.db
    .insertInto('todos')
    .values({ id: 'order', organization_id: 'clinic', description: 'طلب قفازات' } as never)
    .execute();
  const others = [
    { id: 'blocked-holiday', ...allDay, meta: { ...closure, assigned_organization_member_id: null } },
    { id: 'task-order', start: dayTimeAt(0, 600), end: dayTimeAt(0, 600), meta: task },
  ] as unknown as CalendarItemSpan[];
  const user = await clinic.show(<AgendaView items={[...items, ...others]} originDate={originDate} />);
  expect(screen.getByText('العيادة مغلقة')).toBeTruthy();
  await user.click(screen.getByRole('checkbox', { name: 'طلب قفازات' }));
  // The press returns before the completion is sure to be stored, so the row is read until it has
  // a time.
  await waitFor(async () => {
    const [row] = await clinic.db.selectFrom('todos').select('completed_at').execute();
    expect(row?.completed_at).toBeTruthy();
  });
});

const shown$ = observable({ count: 1, key: 'first' });
const Agenda = () => {
  const { count, key } = useValue(shown$);
  return <AgendaView items={items.slice(0, count)} originDate={originDate} revealRequest={{ key, id: 'layan' }} />;
};

// The request is for "layan", who is missing while `count` is 1. Loading her scrolls once; losing
// and regaining her row under the same key doesn't scroll again, but a new key does: 1, 1, 1, 2.
it('scrolls to an item once for each request, also when its row loads later', async () => {
  await clinic.show(<Agenda />);
  const calls = [{ count: 2 }, { count: 1 }, { count: 2 }, { key: 'second' }].map((change) => {
    act(() => shown$.assign(change));
    return scrollToIndex.mock.calls.length;
  });
  expect(calls).toEqual([1, 1, 1, 2]);
  // Index 3, as the rows are heading, "samer", heading, "layan".
  expect(scrollToIndex).toHaveBeenLastCalledWith({ index: 3, animated: true, viewPosition: 0.3 });
});
