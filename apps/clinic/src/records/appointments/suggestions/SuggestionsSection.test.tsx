/*
 * Renders `SuggestionsSection` within a form and checks what the user sees, what a press changes
 * and what reaches the database. Suggestions are put straight into the shared `startSuggestions$`,
 * so the tests choose starts and scores themselves. Permissions, flags and the clinic's place are
 * set per test, as they decide which options are listed and which can be pressed. The shared
 * observables outlive a test and are therefore reset after each one.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { act, screen, waitFor, within } from '@testing-library/react';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { toasts$ } from '#/components/toast';
import { isMemberSchedulesEnabled$, isPrayerTimesEnabled$ } from '#/library/flags/featureFlags';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { momentOf, Temporal } from '#/utils/plainDates';
import { openTestClinic } from '#test/openTestClinic';
import type { AppointmentFormValues } from '../form/appointmentValues';
import {
  considerExternalEvents$,
  considerPrayerTimes$,
  schedulingConfig$,
} from '../scheduling/preferences/schedulingConfig';
import { defaultSchedulingConfig } from '../scheduling/schedulingConfig';
import type { SuggestionMode } from '../scheduling/schedulingContext';
import { SuggestionsSection } from './SuggestionsSection';
import { emptySuggestions, startSuggestions$ } from './suggestionState';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;

beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  emptySuggestions();
  // A fresh default config replaces the whole object, so that neither a period nor a checkbox set
  // by one test reaches the next. The remembered considerations are separate observables and need
  // their own reset.
  schedulingConfig$.set(defaultSchedulingConfig());
  considerPrayerTimes$.set(false);
  considerExternalEvents$.set(true);
  viewerMemberId$.set(null);
  for (const flag$ of [isMemberSchedulesEnabled$, isPrayerTimesEnabled$]) flag$.set(false);
});

const values = { current: {} as AppointmentFormValues };
const KeepValues = () => {
  // Read while rendering: `useForm` doesn't subscribe to the values, so this relies on being
  // rendered again when they change.
  values.current = useForm().getState().values as AppointmentFormValues;
  return null;
};
const open = (initialValues: AppointmentFormValues = {}) =>
  clinic.show(
    <EnhancedForm initialValues={initialValues} onSubmit={() => {}}>
      {() => (
        <>
          <KeepValues />
          <SuggestionsSection />
        </>
      )}
    </EnhancedForm>,
  );

const thisYear = new Date().getFullYear();
/**
 * Months count from 1, as in Temporal. The result is in milliseconds, as suggestions hold their
 * start.
 */
const startOn = (month: number, day: number, hour = 10, year = thisYear) =>
  momentOf(new Temporal.PlainDateTime(year, month, day, hour)).getTime();
/**
 * The second suggestion gets the highest score, so that a mark which merely went to the first chip
 * would fail. With `isReady` set, even an empty list counts as the result of a search.
 */
const offer = (mode: SuggestionMode, starts: readonly number[]) =>
  act(async () =>
    startSuggestions$.set({
      mode,
      isReady: true,
      suggestions: starts.map((start, index) => ({
        start,
        end: start + HOUR_MS,
        warningCount: 0,
        score: index === 1 ? 9 : 0,
      })),
    }),
  );
const chips = () => within(screen.getByTestId('start-suggestion-chips')).getAllByRole('radio');

// The second chip stands for 2 March at 11:00. `times` takes only the 11:00 and keeps the form's
// date, `dates` takes only the day and keeps 08:15, and `datetimes` takes both.
it.each<[SuggestionMode, string, string]>([
  ['times', 'أوقات مقترحة', '2026-01-05 11:00:00'],
  ['dates', 'تواريخ مقترحة', `${thisYear}-03-02 08:15:00`],
  ['datetimes', 'مواعيد مقترحة', `${thisYear}-03-02 11:00:00`],
])('fills in the parts of a pressed suggestion that belong to "%s", and marks it', async (mode, caption, expected) => {
  const user = await open({
    starts_at_date: Temporal.PlainDate.from('2026-01-05'),
    starts_at_time: Temporal.PlainTime.from('08:15'),
  });
  // Seven starts are offered, one more than there are places, so that the six chips below show the
  // cut.
  const days = [1, 2, 3, 4, 5, 6, 7];
  await offer(
    mode,
    days.map((day) => startOn(3, day, 9 + day)),
  );
  screen.getByText(caption);
  expect(chips()).toHaveLength(6);
  // Only radios with a digit in their name are meant, as the labels of chips have one; another
  // checked radio wouldn't matter here.
  expect(screen.queryByRole('radio', { checked: true, name: /\d/ })).toBeNull();
  await user.click(screen.getByRole('radio', { name: /الأنسب/ }));
  expect(`${values.current.starts_at_date} ${values.current.starts_at_time}`).toBe(expected);
  // With `dates` the form holds 2 March at 08:15 while the chip starts at 11:00, so none is
  // checked there either.
  const checked = chips().findIndex((chip) => chip.getAttribute('aria-checked') === 'true');
  // A time alone is another start on the form's date.
  expect(checked).toBe(mode === 'datetimes' ? 1 : -1);
});

