/*
 * Tests how `SuggestStartTimes` finds free starts and writes the best one into the appointment
 * form. The component draws nothing, so the results are read from the shared `startSuggestions$`
 * and from the form's values, while the tests act through the form, `chooseStart`, the database
 * and the shared observables. Before each test a clinic is opened at a fixed moment, from which
 * the expected starts follow together with opening hours and bookings. Database and search answer
 * later, hence the many uses of `waitFor`.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { FormApi } from 'final-form';
import { useEffect, useState } from 'react';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlainDateField, PlainTimeField } from '#/components/forms/fieldKit/dateFields';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { hasEntries } from '#/components/forms/fieldKit/fillIn';
import { timeZone$, today$ } from '#/library/locale/deviceLocale';
import { pause } from '#/utils/pause';
import { Temporal } from '#/utils/plainDates';
import { openTestClinic } from '#test/openTestClinic';
import type { AppointmentFormValues } from '../form/appointmentValues';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import { chooseStart } from './chooseStart';
import { SuggestStartTimes } from './SuggestStartTimes';
import { startAt } from './startMemory';
import { areSuggestionsShown$, startSuggestions$, suggestionAnchorDay$, suggestionAnchorKey$ } from './suggestionState';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const home = process.env.TZ;

const of = { organization_id: 'clinic' };
/**
 * Friday is missing, so the clinic is closed on 2026-12-25, and expected lists go from the 24th
 * straight to the 26th.
 */
const WORKDAYS = ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday'];

beforeEach(async () => {
  process.env.TZ = 'Asia/Damascus';
  // The app has its own time zone and its own current day beside those of the process; all have to
  // agree with the faked clock below.
  timeZone$.set('Asia/Damascus');
  today$.set('2026-12-22');
  // Only `Date` is faked: `waitFor` and `pause` need timers that run. At 10:40 the clinic is open,
  // and the next full hour is 11:00.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T10:40:00+03:00') });
  clinic = await openTestClinic();
  await clinic.insert(
    'organization_work_schedules',
    ...WORKDAYS.map((day_of_week) => ({
      ...of,
      id: day_of_week,
      day_of_week,
      starts_at: '09:00:00',
      ends_at: '17:00:00',
    })),
  );
  // `rana` prefers noon and `samer` has no preference, so a change of patient shows in the order
  // of the suggestions.
  await clinic.insert('patient_profiles', { ...of, id: 'rana', preferred_day_period: 'noon' }, { ...of, id: 'samer' });
  await clinic.insert('user_organization_associations', { ...of, id: 'm-lina', user_id: 'lina', roles: '["doctor"]' });
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
  process.env.TZ = home;
});

/**
 * Takes the clinic's local time and stores UTC: 09:00 becomes 06:00Z. `more` is spread last, so it
 * can replace the doctor and patient given here.
 */
const book = (id: string, startsAt: string, endsAt: string, more: object = {}) =>
  clinic.insert('patient_appointments', {
    id,
    starts_at: new Date(`${startsAt}+03:00`).toISOString(),
    ends_at: new Date(`${endsAt}+03:00`).toISOString(),
    assigned_organization_member_id: 'm-lina',
    patient_profile_id: 'samer',
    ...more,
  });

let form: FormApi;
/**
 * Hands the form's API to the helpers outside the tree. With several forms mounted, the one
 * rendered last wins.
 */
const KeepForm = () => {
  form = useForm();
  return null;
};
const NEW = { duration_hours: 1, duration_minutes: 0, assigned_organization_member_id: 'm-lina' };
const Opened = ({
  values = {},
  ...props
}: { values?: AppointmentFormValues } & Parameters<typeof SuggestStartTimes>[0]) => (
  <EnhancedForm onSubmit={() => {}} initialValues={{ ...NEW, ...values }}>
    <KeepForm />
    <PlainDateField<AppointmentFormValues> name="starts_at_date" testID="date" />
    <PlainTimeField<AppointmentFormValues> name="starts_at_time" />
    <SuggestStartTimes {...props} />
  </EnhancedForm>
);

/**
 * Effects run in the order of mounting, so `closers.pop()` closes the form that was opened last.
 */
const closers: (() => void)[] = [];
const Closable = (props: Parameters<typeof Opened>[0]) => {
  const [isOpen, setIsOpen] = useState(true);
  useEffect(() => void closers.push(() => setIsOpen(false)), []);
  return isOpen && <Opened {...props} />;
};

