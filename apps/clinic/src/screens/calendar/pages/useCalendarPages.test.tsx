/*
 * Runs the calendar's page hook against a test clinic's database and checks which items the shown
 * week and its neighbours hold when pages are turned, filters change or items are dropped. A small
 * component calls the hook and puts its result and its state setter into module variables, which
 * the tests use to change the input and read the outcome. Rows load asynchronously: `waitFor`
 * waits for them, while an expectation right after `act` checks what is shown before that.
 */
import { act, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createAxisAt } from '#/components/calendar/createAxisAt';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import type { CalendarItemsFilter } from '../filters/calendarScopes';
import { movedItems$ } from '../moving/movedItems';
import { useCalendarPages } from './useCalendarPages';

/**
 * Months count from 0, so 2 is March.
 */
const at = (day: number, hours: number) => new Date(2027, 2, day, hours);

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert(
    'patient_profiles',
    { id: 'samer', organization_id: 'clinic' },
    { id: 'stranger', organization_id: 'other' },
  );
  // An appointment has no organization of its own here; it belongs to a clinic through its
  // patient. The weeks start on Saturday, so 5, 8 and 15 March fall in three successive ones.
  const visit = (id: string, day: number, patient_profile_id = 'samer') => ({
    id,
    patient_profile_id,
    starts_at: at(day, 9).toISOString(),
    ends_at: at(day, 10).toISOString(),
  });
  await clinic.insert(
    'patient_appointments',
    visit('former', 5),
    visit('this', 8),
    visit('next', 15),
    visit('elsewhere', 8, 'stranger'),
  );
});
// The moved items are global state and would otherwise reach the next test.
afterEach(async () => {
  movedItems$.set({});
  await clinic.close();
});

const axisAt = createAxisAt({ numColumns: 7, openMask: null, weekStartsOn: 6 });
/**
 * Tasks and blocked times are hidden, which leaves only appointments in the lists of ids.
 */
const filterOf = (organizationId: string): CalendarItemsFilter => ({
  organizationId,
  filters: defaultFormValues,
  taskScope: { hidden: true, ids: [], includeUnassigned: false },
  blockedScope: { hidden: true, memberIds: null, includeOrgWide: true },
  calendarScope: { viewerUserId: null, own: [], members: [] },
});

let pages: ReturnType<typeof useCalendarPages>;
let show: (shown: { day: number; itemsFilter: CalendarItemsFilter }) => void;
function Calendar() {
  const [{ day, itemsFilter }, setShown] = useState({ day: 6, itemsFilter: filterOf('clinic') });
  show = setShown;
  const axis = axisAt(at(day, 0));
  pages = useCalendarPages({ axis, axisAt, openMask: null, itemsFilter, hasNeighbours: true, scheduleReady: true });
  return null;
}
const idsOf = (page: CalendarPage | undefined) => page?.spans.map(({ id }) => id);

it('returns a week and its neighbours, which stay the same objects when they are turned to', async () => {
  await clinic.show(<Calendar />);
  // Neighbours are read only once the shown rows are there, so this wait covers the shown page
  // too.
  await waitFor(() => expect(idsOf(pages.neighbours?.next)).toEqual(['next']));
  expect([idsOf(pages.neighbours?.previous), idsOf(pages.page)]).toEqual([['former'], ['this']]);

  const { page, neighbours } = pages;
  act(() => show({ day: 13, itemsFilter: filterOf('clinic') }));
  // `toBe` compares identity: a page with equal content but built anew would fail.
  expect(pages.page).toBe(neighbours?.next);
  expect(pages.neighbours?.previous).toBe(page);
});

it('keeps the shown page while a new filter loads, but never that of another clinic', async () => {
  await clinic.show(<Calendar />);
  await waitFor(() => expect(idsOf(pages.page)).toEqual(['this']));
  const narrowed = filterOf('clinic');
  narrowed.filters = { ...defaultFormValues, appointments: 'none' };
  act(() => show({ day: 6, itemsFilter: narrowed }));
  // The new filter's rows are still undefined here, so the item comes from the remembered page.
  expect([idsOf(pages.page), pages.isLoading]).toEqual([['this'], true]);
  await waitFor(() => expect(idsOf(pages.page)).toEqual([]));

  act(() => show({ day: 6, itemsFilter: filterOf('clinic') }));
  act(() => show({ day: 6, itemsFilter: filterOf('other') }));
  // Another organization gets a new page builder and a new `latest`, so there is no former page to
  // fall back on.
  expect(idsOf(pages.page)).toEqual([]);
  await waitFor(() => expect(idsOf(pages.page)).toEqual(['elsewhere']));
});

it('shows an item that was dropped on the next week there, before and after its row is read again', async () => {
  await clinic.show(<Calendar />);
  await waitFor(() => expect(idsOf(pages.neighbours?.next)).toEqual(['next']));
  act(() => movedItems$.set({ this: { startDate: at(13, 9), endDate: at(13, 10) } }));
  // No wait is needed: the row is already known from the shown page, and the next one places it by
  // its new dates.
  expect([idsOf(pages.page), idsOf(pages.neighbours?.next)]).toEqual([[], ['next', 'this']]);

  // The row is saved a day later than the drop, on Sunday 14 March, so day 1 below proves that the
  // position comes from the row and not from the move, which would give day 0.
  await clinic.db
    .updateTable('patient_appointments')
    .set({ starts_at: at(14, 9).toISOString(), ends_at: at(14, 10).toISOString() })
    .where('id', '=', 'this')
    .execute();
  // Refreshing comes first; if the move were cleared before the new rows are there, the item would
  // return to its old day.
  await act(() => pages.refresh());
  act(() => movedItems$.set({}));
  expect(idsOf(pages.page)).toEqual([]);
  expect(pages.neighbours?.next?.spans.find(({ id }) => id === 'this')?.start.day).toBe(1);
});