it('says that there are no suggestions, but not before free times are known', async () => {
  await open();
  // The list is empty here too, but `isReady` is still false.
  expect(screen.queryByText('لا اقتراحات متوفّرة.')).toBeNull();
  await offer('dates', []);
  screen.getByText('لا اقتراحات متوفّرة.');
});

it('names the year of a start that is a year away', async () => {
  await open();
  // The first day of the current month is at most some thirty days back, on whatever day the test
  // runs, so its label needs no year.
  const { month } = Temporal.Now.plainDateISO();
  await offer('datetimes', [startOn(month, 1), startOn(month, 1, 10, thisYear + 1)]);
  const [soon, later] = chips().map((chip) => chip.getAttribute('aria-label'));
  expect(soon).toMatch(/^\S+ 1 \S+، 10:00 ص$/);
  // Has no `$` at its end, unlike the pattern above: this is the second chip, whose label goes on
  // with the mark of the best one.
  expect(later).toMatch(new RegExp(`^\\S+ 1 \\S+ ${thisYear + 1}، 10:00 ص`));
});

/**
 * Expected in each of the cases below; what a case adds is given in its last column.
 */
const LISTED = ['organizationSchedule', 'patientAppointments', 'chairOccupancy', 'externalEvents'];
// Prayer times need both the flag and a known place: the first case has only the place, the third
// only the flag, and the last has both.
it.each<[string, object, { members?: boolean; prayers?: boolean }, string[]]>([
  [
    'hours of members and prayer times are switched off',
    { country: 'SY', latitude: 33.5, longitude: 36.3, timezone: 'Asia/Damascus' },
    {},
    [],
  ],
  ['doctors have hours of their own', {}, { members: true }, ['memberSchedule', 'crossOrgCommitments']],
  ['nobody knows where the clinic is', {}, { prayers: true }, []],
  [
    'prayer times are known',
    { country: 'SY', latitude: 33.5, longitude: 36.3, timezone: 'Asia/Damascus' },
    { prayers: true },
    ['prayerTimes'],
  ],
])('lists what can be taken into account where %s', async (_, place, { members = false, prayers = false }, more) => {
  await clinic.insert('organizations', { id: 'clinic', ...place });
  isMemberSchedulesEnabled$.set(members);
  isPrayerTimesEnabled$.set(prayers);
  const user = await open();
  await user.click(screen.getByTestId('scheduling-config-trigger'));
  const listed = () =>
    within(screen.getByTestId('cfg-considerations'))
      .getAllByRole('checkbox')
      .map((box) => box.getAttribute('data-testid')?.replace('cfg-cons-', ''));
  // Both sides are sorted, so the order in the menu isn't tested.
  await waitFor(() => expect(listed().sort()).toEqual([...LISTED, ...more].sort()));
  if (!more.includes('prayerTimes')) return;
  await user.click(screen.getByRole('checkbox', { name: 'أوقات الصلاة' }));
  // One press changes two observables: the current config and the remembered value.
  expect([schedulingConfig$.considerations.prayerTimes.get(), considerPrayerTimes$.get()]).toEqual([true, true]);
  // External events are taken into account from the start, so this press switches them off.
  await user.click(screen.getByRole('checkbox', { name: 'تقاويم الطبيب الخارجية' }));
  expect([schedulingConfig$.considerations.externalEvents.get(), considerExternalEvents$.get()]).toEqual([
    false,
    false,
  ]);
});

/**
 * The first row of each table is enough for one patient and one doctor. A doctor for whom nothing
 * was stored yields `undefined`, which `toEqual` tells apart from a cleared `null` in the array.
 */
const storedPeriods = async () => {
  const patients = await clinic.db.selectFrom('patient_profiles').selectAll().execute();
  const doctors = await clinic.db.selectFrom('member_scheduling_preferences').selectAll().execute();
  return [patients[0]?.preferred_day_period, doctors[0]?.preferred_day_period];
};

