/*
 * Renders the calendar's background and its two overlays inside a real `WeekView` of two days, and
 * checks what reaches the DOM. The work schedule, the chosen member, the prayer location and the
 * kind of pointer are global observables, so each test starts from the values set in `beforeEach`,
 * and `afterEach` resets the member and the location. Positions are read from inline percentages
 * and converted back to hours, so that the expectations can be written as times of day.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { WeekView } from '#/components/calendar/WeekView';
import type { WeekViewProps } from '#/components/calendar/weekView.types';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { prayerTimesLocation$ } from '../prayerTimes/calendarPrayers';
import { workSchedule$, workScheduleMember$ } from '../workHours/calendarHours';
import { buildWorkScheduleState } from '../workHours/workSchedule';
import { GridBackground } from './GridBackground';
import { OffDayAffordanceOverlay, type OffDayMarker } from './OffDayAffordanceOverlay';
import { OffHoursAffordanceOverlay } from './OffHoursAffordanceOverlay';

/**
 * Months count from 0, so this is 24 December 2026. With two days on the axis, column 0 is this
 * Thursday and column 1 is Friday.
 */
const THURSDAY = new Date(2026, 11, 24);
const hours = (startsAt: string, endsAt: string) => ({ dayOfWeek: 'thursday', startsAt, endsAt });

/**
 * `props` are spread last, so a test can replace any default, such as the page with its blocks.
 * `cellHeight` stands apart because it is nested in `zoom`, where overriding it through `props`
 * would mean repeating the limits.
 */
const show = (props: Partial<WeekViewProps>, cellHeight = 25) =>
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <WeekView
        direction="rtl"
        minutePrecision={15}
        page={{ axis: contiguousDayAxis(THURSDAY, 2), spans: [] }}
        zoom={{ cellHeight, minCellHeight: 5, maxCellHeight: 120 }}
        concreteTimeComponent={() => null}
        blockLabel={() => ''}
        horizontalHeaderHeight={0}
        verticalHeaderWidth={0}
        {...props}
      />
    </LocaleProvider>,
  );

beforeEach(() => {
  // Every element reports the same box of 400 by 600, so that the grid has a size to compute with
  // whether or not the environment lays anything out.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 600));
  Element.prototype.scroll = () => {};
  isMouseDrivenUi$.set(true);
  // Only Thursday has hours, in two periods with a break from 13:00 to 16:00. Friday has none and
  // counts as a day off.
  workSchedule$.set(buildWorkScheduleState([hours('09:00', '13:00'), hours('16:00', '20:00')]));
});
afterEach(() => {
  // Unmounts first, so that resetting the observables below doesn't render a calendar that is
  // still mounted.
  cleanup();
  vi.restoreAllMocks();
  workScheduleMember$.set(null);
  prayerTimesLocation$.set(null);
});

/**
 * Converts a percentage of the day to hours, rounded to hundredths: "37.5%" gives 37.5 × 24 = 900,
 * and divided by 100 that is 9. The rounding absorbs the endless fractions of times such as 13:00,
 * which is 54.1666…%.
 */
const hoursOf = (percent: string) => Math.round(Number.parseFloat(percent) * 24) / 100;
const bandsOf = (column: number) =>
  [...screen.getByTestId(`week-view-column-bg-c${column}`).children].map((band) => {
    // The end is the sum of two rounded values: a band at 54.1666…% with a height of 12.5% gives
    // 13 and 3, hence "13 – 16".
    const { top, height } = (band as HTMLElement).style;
    return [hoursOf(top), hoursOf(top) + hoursOf(height)].join(' – ');
  });

it('shades the time outside the working hours, and labels where they begin and end', () => {
  show({ backgroundComponent: GridBackground });
  // The shaded bands are the complement of the two working periods, so two periods leave three
  // bands.
  expect(bandsOf(0)).toEqual(['0 – 9', '13 – 16', '20 – 24']);
  expect(bandsOf(1)).toEqual(['0 – 24']);
  expect(screen.getAllByText(/الدوام/).map(({ textContent }) => textContent)).toEqual([
    'بداية وقت الدوام',
    'نهاية فترة الدوام الأولى',
    'بداية فترة الدوام الثانية',
    'نهاية وقت الدوام',
  ]);
  // Choosing a member replaces the wording at all four boundaries with the member's name, without
  // rendering anew from the test.
  act(() => workScheduleMember$.set({ userId: 'lina', name: 'لينا' }));
  expect(screen.getAllByText('لينا')).toHaveLength(4);
  expect(screen.queryByText(/الدوام/)).toBeNull();
});

