/*
 * Checks the warnings about an appointment's time, and the other times offered with them, against
 * a small clinic whose clock stands at 08:00 on Thursday, 31 December 2026. Before each test the
 * zone, the clock, the working hours and one taken visit are put in place. The tests then open a
 * form holding both conflict components and change it through the captured form API, as an edit by
 * hand would. The initial values given to the form count as the stored appointment, so they decide
 * what is a change and what is not.
 */
import { act, screen, waitFor, within } from '@testing-library/react';
import type { FormApi } from 'final-form';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { Temporal } from '#/utils/plainDates';
import { openTestClinic } from '#test/openTestClinic';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import { defaultSchedulingConfig } from '../scheduling/schedulingConfig';
import type { AppointmentFormValues } from './appointmentValues';
import { ConflictAlternatives, ConflictWarnings } from './ConflictWarnings';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const home = process.env.TZ;

beforeEach(async () => {
  process.env.TZ = 'Asia/Damascus';
  timeZone$.set('Asia/Damascus');
  // Only Date stands still. Timers go on running, because waitFor and the findBy queries poll with
  // them.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T08:00:00+03:00') });
  clinic = await openTestClinic();
  // The clinic works from 9:00 to 12:00 on Thursday and Saturday alone, so the day after the taken
  // visit has no free time and the search for alternatives must cross into the next year.
  const hours = { organization_id: 'clinic', starts_at: '09:00:00', ends_at: '12:00:00' };
  await clinic.insert(
    'organization_work_schedules',
    { ...hours, id: '1', day_of_week: 'thursday' },
    { ...hours, id: '2', day_of_week: 'saturday' },
  );
  await clinic.insert('patient_profiles', { id: 'rana', organization_id: 'clinic' });
  // In Damascus, three hours ahead of UTC, this is 10:00 to 11:00. The form's default of 10:30 for
  // one hour overlaps its second half.
  await clinic.insert('patient_appointments', {
    id: 'taken',
    patient_profile_id: 'rana',
    starts_at: '2026-12-31T07:00:00.000Z',
    ends_at: '2026-12-31T08:00:00.000Z',
  });
});
afterEach(async () => {
  await clinic.close();
  schedulingConfig$.set(defaultSchedulingConfig());
  vi.useRealTimers();
  process.env.TZ = home;
});

let form: FormApi<AppointmentFormValues>;
/**
 * Draws nothing. It sits inside the form only to hand its API to the tests, which can then change
 * fields that aren't drawn here.
 */
const KeepForm = () => {
  form = useForm<AppointmentFormValues>();
  return null;
};
/**
 * The values given come last and replace the defaults. An `id` among them makes the appointment a
 * stored one, of which only changes are reported.
 */
const open = (values: AppointmentFormValues) =>
  clinic.show(
    <EnhancedForm
      initialValues={{
        patient_profile_id: 'rana',
        starts_at_date: Temporal.PlainDate.from('2026-12-31'),
        starts_at_time: Temporal.PlainTime.from('10:30'),
        duration_hours: 1,
        duration_minutes: 0,
        ...values,
      }}
      onSubmit={() => {}}
    >
      <KeepForm />
      <ConflictWarnings />
      <ConflictAlternatives />
    </EnhancedForm>,
  );
const start = () => {
  const { starts_at_date, starts_at_time } = form.getState().values;
  return `${starts_at_date} ${starts_at_time}`;
};
const PATIENT_IS_BUSY = 'المريض لديه موعد آخر في هذا الوقت (10:00–11:00 ص).';

it('warns of a time that is taken, and fills in the alternative that is pressed, even in another year', async () => {
  const user = await open({});
  await screen.findByText(PATIENT_IS_BUSY);
  const alternatives = within(screen.getByTestId('conflict-alternatives')).getAllByRole('button');
  // An hour fits on Thursday just before and just after the taken visit, at 9:00 and 11:00. The
  // third offer is therefore the next working day, and names its date.
  expect(alternatives.map(({ textContent }) => textContent)).toEqual(['9:00 ص', '11:00 ص', 'السبت 2 ك2، 9:00 ص']);
  await user.click(alternatives[2] as HTMLElement);
  expect(start()).toBe('2027-01-02 09:00:00');
  await waitFor(() => expect(screen.queryByText(PATIENT_IS_BUSY)).toBeNull());
});

it('reports no conflict between an appointment and itself', async () => {
  await open({ id: 'taken' });
  // From 10:30, two hours end at 12:30, after closing time. Waiting for that warning shows that
  // the check has run, so the absence of the other one means something.
  await act(async () => form.change('duration_hours', 2));
  await screen.findByText('هذا الوقت خارج دوام العيادة.');
  expect(screen.queryByText(PATIENT_IS_BUSY)).toBeNull();
});

it('reports no conflicts of a visit that has begun, until it is moved', async () => {
  const yesterday = Temporal.PlainDate.from('2026-12-30');
  await open({ id: 'visit', starts_at_date: yesterday });
  // The longer duration is a change, but the start is still the stored one and has passed, so no
  // time is checked. Moving the visit to another day ends that exemption, even though the new day
  // is past as well.
  await act(async () => form.change('duration_hours', 2));
  expect(screen.queryByTestId('conflict-warnings')).toBeNull();
  await act(async () => form.change('starts_at_date', yesterday.subtract({ days: 1 })));
  await screen.findByText('هذا الوقت في الماضي.');
});

it('reports only conflicts of what was changed in a stored appointment', async () => {
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic' });
  // Three hours from 10:30 end at 13:30, outside working hours from the outset. That stays unsaid
  // while only the notes or the patient change, and is reported once the duration does.
  await open({ id: 'visit', patient_profile_id: 'samer', duration_hours: 3 });
  await act(async () => form.change('notes', 'بعد الأشعة'));
  await act(async () => form.change('patient_profile_id', 'rana'));
  await screen.findByText(PATIENT_IS_BUSY);
  expect(screen.queryByText('هذا الوقت خارج دوام العيادة.')).toBeNull();
  await act(async () => form.change('duration_minutes', 15));
  await screen.findByText('هذا الوقت خارج دوام العيادة.');
});

it('ignores conflicts whose consideration is switched off', async () => {
  await open({});
  await screen.findByText(PATIENT_IS_BUSY);
  await act(async () => schedulingConfig$.considerations.patientAppointments.set(false));
  await waitFor(() => expect(screen.queryByTestId('conflict-warnings')).toBeNull());
});

it('shows no conflicts once the time is cleared', async () => {
  await open({});
  await screen.findByText(PATIENT_IS_BUSY);
  await act(async () => form.change('starts_at_time', null));
  expect(screen.queryByTestId('conflict-warnings')).toBeNull();
});
