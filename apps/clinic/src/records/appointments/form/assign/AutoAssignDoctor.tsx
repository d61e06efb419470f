import { useEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import type { AssignedDoctorItem } from '#/records/team/useAssignedDoctorsList';
import type { AppointmentFormValues } from '../appointmentValues';
import { resolveInitialAssignedDoctor } from './assignedDoctor';

const DOCTOR = 'assigned_organization_member_id';

type Props = {
  /** Who is offered in the form's doctor field. */
  doctors: readonly Pick<AssignedDoctorItem, 'id' | 'created_at' | 'roles'>[];
  isLoadingDoctors: boolean;
  viewerMemberId: string | null | undefined;
  canAssignOthers: boolean;
};

/** Chooses the doctor once for each record that the form is given; whom somebody chooses afterwards stays. */
export function AutoAssignDoctor({ doctors, isLoadingDoctors, viewerMemberId, canAssignOthers }: Props) {
  const form = useForm<AppointmentFormValues>();
  const { initialValues } = useFormState({ subscription: { initialValues: true } });
  const handled = useRef<unknown>(undefined);
  useEffect(() => {
    if (handled.current === initialValues || isLoadingDoctors || doctors.length === 0) return;
    handled.current = initialValues;
    const given = form.getState().values[DOCTOR];
    const isNew = !initialValues?.id;
    // The doctor of an older treatment may have left since.
    const currentValue = doctors.some(({ id }) => id === given) ? given : null;
    const doctorId = resolveInitialAssignedDoctor({ isNew, currentValue, viewerMemberId, doctors, canAssignOthers });
    if (doctorId && doctorId !== given) fillIn(form, { [DOCTOR]: doctorId });
  }, [form, initialValues, isLoadingDoctors, doctors, viewerMemberId, canAssignOthers]);
  return null;
}
