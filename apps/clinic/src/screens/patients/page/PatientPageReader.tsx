import { type Ref, useImperativeHandle } from 'react';
import { EMPTY_PATIENT_TREATMENTS_FILTERS } from '#/records/treatments/list/patientTreatmentsFilters';
import { usePatientPageReader } from './usePatientPageReader';

export type ReadPatientPage = (patientId: string) => void;

/** Draws nothing: prefetches a patient's page while the row is still being pressed. */
export default function PatientPageReader({ ref }: { ref: Ref<ReadPatientPage> }) {
  const read = usePatientPageReader(EMPTY_PATIENT_TREATMENTS_FILTERS);
  useImperativeHandle(ref, () => read, [read]);
  return null;
}
