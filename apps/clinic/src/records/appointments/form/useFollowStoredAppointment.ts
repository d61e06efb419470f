import { useEffect, useLayoutEffect, useRef } from 'react';
import { useForm } from 'react-final-form';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import { isSameContent } from '#/utils/isSameContent';
import type { AppointmentFormValues } from './appointmentValues';

/** These stay together: a time from here on a day that a colleague chose would be an appointment that nobody meant. */
const TIME_FIELDS = ['starts_at_date', 'starts_at_time', 'duration_hours', 'duration_minutes'] as const;

/**
 * Shows colleagues' changes in the open form, except in the fields that were edited here: those are saved, and no
 * others. `restored` is what was edited before, if the form is opened again after a failed save.
 */
export const useFollowStoredAppointment = (
  stored: AppointmentFormValues,
  restored: AppointmentFormValues | undefined,
) => {
  const form = useForm<AppointmentFormValues>();
  useLayoutEffect(() => {
    if (restored) changeValues(form, restored);
  }, [form, restored]);

  const shown = useRef(stored);
  useEffect(() => {
    if (isSameContent(shown.current, stored)) return;
    shown.current = stored;
    const { initialValues, dirtyFields } = form.getState();
    const isMoved = TIME_FIELDS.some((name) => dirtyFields?.[name]);
    const kept = isMoved ? Object.fromEntries(TIME_FIELDS.map((name) => [name, initialValues?.[name]])) : {};
    form.initialize({ ...stored, ...kept });
  }, [form, stored]);
};
