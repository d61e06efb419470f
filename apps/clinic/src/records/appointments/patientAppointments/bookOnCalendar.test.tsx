/*
 * Checks the calendar address that a booking is turned into, and that the hook pushes exactly this
 * address.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { router } from '#test/expo-router';
import { type Booking, buildBookOnCalendarHref, useBookOnCalendar } from './bookOnCalendar';

// An empty treatment id adds no parameter, just like a missing one. The ampersand in `p&q` must
// come out as `%26`, or it would begin another parameter.
it.each<[Booking, string]>([
  [{ patientId: 'p' }, '/appointments?bookingForPatientId=p'],
  [{ patientId: 'p', treatmentId: '', doctorId: 'd' }, '/appointments?bookingForPatientId=p&bookingForDoctorId=d'],
  [
    { patientId: 'p&q', treatmentId: 't', doctorId: 'd' },
    '/appointments?bookingForPatientId=p%26q&bookingForTreatmentId=t&bookingForDoctorId=d',
  ],
])('builds for %j the address %s', (booking, href) => {
  expect(buildBookOnCalendarHref(booking)).toBe(href);
});

it('pushes the calendar onto the stack, so that one can go back', () => {
  const push = vi.spyOn(router, 'push');
  // The null doctor leaves no trace in the address expected below.
  renderHook(useBookOnCalendar).result.current({ patientId: 'p', doctorId: null });
  expect(push).toHaveBeenCalledExactlyOnceWith('/appointments?bookingForPatientId=p');
});
