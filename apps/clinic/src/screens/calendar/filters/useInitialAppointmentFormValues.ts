/*
 * Reads from the address for whom an appointment is to be booked, and offers it as the first
 * values of the form. One record of parsers drives the reading, the clearing and `isBookingParam`,
 * so a new parameter belongs there; its form field must be mapped by hand.
 */
import { useCallback, useMemo } from 'react';
import { clearKeys } from '#/library/lists/selections';
import { parseAsString } from '#/library/lists/urlState/parsers';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import {
  BOOKING_FOR_DOCTOR_ID_PARAM,
  BOOKING_FOR_PATIENT_ID_PARAM,
  BOOKING_FOR_TREATMENT_ID_PARAM,
} from '#/records/appointments/patientAppointments/bookOnCalendar';

const bookingParsers = {
  [BOOKING_FOR_PATIENT_ID_PARAM]: parseAsString,
  [BOOKING_FOR_TREATMENT_ID_PARAM]: parseAsString,
  [BOOKING_FOR_DOCTOR_ID_PARAM]: parseAsString,
};
type BookingParam = keyof typeof bookingParsers;
const BOOKING_PARAMS = Object.keys(bookingParsers) as BookingParam[];

export const isBookingParam = (key: string) => key in bookingParsers;

/**
 * The patient, treatment and doctor for whom the calendar was opened to book an appointment. They apply until it is
 * booked, or the patient is removed from its form.
 */
export const useInitialAppointmentFormValues = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const [booking, setBooking] = useUrlState(bookingParsers, `${userId}:${organizationId}`);
  // The properties read here are the values of the imported constants, while the keys are the
  // fields of the form. Both sides have to follow a renaming.
  const initialValues = useMemo(
    () => ({
      patient_profile_id: booking.bookingForPatientId,
      treatment_id: booking.bookingForTreatmentId,
      assigned_organization_member_id: booking.bookingForDoctorId,
    }),
    [booking],
  );
  // Clears all three parameters, so that no treatment or doctor stays behind without the patient.
  const clearPatientPreselection = useCallback(() => setBooking(clearKeys(BOOKING_PARAMS)), [setBooking]);
  return { initialValues, clearPatientPreselection };
};