it('remembers which part of the day patient and doctor prefer, and forgets it when it is pressed again', async () => {
  await clinic.insert('patient_profiles', { id: 'rana', organization_id: 'clinic' });
  const user = await open({ patient_profile_id: 'rana', assigned_organization_member_id: 'lina' });
  await user.click(screen.getByTestId('scheduling-config-trigger'));
  await user.click(screen.getByTestId('cfg-patient-period-pill-morning'));
  await user.click(screen.getByTestId('cfg-doctor-period-pill-evening'));
  // Checked without waiting, since the config is set before the write begins. Only the stored rows
  // have to be waited for.
  expect(schedulingConfig$.get()).toMatchObject({ patientDayPeriod: 'morning', doctorDayPeriod: 'evening' });
  await waitFor(async () => expect(await storedPeriods()).toEqual(['morning', 'evening']));
  // The pill is already chosen, so this press passes on null, which is stored in place of
  // "morning". The doctor's period must stay.
  await user.click(screen.getByTestId('cfg-patient-period-pill-morning'));
  await waitFor(async () => expect(await storedPeriods()).toEqual([null, 'evening']));
  expect(schedulingConfig$.patientDayPeriod.get()).toBeNull();
});

it('says so when a preferred part of the day could not be stored', async () => {
  // Leftover toasts would break the comparison below, which expects exactly one.
  toasts$.set([]);
  const user = await open({ assigned_organization_member_id: 'lina' });
  await user.click(screen.getByTestId('scheduling-config-trigger'));
  // The app's writes go through this view, so without it the real write fails and no mock is
  // needed.
  await clinic.powersync.execute('DROP VIEW member_scheduling_preferences');
  await user.click(screen.getByTestId('cfg-doctor-period-pill-evening'));
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ id: 'not-changed', tone: 'error' }]));
});

// The viewer is `lina` in each row. Patients need `patients.edit` alone; doctors need adding and
// editing, of own appointments if the doctor is `lina`, else of those of others. In the third row
// the refused right concerns own appointments and the doctor is `omar`, so both stay changeable.
it.each<[string, string | null, string, string[]]>([
  ['who may not edit patients', 'lina', 'patients.edit', ['doctor']],
  ['who may not edit own appointments, of themselves', 'lina', 'own_appointments.edit', ['patient']],
  ['who may not add own ones, of a colleague', 'omar', 'own_appointments.add', ['patient', 'doctor']],
  ['who may not add those of others, of a colleague', 'omar', 'non_own_appointments.add', ['patient']],
  ['who may not edit those of others, of nobody', null, 'non_own_appointments.edit', ['patient']],
])('lets a member %s, change only the preferences that they may store', async (_, doctor, refused, changeable) => {
  clinic.refused.add(refused);
  viewerMemberId$.set('lina');
  const user = await open({ assigned_organization_member_id: doctor });
  await user.click(screen.getByTestId('scheduling-config-trigger'));
  // One pill stands for its whole row. Without the attribute it counts as enabled.
  const canPress = (whose: string) =>
    screen.getByTestId(`cfg-${whose}-period-pill-noon`).getAttribute('aria-disabled') !== 'true';
  expect(['patient', 'doctor'].filter(canPress)).toEqual(changeable);
});

it('hides the suggestions and their options while the section is closed', async () => {
  const user = await open();
  // A function, so that each expectation looks the button up again after the press.
  const trigger = () => screen.getByTestId('scheduling-config-trigger');
  await user.click(screen.getByRole('button', { name: 'الاقتراحات' }));
  expect(trigger().getAttribute('aria-disabled')).toBe('true');
  // The button stays in the tree, disabled and hidden by its class, whereas the chips below are
  // gone altogether.
  expect(trigger().className).toContain('hidden');
  expect(screen.queryByTestId('start-suggestion-chips')).toBeNull();
});

it('marks no pill for a stored part of the day that is not on offer', async () => {
  // A valid `DayPeriod` for which there is no pill. All four pills have to stay unchecked, and
  // drawing them must not fail.
  schedulingConfig$.patientDayPeriod.set('dawn');
  const user = await open();
  await user.click(screen.getByTestId('scheduling-config-trigger'));
  const pills = within(screen.getByTestId('cfg-patient-period')).getAllByRole('radio');
  expect(pills.map((pill) => `${pill.textContent} ${pill.getAttribute('aria-checked')}`)).toEqual([
    'الصباح false',
    'الظهر false',
    'العصر false',
    'المساء false',
  ]);
});
