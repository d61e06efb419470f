import { Slot, useLocalSearchParams, usePathname } from 'expo-router';
import { isTreatmentDetailPathname } from './isTreatmentDetailPathname';
import { PatientDetail } from './PatientDetail';

/** The patient whom the address names; a treatment of theirs has the whole page to itself. */
export function Patients() {
  const { patientId } = useLocalSearchParams<{ patientId: string }>();
  const isTreatment = isTreatmentDetailPathname(usePathname());
  return (
    <>
      {!isTreatment && <PatientDetail patientId={patientId} />}
      <Slot />
    </>
  );
}
