import { type Ref, useImperativeHandle } from 'react';
import { EMPTY_PATIENT_TREATMENTS_FILTERS } from '#/records/treatments/list/patientTreatmentsFilters';
import { usePatientPageReader } from './usePatientPageReader';

export type ReadPatientPage = (patientId: string) => void;

/** Renders nothing: prefetches a patient's page as soon as a press on the patient's row begins. */
export default function PatientPageReader({ ref }: { ref: Ref<ReadPatientPage> }) {
  const read = usePatientPageReader(EMPTY_PATIENT_TREATMENTS_FILTERS);
  useImperativeHandle(ref, () => read, [read]);
  return null;
}
