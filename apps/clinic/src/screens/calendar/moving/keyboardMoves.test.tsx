/*
 * Drives the week grid with key presses and checks both the stored row and every place at which
 * the block was drawn on the way. `Grid` joins the pages read from the test clinic to the handlers
 * of `useCalendarHands`, so a press changes the row and comes back through the page to `Block`.
 * `Block` draws nothing and only notes its place in `drawn`, which is emptied before each test.
 * The row is read only after `movedItems$` is empty, because until then a change is still on its
 * way.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { WeekView } from '#/components/calendar/WeekView';
import type { ConcreteTimeProps } from '#/components/calendar/weekView.types';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import type { CalendarItemsFilter } from '../filters/calendarScopes';
import { useCalendarPages } from '../pages/useCalendarPages';
import { movedItems$ } from './movedItems';
import { useCalendarHands } from './useCalendarHands';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const drawn: string[] = [];
beforeEach(async () => {
  clinic = await openTestClinic();
  viewerMemberId$.set('me');
  drawn.length = 0;
  // Gives every element a box of 785 by 600, since a simulated DOM does no layout. Less the 85 of
  // `verticalHeaderWidth`, 700 remain, or 100 for each of the seven columns.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 785, 600));
  Object.assign(Element.prototype, { scroll: () => {}, scrollIntoView: () => {} });
});
afterEach(async () => {
  await clinic.close();
  viewerMemberId$.set(null);
  vi.restoreAllMocks();
});

const axisAt = (date: Date) => contiguousDayAxis(date, 7);
/**
 * Months count from 0, so this is December: column 0 is the 19th, and the 22nd is column 3.
 */
const axis = axisAt(new Date(2026, 11, 19));
const at = (day: number, hours: number, minutes = 0) => new Date(2026, 11, day, hours, minutes).toISOString();
const itemsFilter: CalendarItemsFilter = {
  organizationId: 'clinic',
  filters: defaultFormValues,
  taskScope: { hidden: false, ids: [], includeUnassigned: false },
  blockedScope: { hidden: false, memberIds: null, includeOrgWide: true },
  calendarScope: { viewerUserId: null, own: null, members: null },
};

const zoom = { cellHeight: 25, minCellHeight: 18, maxCellHeight: 120 };
const Block = ({ timeSpan: { start, end } }: ConcreteTimeProps<CalendarItemMeta>) => {
  drawn.push(`${start.day} ${start.hours}:${start.minutes}-${end.hours}:${end.minutes}`);
  return null;
};
const onPageChange = () => {};

function Grid() {
  const { page, refresh } = useCalendarPages({
    axis,
    axisAt,
    openMask: null,
    itemsFilter,
    hasNeighbours: false,
    scheduleReady: true,
  });
  return (
    <WeekView
      {...useCalendarHands({ axis, refresh, onPageChange })}
      direction="rtl"
      minutePrecision={15}
      page={page}
      zoom={zoom}
      concreteTimeComponent={Block}
      blockLabel={() => 'زيارة'}
      horizontalHeaderHeight={0}
      verticalHeaderWidth={85}
    />
  );
}

const stored = () => clinic.db.selectFrom('patient_appointments').select(['starts_at', 'ends_at']).executeTakeFirst();
const isStored = () => waitFor(() => expect(movedItems$.peek()).toEqual({}));

it('moves and resizes an appointment by each press of an arrow key, and never shows it at a former place', async () => {
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic' });
  await clinic.insert('patient_appointments', {
    id: 'visit',
    patient_profile_id: 'samer',
    starts_at: at(22, 10),
    ends_at: at(22, 11),
    assigned_organization_member_id: 'me',
  });
  const user = await clinic.show(<Grid />);
  await screen.findByRole('button', { name: 'زيارة' });
  await user.tab();
  await user.tab();
  const handle = screen.getByRole('slider', { name: 'نقل' });
  expect(document.activeElement).toBe(handle);
  // Press the keys faster than the changes are stored.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowLeft']) fireEvent.keyDown(handle, { key });
  // Two presses down add 15 minutes each, and in a right-to-left grid the left arrow leads to the
  // next day: 10:00 on the 22nd becomes 10:30 on the 23rd. Each press has to build on the one
  // before it, whose row may not be stored yet.
  await isStored();
  expect(await stored()).toEqual({ starts_at: at(23, 10, 30), ends_at: at(23, 11, 30) });

  screen.getByRole('slider', { name: 'وقت النهاية' }).focus();
  await user.keyboard('{ArrowDown}');
  await isStored();
  expect(await stored()).toEqual({ starts_at: at(23, 10, 30), ends_at: at(23, 11, 45) });
  // Drops only repeats in a row, as a block may render again at the same place. A jump back, such
  // as 10:15, 10:0, 10:15, would stay in the list and fail the comparison.
  const places = drawn.filter((place, index) => place !== drawn[index - 1]);
  expect(places).toEqual(['3 10:0-11:0', '3 10:15-11:15', '3 10:30-11:30', '4 10:30-11:30', '4 10:30-11:45']);
});
