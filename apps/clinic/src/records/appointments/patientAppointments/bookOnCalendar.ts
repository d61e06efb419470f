import { type Href, useRouter } from 'expo-router';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import { useCallback } from 'react';
import { usePagePath } from '#/library/lists/urlState/address';
import { ADD_APPOINTMENTS } from '../appointmentAbilities';

export const BOOKING_FOR_PATIENT_ID_PARAM = 'bookingForPatientId';
export const BOOKING_FOR_TREATMENT_ID_PARAM = 'bookingForTreatmentId';
export const BOOKING_FOR_DOCTOR_ID_PARAM = 'bookingForDoctorId';

/** The action that books an appointment on the calendar, as it is offered beside `NEW_APPOINTMENT`. */
export const BOOK_ON_CALENDAR = {
  label: 'إضافة موعد من صفحة التقويم',
  icon: CalendarDays,
  ability: ADD_APPOINTMENTS,
};

/** False on a page that is shown beside the calendar. */
export const useIsBookOnCalendarUseful = () => !usePagePath().startsWith('/appointments');

export type Booking = {
  patientId: string;
  treatmentId?: string | null;
  /** The doctor's membership. */
  doctorId?: string | null;
};

/** The address of the calendar on which the next appointment is booked for this patient. */
export const buildBookOnCalendarHref = ({ patientId, treatmentId, doctorId }: Booking) => {
  const params = new URLSearchParams({ [BOOKING_FOR_PATIENT_ID_PARAM]: patientId });
  if (treatmentId) params.append(BOOKING_FOR_TREATMENT_ID_PARAM, treatmentId);
  if (doctorId) params.append(BOOKING_FOR_DOCTOR_ID_PARAM, doctorId);
  return `/appointments?${params}`;
};

export const useBookOnCalendar = () => {
  const { push } = useRouter();
  return useCallback((booking: Booking) => push(buildBookOnCalendarHref(booking) as Href), [push]);
};