const change = (values: AppointmentFormValues) =>
  act(async () => {
    for (const [name, value] of Object.entries(values)) form.change(name, value);
  });
/**
 * An unset start reads "undefined undef", so a test that expects an empty form builds its value
 * with this function too.
 */
const written = (start: { date: unknown; time: unknown }) => `${start.date} ${String(start.time).slice(0, 5)}`;
/**
 * The mode comes first and the starts follow, so one comparison covers kind, number and order.
 * Without suggestions only the mode is left.
 */
const offered = () => {
  const { mode, suggestions } = startSuggestions$.get();
  return [mode, ...suggestions.map(({ start }) => written(startAt(start)))];
};
const inForm = () => {
  const { starts_at_date: date, starts_at_time: time } = form.getState().values;
  return written({ date, time });
};
/**
 * `place` counts from 1, which matches the index in `offered()`, where the mode takes index 0. A
 * place beyond the list chooses nothing.
 */
const choose = (place: number) =>
  act(async () => {
    const { mode, suggestions } = startSuggestions$.peek();
    const suggestion = suggestions[place - 1];
    if (suggestion) chooseStart(form, suggestion.start, mode);
  });
const day = (text: string) => Temporal.PlainDate.from(text);
const time = (text: string) => Temporal.PlainTime.from(text);

/**
 * What one hour without bookings or preferences yields: the first free start of each of six open
 * days, 11:00 today and the opening hour on the others.
 */
const NEAREST = [
  'datetimes',
  '2026-12-22 11:00',
  '2026-12-23 09:00',
  '2026-12-24 09:00',
  '2026-12-26 09:00',
  '2026-12-27 09:00',
  '2026-12-28 09:00',
];

it('suggests times on a set date and dates at a set time, and keeps its list when a suggestion is chosen', async () => {
  await book('a', '2026-12-23T09:00', '2026-12-23T11:00');
  await book('cancelled', '2026-12-24T09:00', '2026-12-24T11:00', { status: 'cancelled' });
  await clinic.show(<Opened />);
  // Booking `a` moves the 23rd to 11:00, while the cancelled one leaves the 24th at 09:00. `with`
  // returns a copy, so `NEAREST` stays as it is for the other tests.
  const free = NEAREST.with(2, '2026-12-23 11:00');
  await waitFor(() => expect(offered()).toEqual(free));

  await choose(2);
  // Date and time are now both in the form, yet the mode remains `datetimes`: a start chosen from
  // the list doesn't narrow the search.
  expect([inForm(), ...offered()]).toEqual(['2026-12-23 11:00', ...free]);

  // A time that is entered does narrow it. At 09:30 today has passed and the 23rd is booked until
  // 11:00, so the dates begin with the 24th.
  await change({ starts_at_time: time('09:30') });
  await waitFor(() => expect(offered()[0]).toBe('dates'));
  expect(offered().slice(1, 3)).toEqual(['2026-12-24 09:30', '2026-12-26 09:30']);

  await change({ starts_at_date: null, starts_at_time: null });
  await waitFor(() => expect(offered()).toEqual(free));
  await change({ starts_at_date: day('2026-12-23') });
  // 16:00 is the last start, as an hour from then ends at closing time.
  await waitFor(() =>
    expect(offered()).toEqual(['times', ...[11, 12, 13, 14, 15, 16].map((h) => `2026-12-23 ${h}:00`)]),
  );
});

it('fills in the best start, and only the rest of it once the user has set the date or the time', async () => {
  await clinic.show(<Opened autoSuggestStartTime />);
  await waitFor(() => expect(inForm()).toBe('2026-12-22 11:00'));
  // Its own suggestion is no wish of the user's.
  await act(async () => {});
  expect(offered()).toEqual(NEAREST);
  expect(hasEntries(form)).toBe(false);

  // Seven hours from 11:00 would end at 18:00, after closing. The start was filled in
  // automatically, so it may give way to the next day.
  await change({ duration_hours: 7 });
  await waitFor(() => expect(inForm()).toBe('2026-12-23 09:00'));
  // "At four" is said of the day that is shown, whichever else is free then.
  await change({ duration_hours: 1, starts_at_time: time('16:00') });
  await waitFor(() => expect(offered().slice(0, 2)).toEqual(['dates', '2026-12-22 16:00']));
  // The list begins with the 22nd, but the form keeps the 23rd, which it showed when the time was
  // entered.
  expect(inForm()).toBe('2026-12-23 16:00');
  // Eight hours fit only from 09:00, so no date is free at 16:00. An empty list must not touch the
  // start in the form.
  await change({ starts_at_date: day('2026-12-24'), duration_hours: 8 });
  await waitFor(() => expect(offered()).toEqual(['dates']));
  expect(inForm()).toBe('2026-12-24 16:00');
});

