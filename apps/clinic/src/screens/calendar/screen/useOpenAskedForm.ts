import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useNewRecordLink } from '#/library/lists/urlState/useNewRecordLink';
import { useCan } from '#/library/permissions/useCan';
import { ADD_APPOINTMENTS } from '#/records/appointments/appointmentAbilities';
import type { useInitialAppointmentFormValues } from '../filters/useInitialAppointmentFormValues';
import { closeAppointmentForm, openAppointmentForm } from '../state/calendarForms';

const addAppointment = () => openAppointmentForm({});

/** Opens the form for whoever comes by a link to book an appointment; `booking` says for whom. */
export const useOpenAskedForm = (booking: ReturnType<typeof useInitialAppointmentFormValues>['initialValues']) => {
  useNewRecordLink('appointment', ADD_APPOINTMENTS, addAppointment);
  const { ok: canAdd } = useCan(ADD_APPOINTMENTS);
  const isFocused = useIsFocused();
  const isAsked = isFocused && canAdd && Boolean(booking.patient_profile_id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each link asks anew
  useEffect(() => {
    if (isAsked) addAppointment();
  }, [isAsked, booking]);
  // Its code may still be on the way when another tab is opened.
  useEffect(() => {
    if (!isFocused) closeAppointmentForm();
  }, [isFocused]);
};
