import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useNewRecordLink } from '#/library/lists/urlState/useNewRecordLink';
import { useCan } from '#/library/permissions/useCan';
import { ADD_APPOINTMENTS } from '#/records/appointments/appointmentAbilities';
import type { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { closeAppointmentForm, openAppointmentForm } from '../state/calendarForms';

const addAppointment = () => openAppointmentForm({});

/** Opens the form of a new appointment for a link that books one; `booking` has its patient. */
export const useOpenAskedForm = (booking: ReturnType<typeof useInitialAppointmentFormValues>['initialValues']) => {
  useNewRecordLink('appointment', ADD_APPOINTMENTS, addAppointment);
  const { ok: canAdd } = useCan(ADD_APPOINTMENTS);
  const isFocused = useIsFocused();
  const isAsked = isFocused && canAdd && Boolean(booking.patient_profile_id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each link asks anew
  useEffect(() => {
    if (isAsked) addAppointment();
  }, [isAsked, booking]);
  // Close the form when another tab is opened: its code may still be loading, and it would open over that tab.
  useEffect(() => {
    if (!isFocused) closeAppointmentForm();
  }, [isFocused]);
};