it('looks for as much time as will be booked, also while the hours are empty', async () => {
  // Leaves 30 minutes from 11:00. If empty hours were taken for a whole one, the first start would
  // be 13:00.
  await book('a', '2026-12-22T11:30', '2026-12-22T13:00');
  await clinic.show(<Opened values={{ duration_hours: null, duration_minutes: 30 }} />);
  await waitFor(() => expect(offered()[1]).toBe('2026-12-22 11:00'));
});

it('offers the times of a day that is typed, also if the time in the form is one of them', async () => {
  await clinic.show(<Opened autoSuggestStartTime />);
  await change({ duration_hours: 7 });
  await waitFor(() => expect(inForm()).toBe('2026-12-23 09:00'));
  // The form already holds 09:00 from the suggestion before. The mode `times` shows that this
  // isn't taken for the user's wish. Seven hours fit from 09:00 and from 10:00, the latter ending
  // at 17:00.
  await change({ starts_at_date: day('2026-12-24') });
  await waitFor(() => expect(offered()).toEqual(['times', '2026-12-24 09:00', '2026-12-24 10:00']));
});

it('keeps the start in the form when a colleague takes it, since the caller has been told of it', async () => {
  await clinic.show(<Opened autoSuggestStartTime />);
  await waitFor(() => expect(inForm()).toBe('2026-12-22 11:00'));
  await book('a', '2026-12-22T11:00', '2026-12-22T12:00');
  await clinic.sync();
  await waitFor(() => expect(offered()[1]).toBe('2026-12-22 12:00'));
  expect(inForm()).toBe('2026-12-22 11:00');
  // The booking changed the answer but not the question, so nothing was written. Another patient
  // is a new question, and the best start is filled in again.
  await change({ patient_profile_id: 'samer' });
  await waitFor(() => expect(inForm()).toBe('2026-12-22 12:00'));
});

const shownDay$ = observable<Date>();
const OverCalendar = () => <Opened anchorDay={useValue(shownDay$)} autoSuggestStartTime />;

it('keeps the start in the form when a turned phone shows other days behind it, and at midnight', async () => {
  shownDay$.set(new Date('2026-12-26T00:00+03:00'));
  await clinic.show(<OverCalendar />);
  await waitFor(() => expect(inForm()).toBe('2026-12-26 09:00'));
  // Neither this nor the new day may count, since the form keeps both values from when it was
  // opened. Otherwise the list would begin on the 29th.
  act(() => shownDay$.set(new Date('2026-12-29T00:00+03:00')));
  act(() => today$.set('2026-12-27'));
  // Brings about a new search, in which a day taken over by mistake would show.
  await change({ duration_minutes: 30 });
  await waitFor(() => expect(offered()[1]).toBe('2026-12-26 09:00'));
  // By now, another start would have been written.
  await act(() => pause(100));
  expect(inForm()).toBe('2026-12-26 09:00');
});

// In the second case the first sync is still incomplete and the entry for 4 outstanding, yet
// suggestions have to appear.
it.each([
  ['all is there', { isFirstSyncCompleted: true }],
  ['only the past is missing', { prioritySyncCompletion: { 1: true, 2: true, 4: false } }],
])('suggests nothing on a new device until %s', async (_case, arrived) => {
  const onItsWay = { prioritySyncCompletion: { 1: true, 2: false, 4: false }, isInitialSyncInProgress: true };
  // Written into the status before the form is shown, so that its first render already finds the
  // bookings on their way.
  Object.assign(clinic.currentStatus, onItsWay, { isFirstSyncCompleted: false });
  await clinic.show(<Opened autoSuggestStartTime />);
  // By now, suggestions would have appeared.
  await act(() => pause(100));
  expect([offered(), inForm()]).toEqual([['datetimes'], written({ date: undefined, time: undefined })]);
  // This booking arrives before suggestions are allowed; the 12:00 below shows that the search has
  // taken it in.
  await book('a', '2026-12-22T11:00', '2026-12-22T12:00');
  act(() => clinic.changeStatus(arrived as Parameters<typeof clinic.changeStatus>[0]));
  await waitFor(() => expect(inForm()).toBe('2026-12-22 12:00'));
});

