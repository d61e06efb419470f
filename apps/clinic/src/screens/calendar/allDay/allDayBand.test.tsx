/*
 * Renders one all-day cell in a test clinic and checks what its chips and buttons do, then checks
 * the numbering of days in longer spans. The rendered cases share one week and one column, put
 * their items there through showDay, and read the form stores to see what a press opened. Rights
 * and forms live in shared stores, so they are reset after each test.
 */
import { act, screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { CalendarActiveTimesProvider, DayAxisProvider } from '#/components/calendar/calendarContext';
import { anchorToColumns, contiguousDayAxis, openDaysAxis } from '#/components/calendar/dayAxis';
import { ViewportProvider } from '#/components/viewport';
import {
  BLOCKED_BLOCK_COLOR,
  type CalendarItemMeta,
  TASK_BLOCK_COLOR,
} from '#/records/appointments/block/calendarItem';
import { openTestClinic } from '#test/openTestClinic';
import { wholeDays } from '../items/wholeDays';
import { blockedTimeForm$, forgetCalendarForms, taskForm$ } from '../state/calendarForms';
import { calendarRights$, NO_RIGHTS } from '../state/calendarRights';
import { dayOfSpan } from './AllDayChip';
import { WeekViewAllDayRowCell } from './WeekViewAllDayRowCell';

/**
 * Months count from zero: this is the week from Saturday, 19 December 2026, so column 2 is Monday
 * the 21st.
 */
const axis = contiguousDayAxis(new Date(2026, 11, 19), 7);

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
// Without these resets, rights granted or a form opened in one test would still be there in the
// next.
afterEach(async () => {
  calendarRights$.set(NO_RIGHTS);
  forgetCalendarForms();
  await clinic.close();
});

const owner = { assigned_organization_member_id: null, assigned_doctor_user_id: null };
/**
 * The id doubles as the description, so that a chip's text tells which task it is.
 */
const task = (id: string): CalendarItemMeta => ({
  type: 'task',
  id,
  description: id,
  notes: null,
  completed_at: null,
  due_at: null,
  due_date: '2026-12-21',
  due_is_all_day: true,
  color: TASK_BLOCK_COLOR,
  ...owner,
});
/**
 * With no assignee, the chip reads "العيادة مغلقة" instead of naming a member.
 */
const CLOSURE: CalendarItemMeta = {
  type: 'member-blocked',
  id: 'closure',
  assignee_name: null,
  starts_at: null,
  ends_at: null,
  start_date: null,
  reason: 'عيد',
  is_all_day: true,
  color: BLOCKED_BLOCK_COLOR,
  ...owner,
};

/**
 * Gives each item the same single day, column 2, in a cell 160 wide. The providers supply what the
 * cell reads from context.
 */
const showDay = (items: readonly CalendarItemMeta[]) =>
  clinic.show(
    <ViewportProvider width={1280} height={800}>
      <DayAxisProvider axis={axis}>
        <CalendarActiveTimesProvider
          value={items.map((meta, index) => ({ id: `item-${index}`, ...wholeDays(2, 1), meta }))}
        >
          <WeekViewAllDayRowCell column={2} cellWidth={160} />
        </CalendarActiveTimesProvider>
      </DayAxisProvider>
    </ViewportProvider>,
  );
/** The names of the chips. For screen readers their labels also say the day. */
const shown = (place: HTMLElement) =>
  within(place)
    .queryAllByRole('button', { name: /الاثنين 21/ })
    .map((chip) => chip.querySelector('[data-sensitive]')?.textContent);

it('counts the items without room, and lists all items of the day at a press', async () => {
  const user = await showDay(['أ', 'ب', 'ت', 'ث', 'ج'].map(task));
  // Three chips are visible, the last one beside the counting button, which leaves 5 - 3 = 2 to
  // count.
  expect(shown(screen.getByTestId('all-day-c2'))).toEqual(['أ', 'ب', 'ت']);
  await user.click(screen.getByRole('button', { name: /^عرض 2 أخرى: ./ }));
  const layer = await screen.findByTestId('all-day-items-c2');
  expect(shown(layer)).toEqual(['أ', 'ب', 'ت', 'ث', 'ج']);
  // This item has no chip in the cell itself, so the press proves that the list reaches hidden
  // items.
  await user.click(within(layer).getByText('ج'));
  expect(taskForm$.peek()).toMatchObject({ isOpen: true, existingTask: { id: 'ج', due_date: '2026-12-21' } });
  // The chip opens the form and then calls onAfterPress, which closes the list.
  expect(screen.queryByTestId('all-day-items-c2')).toBeNull();
});

it('opens a closure only for users who may edit it', async () => {
  clinic.refused.add('non_own_appointments.edit');
  const user = await showDay([CLOSURE]);
  await user.click(screen.getByText('العيادة مغلقة'));
  // The closure is still shown to such a user; just its form must stay shut.
  expect(blockedTimeForm$.isOpen.peek()).toBe(false);
});

it('asks what to add to a day only where the user may add several kinds', async () => {
  const user = await showDay([]);
  // No right has been granted yet, so even the empty day has no add button.
  expect(screen.queryByRole('button')).toBeNull();
  act(() => calendarRights$.canAddBlockedTimes.set(true));
  // With a single right the button bears the name of that kind, and a press skips the menu.
  await user.click(screen.getByRole('button', { name: /^فترة بلا مواعيد: ./ }));
  expect(blockedTimeForm$.peek()).toMatchObject({
    isOpen: true,
    isAllDay: true,
    prefill: { startsAt: new Date(2026, 11, 21).toISOString() },
  });
  act(() => calendarRights$.canAddTasks.set(true));
  // The second right turns the same button into the trigger of a menu, with a general label.
  await user.click(screen.getByRole('button', { name: /^إضافة: / }));
  await user.click(await screen.findByTestId('all-day-add-task-c2'));
  expect(taskForm$.peek()).toMatchObject({
    isOpen: true,
    isAllDay: true,
    existingTask: null,
    dueAt: new Date(2026, 11, 21).toISOString(),
  });
});

/** Two weeks from a Saturday on, each without its Friday. */
const withoutFridays = openDaysAxis({
  originDate: new Date(2026, 11, 26),
  numColumns: 14,
  openMask: 0b1011111,
  mode: 'weeks',
  weekStartsOn: 6,
});

// A span counts calendar days, not columns. In the third case three days lie before column 0,
// which is therefore day 4 of 10. In the fourth, the span runs from Thursday to Saturday: the
// hidden Friday has no column but still counts, so column 6 is day 3 of 3.
it.each([
  ['the middle of three days', axis, wholeDays(2, 3), 3, [2, 3]],
  ['a day by itself', axis, wholeDays(2, 1), 2, [1, 1]],
  ['a span that began before the page', axis, wholeDays(-3, 10), 0, [4, 10]],
  ['a span over a hidden day', withoutFridays, wholeDays(5, 3), 6, [3, 3]],
  ['a span that began on a hidden day', withoutFridays, wholeDays(6, 2), 6, [2, 2]],
])('numbers %s', (_, days, range, column, expected) => {
  // If either the axis or the anchored span is missing, the value stays empty and the comparison
  // below fails.
  const span = days && anchorToColumns(days, range);
  expect(span && Object.values(dayOfSpan(span, column, days))).toEqual(expected);
});
