/*
 * Chooses a doctor for the form through resolveInitialAssignedDoctor and renders nothing. The
 * effect acts once the doctors are there, for new initial values or for another treatment doctor.
 * One ref remembers which of these inputs were dealt with, the other which doctor was chosen, so
 * that a later pass replaces only its own choice.
 */
import { useEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import type { AssignedDoctorItem } from '#/records/team/useAssignedDoctorsList';
import { useTreatmentDoctor } from '#/records/treatments/treatmentAbilities';
import type { AppointmentFormValues } from '../appointmentValues';
import { resolveInitialAssignedDoctor } from './assignedDoctor';

const DOCTOR = 'assigned_organization_member_id';

type Props = {
  /** The doctors whom the form's field offers. */
  doctors: readonly Pick<AssignedDoctorItem, 'id' | 'created_at' | 'roles'>[];
  isLoadingDoctors: boolean;
  viewerMemberId: string | null | undefined;
  canAssignOthers: boolean;
};

/**
 * Fills in the doctor whenever the form is initialized, and again when the treatment changes. A doctor whom somebody
 * has chosen stays.
 */
export function AutoAssignDoctor({ doctors, isLoadingDoctors, viewerMemberId, canAssignOthers }: Props) {
  const form = useForm<AppointmentFormValues>();
  const { initialValues } = useFormState({ subscription: { initialValues: true } });
  const treatmentId = useFormValue<string>('treatment_id') || null;
  const treatmentDoctorId = useTreatmentDoctor(treatmentId);
  const handled = useRef<{ initialValues: unknown; treatmentDoctorId: typeof treatmentDoctorId }>(undefined);
  const filled = useRef<string>(undefined);
  useEffect(() => {
    const isOpening = handled.current?.initialValues !== initialValues;
    const isLoadingTreatment = treatmentId !== null && treatmentDoctorId === undefined;
    // Opening does not wait for the treatment's doctor. If rana is filled in first and adam then
    // arrives as that doctor, the effect runs again and puts adam in her place.
    if (!isOpening && (isLoadingTreatment || handled.current?.treatmentDoctorId === treatmentDoctorId)) return;
    // Leaves before the inputs are marked as handled, so the same pass is made up for when the
    // doctors arrive.
    if (isLoadingDoctors || doctors.length === 0) return;
    handled.current = { initialValues, treatmentDoctorId };
    const given = form.getState().values[DOCTOR] || null;
    // A value other than the last one filled in is somebody's choice. An emptied field counts too:
    // null differs from rana, and also from the undefined of a pass that chose nobody.
    if (!isOpening && given !== filled.current) return;
    // The doctor of an older treatment may have left since.
    const currentValue = isOpening && doctors.some(({ id }) => id === given) ? given : null;
    const isNew = !initialValues?.id;
    const opened = { isNew, currentValue, viewerMemberId, treatmentDoctorId, doctors, canAssignOthers };
    const doctorId = resolveInitialAssignedDoctor(opened);
    filled.current = doctorId;
    if (doctorId && doctorId !== given) fillIn(form, { [DOCTOR]: doctorId });
  }, [form, initialValues, treatmentId, treatmentDoctorId, isLoadingDoctors, doctors, viewerMemberId, canAssignOthers]);
  return null;
}