it('writes nothing into a date that is being typed, and then fills in its time', async () => {
  const onItsWay = { prioritySyncCompletion: { 1: true, 2: false, 4: false }, isInitialSyncInProgress: true };
  Object.assign(clinic.currentStatus, onItsWay, { isFirstSyncCompleted: false });
  const user = userEvent.setup();
  await clinic.show(<Opened autoSuggestStartTime />);
  await user.type(screen.getByTestId('date'), '2');
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  // The list is complete while the field holds only "2"; nothing may be written into the form at
  // this point.
  await waitFor(() => expect(offered()).toEqual(NEAREST));
  // Makes "24/12" of the digit typed before. The date is the user's, so only 09:00 is filled in.
  await user.keyboard('4/12');
  await waitFor(() => expect(inForm()).toBe('2026-12-24 09:00'));
});

it('leaves alone what was chosen from the list', async () => {
  await clinic.show(<Opened autoSuggestStartTime />);
  await waitFor(() => expect(inForm()).toBe('2026-12-22 11:00'));
  // The third place is the 24th at 09:00. It counts as the user's own start, so the longer
  // duration renews the list but not the form.
  await choose(3);
  await change({ duration_hours: 7 });
  await waitFor(() => expect(offered()[1]).toBe('2026-12-23 09:00'));
  expect(inForm()).toBe('2026-12-24 09:00');
  expect(hasEntries(form)).toBe(true);
});

it('goes by the preference of the chosen patient, not of the former one', async () => {
  await clinic.show(<Opened values={{ patient_profile_id: 'rana' }} />);
  // Noon outranks the earlier 11:00.
  await waitFor(() => expect(offered()[1]).toBe('2026-12-22 12:00'));
  await change({ patient_profile_id: 'samer' });
  await waitFor(() => expect(offered()).toEqual(NEAREST));
});

it('starts from the chosen day, and searches only the rest of this week if that is chosen', async () => {
  await clinic.show(<Opened anchorDay={new Date('2026-12-26T00:00+03:00')} />);
  await waitFor(() => expect(offered()[1]).toBe('2026-12-26 09:00'));
  expect(suggestionAnchorDay$.get()).toEqual(new Date('2026-12-26T00:00+03:00'));
  act(() => suggestionAnchorKey$.set('twoWeeks'));
  // Two weeks are counted from today, the 22nd, and not from the anchor day, the 26th.
  await waitFor(() => expect(offered()[1]).toBe('2027-01-05 09:00'));
  act(() => suggestionAnchorKey$.set('thisWeek'));
  // The mode and three days are left: the 25th is closed, and the 26th belongs to the next week.
  await waitFor(() => expect(offered()).toEqual(NEAREST.slice(0, 4)));
});

it('shows the suggestions of the form that was opened last, and clears them when the forms close', async () => {
  await clinic.show(
    <>
      <Closable values={{ patient_profile_id: 'samer' }} />
      <Closable values={{ patient_profile_id: 'rana' }} />
    </>,
  );
  await waitFor(() => expect(offered()[1]).toBe('2026-12-22 12:00'));
  act(() => closers.pop()?.());
  await waitFor(() => expect(offered()).toEqual(NEAREST));
  // `samer` has no stored period, so one is set by hand; otherwise the null below would prove
  // nothing about clearing.
  act(() => schedulingConfig$.patientDayPeriod.set('noon'));
  act(() => closers.pop()?.());
  expect([offered(), schedulingConfig$.patientDayPeriod.get()]).toEqual([['datetimes'], null]);
});

it('searches no times while suggestions are hidden and none is to be filled in', async () => {
  areSuggestionsShown$.set(false);
  await clinic.show(<Opened values={{ patient_profile_id: 'rana' }} />);
  // The stored period is taken over even though the search is off, so this wait shows that the
  // component has run before `isReady` is checked.
  await waitFor(() => expect(schedulingConfig$.patientDayPeriod.get()).toBe('noon'));
  expect(startSuggestions$.isReady.get()).toBe(false);
  await act(async () => areSuggestionsShown$.set(true));
  await waitFor(() => expect(startSuggestions$.isReady.get()).toBe(true));
});
