/*
 * Runs the list editor in a real form, together with the reconciler and the blur normalizer that
 * work on the same values. `open` renders a week written as short texts, the tests then click and
 * type like a user, and `hoursOf` reads the outcome from the form itself rather than from the
 * screen. That shows both what is displayed and what would be saved.
 */
import { cleanup, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type FormApi, setIn } from 'final-form';
import { useForm } from 'react-final-form';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { EnhancedForm, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import {
  DAY_ORDER,
  dayScheduleOf,
  parsePlainTime,
  type SchedulesFormValues,
} from '#/records/schedules/week/scheduleWeek';
import { validateSchedulesForm } from '#/records/schedules/week/validateSchedules';
import { windowMetrics } from '#test/windowMetrics';
import { DayStatusReconciler } from './DayStatusReconciler';
import { ScheduleBlurNormalizer } from './ScheduleBlurNormalizer';
import { ScheduleListEditor } from './ScheduleListEditor';

/**
 * Periods by day, each as "09:00-14:00". A day left out has none and is closed.
 */
type Week = Partial<Record<(typeof DAY_ORDER)[number], string[]>>;

const weekOf = (week: Week) =>
  DAY_ORDER.map((day) =>
    dayScheduleOf(
      day,
      (week[day] ?? []).map((period, index) => {
        // The order of the times is not checked, so "16:00-15:00" yields an invalid period for the
        // tests that need one.
        const [start, end] = period.split('-').map(parsePlainTime);
        return { id: `${day}-${index}`, start, end };
      }),
    ),
  );

/**
 * Set by `Save` whenever it renders, which gives the tests access to the form from outside the
 * component tree. It is valid only after `open`.
 */
let form: FormApi<FormValues>;

function Save() {
  form = useForm();
  return (
    <Button {...useSubmitProps()}>
      <ButtonText>حفظ</ButtonText>
    </Button>
  );
}

/**
 * Nests the flat pairs of path and message into an object shaped like the values, which is what
 * final-form expects and what the list reads with `getIn` for a day's path.
 */
const validate = (values: FormValues) =>
  Object.entries(validateSchedulesForm(values as SchedulesFormValues)).reduce(
    (errors, [path, error]) => setIn(errors, path, error) as object,
    {},
  );

/** The clinic's week and a member's; the second is edited where `isMember`. */
const open = ({ clinic, member = {}, isMember = false }: { clinic: Week; member?: Week; isMember?: boolean }) => {
  const subjects = [
    { memberId: null, days: weekOf(clinic) },
    { memberId: 'samer', days: weekOf(member), followsClinic: false },
  ];
  // For a member, only the labels and error paths switch to index 1. The displayed subject stays
  // the clinic at index 0, as for somebody who follows its hours.
  const subjectIndex = isMember ? 1 : 0;
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <EnhancedForm initialValues={{ subjects }} validate={validate} onSubmit={() => undefined}>
          <DayStatusReconciler subjectIndex={subjectIndex} />
          <ScheduleBlurNormalizer subjectIndex={subjectIndex} />
          <ScheduleListEditor subjectIndex={subjectIndex} displaySubjectIndex={0} canEdit />
          <Save />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  return userEvent.setup();
};

/**
 * The clinic's day as its status followed by its periods, so two periods give a length of 3 and a
 * closed day gives just ["closed"]. A missing time is written as an empty text.
 */
const hoursOf = (day: number) => {
  const { status, segments } = form.getState().values.subjects[0].days[day];
  return [status, ...segments.map(({ start, end }: Record<string, unknown>) => `${start ?? ''}-${end ?? ''}`)];
};
const opener = (day: string) => screen.getByTestId(`editable-accordion-toggle-${day}`);
const editorOf = (day: string) => within(screen.getByTestId(`org-schedule-day-${day}`));
const deleteButtons = (day: string) => editorOf(day).queryAllByRole('button', { name: 'حذف فترة الدوام' });

beforeEach(() => isMouseDrivenUi$.set(true));
afterEach(cleanup);

it('says in a line when each day is open', () => {
  open({ clinic: { saturday: ['16:00-20:00', '09:00-14:00'], sunday: ['09:00-12:00', '11:00-13:00'] } });
  // Saturday's periods were given in the wrong order and come out sorted; Sunday's overlap and are
  // shown as one. The plain spaces match the non-breaking ones on screen because `getByText`
  // normalizes white space.
  expect(screen.getByText('9:00 –\u2060\u200f 2:00، 4:00 –\u2060\u200f 8:00')).toBeTruthy();
  expect(screen.getByText('9:00 –\u2060\u200f 1:00')).toBeTruthy();
  // Seven days less the two with hours.
  expect(screen.getAllByText('العيادة مغلقة')).toHaveLength(5);
});

it('reads and writes the end of a day as midnight, and rejects what is no time', async () => {
  const user = open({ clinic: { saturday: ['00:00-23:59'], sunday: ['16:00-23:59'], monday: ['09:00-17:00'] } });
  expect(screen.getByText('طوال اليوم')).toBeTruthy();
  expect(screen.getByText('4:00 –\u2060\u200f منتصف الليل')).toBeTruthy();

  await user.click(opener('monday'));
  const end = editorOf('monday').getByLabelText<HTMLInputElement>('إلى');
  const type = async (text: string) => {
    await user.clear(end);
    await user.type(end, text);
    await user.tab();
  };
  await type('25:00');
  expect(await editorOf('monday').findByText('لا يوجد وقت كهذا')).toBeTruthy();
  // Without a marker, 10 is taken for ten in the evening here.
  await type('10');
  expect(end.value).toBe('10:00 م');
  await type('12 ص');
  expect(end.value).toBe('12:00 ص');
  // Midnight as an end is stored as the last minute of the same day, although the field shows
  // 12:00.
  expect(hoursOf(2)).toEqual(['open', '09:00:00-23:59:00']);
});

it('says how work beyond midnight is entered, and takes it for nothing else', async () => {
  const user = open({ clinic: { friday: ['20:30-23:00'], monday: ['09:00-17:00'] } });
  await user.click(opener('monday'));
  await user.click(opener('friday'));
  const endAt = async (day: string, text: string) => {
    const end = editorOf(day).getByLabelText('إلى');
    await user.clear(end);
    await user.type(end, text);
    await user.tab();
  };
  // Both ends lie before their starts, but 09:00 to 5:00 counts as a mistake, while 20:30 to 2:00
  // on Friday counts as a night shift.
  await endAt('monday', '5:00 ص');
  expect(screen.queryByTestId('schedule-night-hint')).toBeNull();
  await endAt('friday', '2:00 ص');
  // The day after Friday wraps to Saturday, and the hint puts the hours from midnight to 2:00
  // there.
  expect(screen.getByTestId('schedule-night-hint').textContent).toMatch(/12:00 ص.* يوم السبت .*12:00 ص إلى 2:00 ص/);
  // An end at midnight exactly belongs to the same day, so there is nothing to split.
  await endAt('friday', '12:00 ص');
  expect(screen.queryByTestId('schedule-night-hint')).toBeNull();
});

it('calls a day on which the clinic is closed a day off in the week of a member', () => {
  open({ clinic: { saturday: ['09:00-14:00'] }, isMember: true });
  expect(screen.getByText('9:00 –\u2060\u200f 2:00')).toBeTruthy();
  expect(screen.getAllByText('إجازة في هذا اليوم')).toHaveLength(6);
});

it('opens a day with the hours of the day before, and closes it with its last period', async () => {
  const user = open({ clinic: { saturday: ['08:00-12:00', '16:00-20:00'] } });
  await user.click(opener('sunday'));
  await user.click(editorOf('sunday').getByTestId('org-schedule-day-sunday-open'));
  expect(hoursOf(1)).toEqual(['open', '08:00:00-12:00:00', '16:00:00-20:00:00']);

  // No button follows the second one, so the focus falls back to the first. Enter then deletes the
  // last period from the keyboard, which leaves the closed choice to take the focus.
  await user.click(deleteButtons('sunday')[1] as HTMLElement);
  expect(document.activeElement).toBe(deleteButtons('sunday')[0]);
  await user.keyboard('{Enter}');
  expect(hoursOf(1)).toEqual(['closed']);
  expect(document.activeElement).toBe(screen.getByTestId('org-schedule-day-sunday-closed'));
  expect(editorOf('sunday').queryByLabelText('من')).toBeNull();
});

it('merges the periods of a day only once somebody edits another day', async () => {
  const user = open({ clinic: { saturday: ['10:00-12:00'], sunday: ['09:00-10:00'] } });
  await user.click(opener('saturday'));
  await user.click(opener('sunday'));
  await user.click(editorOf('saturday').getByRole('button', { name: 'إضافة فترة دوام' }));
  expect(hoursOf(0)).toEqual(['open', '10:00:00-12:00:00', '13:00:00-14:00:00']);
  const start = editorOf('saturday').getAllByLabelText('من')[1] as HTMLElement;
  await user.clear(start);
  await user.type(start, '11:00');
  // The focus stays within Saturday, so 10:00 to 12:00 and 11:00 to 14:00 remain two periods
  // despite their overlap.
  await user.click(editorOf('saturday').getAllByLabelText('إلى')[1] as HTMLElement);
  expect(hoursOf(0)).toHaveLength(3);

  await user.click(editorOf('sunday').getByLabelText('من'));
  // Has to wait, because the normalizer tidies the day that was left only after `PRESS_MS`.
  await waitFor(() => expect(hoursOf(0)).toEqual(['open', '10:00:00-14:00:00']));
});

it('merges the periods of a day that is collapsed, unless one of them is invalid', async () => {
  // Sunday's second period ends before it starts, which makes `tidyDay` leave the whole day alone.
  const user = open({ clinic: { saturday: ['10:00-12:00', '12:00-13:00'], sunday: ['10:00-12:00', '12:00-11:00'] } });
  for (const day of ['saturday', 'sunday']) {
    await user.click(opener(day));
    // The second click collapses the day, and unmounting its editor tidies it without a delay.
    await user.click(opener(day));
  }
  expect(hoursOf(0)).toEqual(['open', '10:00:00-13:00:00']);
  expect(hoursOf(1)).toHaveLength(3);
});

it('shows the error of a collapsed day', async () => {
  const user = open({ clinic: { saturday: ['10:00-12:00'] } });
  await user.click(opener('saturday'));
  const end = editorOf('saturday').getByLabelText('إلى');
  await user.clear(end);
  // The day's single period now ends before its start at 10:00, so the day counts as having no
  // valid one, and its summary line says so.
  await user.type(end, '9:00 ص');
  await user.click(opener('saturday'));
  expect(screen.getByText('يجب تحديد فترة دوام واحدة على الأقل')).toBeTruthy();
});

it('shows what kept the week from being saved', async () => {
  const user = open({ clinic: { tuesday: ['09:00-12:00', '16:00-15:00'], thursday: ['12:00-09:00'] } });
  expect(screen.queryByTestId('org-schedule-day-tuesday')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'حفظ' }));
  // Tuesday was collapsed before the attempt and has been opened by it, with the message at the
  // faulty field.
  expect(await editorOf('tuesday').findByText('وقت النهاية يجب أن يكون بعد وقت البداية')).toBeTruthy();
  // Found once, for Thursday: Tuesday still has a valid period from 9:00 to 12:00.
  expect(screen.getByText('يجب تحديد فترة دوام واحدة على الأقل')).toBeTruthy();
  expect(screen.queryByTestId('org-schedule-day-saturday')).toBeNull();
});
