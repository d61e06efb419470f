import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { useForm } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import type { AppointmentFormValues } from './appointmentValues';

const createBuildClinicOfPatientQuery = (patientId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('patient_profiles').select('organization_id').where('id', '=', patientId);

/**
 * The id of the patient in the form. A preset patient who belongs to another clinic, as after switching clinics, is
 * cleared; so is the treatment when another patient is chosen. It comes back with its patient: not everybody who books
 * may see it, and could choose it again.
 */
export const usePatientOfClinic = (presetId: string | null | undefined): string | null => {
  const form = useForm<AppointmentFormValues>();
  const { organizationId } = useOrganization();
  const patientId = useFormValue<string>('patient_profile_id') || null;
  const treatmentId = useFormValue<string>('treatment_id') || null;

  const build = useMemo(() => (presetId ? createBuildClinicOfPatientQuery(presetId) : skipToken), [presetId]);
  const { data } = useLiveQuery(build, 'appointment-form:patient');
  const isForeign = data !== undefined && data[0]?.organization_id !== organizationId;
  useEffect(() => {
    if (isForeign && patientId === presetId) fillIn(form, { patient_profile_id: null });
  }, [form, isForeign, patientId, presetId]);

  const before = useRef({ patientId, treatmentId });
  useLayoutEffect(() => {
    const isOfFormerPatient = before.current.patientId !== patientId && before.current.treatmentId === treatmentId;
    before.current = { patientId, treatmentId };
    if (!isOfFormerPatient) return;
    const { initialValues: stored } = form.getState();
    const own = (patientId && patientId === stored?.patient_profile_id && stored?.treatment_id) || null;
    if (own !== treatmentId) form.change('treatment_id', own);
  }, [form, patientId, treatmentId]);
  return patientId;
};
