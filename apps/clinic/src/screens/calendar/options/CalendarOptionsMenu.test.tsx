/*
 * Exercises the calendar's options menu through its real stores: a small wrapper component feeds
 * it the live zoom and column settings, so a press changes a store and the menu renders again with
 * the new value. The tests then read both the store and the rendered text. The stores live at
 * module level and outlast a test, so they are put back after each one.
 */
import { useValue } from '@legendapp/state/react';
import { screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { resolveCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import { calendarCellHeight$, calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { Text } from '#/components/Text';
import { openTestClinic } from '#test/openTestClinic';
import { showPrayerTimes$ } from '../prayerTimes/calendarPrayers';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';
import { CalendarOptionsMenu } from './CalendarOptionsMenu';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  // These values are the starting point that the first test counts on: a height of 25 shows as
  // 100%, and an empty preference leaves the columns automatic.
  calendarCellHeight$.set(25);
  calendarColumnsPreference$.set({ byAutoCount: {} });
  for (const setting$ of [hideOffDays$, hideOffHours$, showPrayerTimes$]) setting$.set(false);
  await clinic.close();
});

type Given = Pick<ComponentProps<typeof CalendarOptionsMenu>, 'list' | 'prayerTimesRow'> & { isAgenda?: boolean };

/** The menu as in a window with room for three columns, two of them by default. */
function Menu({ isAgenda = false, list, prayerTimesRow }: Given) {
  // The handlers come from the same hook that supplies the heights, so the tests cover the
  // stepping itself and not just the buttons.
  const { zoomIn, zoomOut, reset, fit, shownHeight, fitHeight } = useCalendarZoom();
  const columns = resolveCalendarColumns(useValue(calendarColumnsPreference$), 2, 300);
  // A stored height of 0 stands for the fitted zoom. Without `columns` the menu drops the zoom
  // too, which is how the agenda case gets neither stepper.
  return (
    <CalendarOptionsMenu
      onZoomIn={zoomIn}
      onZoomOut={zoomOut}
      onZoomReset={reset}
      onZoomFit={fit}
      shownCellHeight={shownHeight}
      fitCellHeight={fitHeight}
      isFit={useValue(calendarCellHeight$) === 0}
      columns={isAgenda ? undefined : columns}
      list={list}
      renderedColumns={columns.effective}
      isSingleDayView={false}
      showHideOffDays={!isAgenda}
      showHideOffHours={!isAgenda}
      prayerTimesRow={prayerTimesRow}
      exportButton={<Text>تصدير</Text>}
    />
  );
}
/**
 * The entries are looked up after the trigger is clicked. Ids are passed without their `calendar-`
 * prefix, and each press must be awaited before its effect is read.
 */
const open = async (given: Given = {}) => {
  const user = await clinic.show(<Menu {...given} />);
  await user.click(screen.getByTestId('calendar-options-trigger'));
  return { press: (id: string) => user.click(screen.getByTestId(`calendar-${id}`)) };
};
const isDisabled = (id: string) => screen.getByTestId(`calendar-${id}`).getAttribute('aria-disabled') === 'true';
const text = (id: string) => screen.getByTestId(`calendar-${id}`).textContent;

it('changes zoom and columns step by step within their limits, and stays open', async () => {
  const { press } = await open();
  await press('zoom-inc');
  await press('zoom-inc');
  // Two steps lead from 25 to 30, and 30 / 25 is 120%. Just the digits are matched, as the
  // formatter adds a percent sign.
  expect([calendarCellHeight$.get(), text('zoom-value')]).toEqual([30, expect.stringMatching('120')]);
  await press('zoom-value');
  expect(calendarCellHeight$.get()).toBe(25);
  await press('zoom-auto');
  // While the zoom is fitted, zooming out is disabled whatever the height.
  expect([calendarCellHeight$.get(), isDisabled('zoom-dec')]).toEqual([0, true]);

  await press('columns-inc');
  await press('columns-inc');
  // The first press goes from 2 to 3, the capacity; the second meets a disabled button and changes
  // nothing.
  expect([text('columns-value'), isDisabled('columns-inc')]).toEqual(['3', true]);
  await press('columns-dec');
  await press('columns-dec');
  // From 3 the two presses reach 1, the lowest count.
  expect([text('columns-value'), isDisabled('columns-dec')]).toEqual(['1', true]);
  await press('columns-auto');
  expect([text('columns-value'), screen.getByTestId('calendar-columns-auto').getAttribute('aria-checked')]).toEqual([
    '2',
    'true',
  ]);
});

it('stores what is hidden and shown', async () => {
  const { press } = await open({ prayerTimesRow: { status: 'ready', failure: null } });
  for (const id of ['hide-off-days', 'hide-off-hours', 'show-prayer-times']) await press(id);
  expect([hideOffDays$, hideOffHours$, showPrayerTimes$].map((setting$) => setting$.get())).toEqual([true, true, true]);
});

it('has the export for a list, and the way back to the grid', async () => {
  const onChange = vi.fn();
  const { press } = await open({ isAgenda: true, list: { isShown: true, onChange } });
  expect(screen.getByText('تصدير')).toBeTruthy();
  // The one checkbox left is the list's own, since an agenda hides the settings for off days and
  // off hours and no prayer times are given.
  expect(screen.getAllByRole('checkbox')).toHaveLength(1);
  await press('list');
  // The list is shown, so unticking it must report false.
  expect(onChange.mock.lastCall?.[0]).toBe(false);
  expect(screen.queryByTestId('calendar-zoom')).toBeNull();
});

it.each([
  [true, 'تعذّر تنزيل أوقات الصلاة، يلزم الاتصال بالإنترنت'],
  [false, 'تعذّر تنزيل أوقات الصلاة'],
])('explains why there are no prayer times (offline: %s), and retries', async (offline, reason) => {
  const retry = vi.fn();
  const { press } = await open({ prayerTimesRow: { status: 'not_downloaded', failure: { offline, retry } } });
  // The error text has the same test ID as the ordinary hint, so this also proves that the error
  // took the hint's place.
  expect(text('show-prayer-times-hint')).toBe(reason);
  await press('show-prayer-times-retry');
  expect(retry).toHaveBeenCalledOnce();
});
