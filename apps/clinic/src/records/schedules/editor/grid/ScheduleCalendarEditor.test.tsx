/*
 * Renders the calendar within a real form and works it by keyboard and mouse, then compares the
 * form's values written out as rows. `show` must run first, as it fills `form`, on which
 * `hoursNow` and the spy depend. Because each form change is one step of undo, the tests count the
 * calls of `form.change` besides checking their result.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import type { ScheduleSubject, SchedulesFormValues } from '#/records/schedules/week/scheduleWeek';
import { memberSubject, orgSubject, weekToRows } from '#/records/schedules/week/weekRows';
import { hoursRows } from '#test/hoursRows';
import { ScheduleCalendarEditor } from './ScheduleCalendarEditor';

/**
 * Lina's Friday ends at 23:59, which stands for midnight: it is drawn and announced as 12:00.
 */
const initialValues: SchedulesFormValues = {
  subjects: [
    orgSubject(hoursRows('saturday 09:00-17:00')),
    memberSubject('lina', hoursRows('saturday 10:00-14:00', 'friday 20:00-23:59')),
  ],
};

let form: ReturnType<typeof useForm>;
/**
 * Hands the form's instance out of the tree, since `useForm` works only below the form.
 */
const KeepForm = () => {
  form = useForm();
  return null;
};
/**
 * Reads Lina's week, at index 1, whichever subject is shown.
 */
const hoursNow = () => {
  const { subjects } = form.getState().values as SchedulesFormValues;
  return weekToRows(subjects[1] as ScheduleSubject).map(
    ({ day_of_week, starts_at, ends_at }) => `${day_of_week} ${starts_at}-${ends_at}`,
  );
};

const show = ({ subjectIndex = 1, canEdit = true } = {}) => {
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <EnhancedForm initialValues={initialValues} onSubmit={() => {}}>
        <KeepForm />
        <ScheduleCalendarEditor subjectIndex={subjectIndex} canEdit={canEdit} />
      </EnhancedForm>
    </LocaleProvider>,
  );
  // Spied on after rendering, so that changes made while mounting are not counted.
  const changed = vi.spyOn(form, 'change');
  return { user: userEvent.setup(), changed };
};

/** The points that an hour has. */
const HOUR = 40;
/**
 * Stands in for the element's `scroll`, to record where the grid scrolls.
 */
const scrolled = vi.fn<(options: ScrollToOptions) => void>();

// Every element reports the same box. Its 764 points less the 64 of the hour column leave 700 for
// seven days.
beforeEach(() => {
  scrolled.mockClear();
  // Days of 100 points.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 764, 560));
  Object.assign(Element.prototype, { scroll: scrolled, scrollIntoView: () => {} });
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const SATURDAY = 'السبت، 10:00 ص – 2:00 م';
const FRIDAY = 'الجمعة، 8:00 م – 12:00 ص';

it('opens at half past seven, with the beginning of work in view', () => {
  show();
  // Work is taken to begin at 8:00 and half an hour is shown before it: 7.5 hours of 40 points
  // make 300. A single call means that the grid doesn't scroll twice.
  expect(scrolled.mock.calls.map(([{ top }]) => top)).toEqual([7.5 * HOUR]);
});

it('moves, resizes and deletes periods by the keyboard, each time as one change', async () => {
  const { user, changed } = show();
  await user.tab();
  expect(document.activeElement).toBe(screen.getByRole('button', { name: SATURDAY }));
  await user.tab();
  // The week runs from right to left, so the left arrow leads to the next day.
  await user.keyboard('{ArrowLeft}');
  expect(hoursNow()).toEqual(['sunday 10:00:00-14:00:00', 'friday 20:00:00-23:59:00']);
  screen.getByRole('slider', { name: 'وقت النهاية' }).focus();
  // One press is one step of 15 minutes.
  await user.keyboard('{ArrowDown}');
  expect(hoursNow()).toEqual(['sunday 10:00:00-14:15:00', 'friday 20:00:00-23:59:00']);
  expect(changed).toHaveBeenCalledTimes(2);

  await user.keyboard('{Delete}');
  expect(hoursNow()).toEqual(['friday 20:00:00-23:59:00']);
  expect(changed).toHaveBeenCalledTimes(3);
  // Focus passes to the remaining period, but not at once. Otherwise a keyboard user would lose
  // their place with the deleted block.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: FRIDAY })));
});

it('does not move a period out of its week or past midnight', async () => {
  const { user, changed } = show();
  act(() => screen.getByRole('button', { name: FRIDAY }).focus());
  await user.tab();
  expect(screen.getByRole('slider', { name: 'نقل' }).getAttribute('aria-valuetext')).toBe('الجمعة 8:00 م');
  // Friday is the last column and the period ends at midnight, so both keys have nowhere to go.
  await user.keyboard('{ArrowLeft}{ArrowDown}');
  expect(changed).not.toHaveBeenCalled();
  await user.keyboard('{ArrowUp}');
  // The length is four hours, counted to 24:00. Counted to 23:59, the end would have become 23:44.
  expect(hoursNow()).toEqual(['saturday 10:00:00-14:00:00', 'friday 19:45:00-23:45:00']);
});

/** Clicks into the grid with a mouse, at a distance from its upper left corner. */
const press = (x: number, y: number) => {
  const grid = screen.getByRole('button', { name: SATURDAY }).closest('.touch-pan-y') as Element;
  // A whole click is needed, from pointer down to the click itself. The pointer's fields are added
  // to plain mouse events.
  for (const type of ['pointerdown', 'pointerup', 'click'])
    fireEvent(
      grid,
      Object.assign(new MouseEvent(type, { bubbles: true, clientX: x, clientY: y, buttons: 1, detail: 1 }), {
        ...{ pointerId: 1, pointerType: 'mouse', isPrimary: true },
      }),
    );
};

it('creates a period where empty time is pressed', () => {
  const { changed } = show();
  // Lands on Sunday, the second day from the right, where Lina has no hours.
  press(550, 0);
  expect(changed).toHaveBeenCalledOnce();
  expect(hoursNow()).toHaveLength(3);
  // Rows come in the order of the week, so Sunday stands between Saturday and Friday. Its times
  // are not checked.
  expect(hoursNow()[1]).toMatch(/^sunday/);
});

it('only shows the hours to whoever may not change them', async () => {
  const { user, changed } = show({ canEdit: false });
  press(550, 0);
  await user.tab();
  await user.keyboard('{Delete}');
  expect(screen.queryByRole('slider')).toBeNull();
  expect(changed).not.toHaveBeenCalled();
});

it('says which days are open, and shades behind a member when the clinic is closed', () => {
  show();
  expect(screen.getByTestId('org-schedule-calendar-day-saturday').getAttribute('aria-label')).toBe('السبت: مفتوح');
  expect(screen.getByTestId('org-schedule-calendar-day-sunday').getAttribute('aria-label')).toBe('الأحد: مغلق');
  const shadesOf = (column: number) =>
    [...screen.getByTestId(`clinic-hours-c${column}`).children].map((shade) => (shade as HTMLElement).style.height);
  // The clinic opens from 09:00 to 17:00: 9/24 of the day is 37.5% before it, and 7/24 remain
  // after it.
  expect(shadesOf(0)).toEqual(['37.5%', `${(7 / 24) * 100}%`]);
  expect(shadesOf(1)).toEqual(['100%']);
  // Without this, the first calendar would remain in the document and its shades would be found
  // below.
  cleanup();
  show({ subjectIndex: 0 });
  expect(screen.queryByTestId('clinic-hours-c0')).toBeNull();
});