it('omits the labels that a block would cover', () => {
  const at = (hours: number, minutes: number) => ({ day: 0, hours, minutes });
  // The first block spans 9:00 and hides that label. The second ends exactly at 13:00, and since
  // an end that only touches the label doesn't cover it, that label stays. The third begins five
  // minutes after 16:00, but a line of text reaches further down than that, so its label goes.
  // Nothing is near 20:00.
  const spans = [
    { id: 'over the start', start: at(8, 30), end: at(9, 15) },
    { id: 'until the break', start: at(12, 0), end: at(13, 0) },
    { id: 'a little after it', start: at(16, 5), end: at(17, 0) },
  ];
  show({ backgroundComponent: GridBackground, page: { axis: contiguousDayAxis(THURSDAY, 2), spans } });
  expect(screen.getAllByText(/الدوام/).map(({ textContent }) => textContent)).toEqual([
    'نهاية فترة الدوام الأولى',
    'نهاية وقت الدوام',
  ]);
});

it('draws a line at each prayer, with its name where hours are high enough', () => {
  prayerTimesLocation$.set({ country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138, longitude: 36.2765 });
  const { unmount } = show({ backgroundComponent: GridBackground });
  // `getByText` throws unless exactly one element matches, so this line is a check by itself:
  // Friday's column must not show the noon prayer under this name as well.
  screen.getByText(/^الظهر/);
  expect(screen.getByTestId('week-view-prayer-c1-jumuah').textContent).toMatch(/^صلاة الجمعة/);
  // Otherwise the second calendar would add another element with the same test ID, and
  // `getByTestId` would throw.
  unmount();
  show({ backgroundComponent: GridBackground }, 10);
  // With lower hours the line itself is still drawn, and only its text is left out.
  expect(screen.getByTestId('week-view-prayer-c1-jumuah').textContent).toBe('');
});

const marker = (atColumn: number, half: OffDayMarker['half']): OffDayMarker => ({
  ...{ key: `${atColumn}${half}`, atColumn, half, direction: 'expand', label: `${atColumn} ${half}` },
  ...{ testID: `${atColumn}-${half}`, highlightColumns: [0, 1] },
});

it('lets only a mouse show hidden days, and highlights on hover where they would appear', async () => {
  const onActivate = vi.fn();
  // Two markers share column 1, one on each side of the line, so hovering has to be tracked by key
  // and not by column.
  const markers = [marker(0, 'end'), marker(1, 'start'), marker(1, 'end')];
  const overlay = { overlayComponent: () => <OffDayAffordanceOverlay markers={markers} onActivate={onActivate} /> };
  show(overlay);
  const user = userEvent.setup();
  expect(screen.getAllByRole('button')).toHaveLength(3);
  await user.hover(screen.getByRole('button', { name: '1 start' }));
  screen.getByTestId('calendar-off-day-highlight-0');
  await user.click(screen.getByRole('button', { name: '1 start' }));
  expect(onActivate.mock.calls).toEqual([['expand']]);
  // The pointer is still over the button here, so it is the press that removes the highlight, not
  // the end of the hover.
  expect(screen.queryByTestId('calendar-off-day-highlight-0')).toBeNull();
  act(() => isMouseDrivenUi$.set(false));
  expect(screen.queryByRole('button')).toBeNull();
});

it('has buttons at the edges of the shown hours that show hidden ones', async () => {
  const onActivate = vi.fn();
  const markers = (['top', 'bottom'] as const).map((edge) => ({ edge, label: edge, testID: edge }));
  show({
    visibleTimeRange: { startMinute: 6 * 60, endMinute: 18 * 60 },
    overlayComponent: () => <OffHoursAffordanceOverlay markers={markers} onActivate={onActivate} />,
  });
  // The whole day stays the scale: 6 of 24 hours lie above the shown range, and 24 − 18 = 6 below
  // it, so both distances are 25%.
  expect(screen.getByTestId('top').style.top).toBe('25%');
  expect(screen.getByTestId('bottom').style.bottom).toBe('25%');
  await userEvent.click(screen.getByTestId('bottom'));
  expect(onActivate).toHaveBeenCalledOnce();
});
