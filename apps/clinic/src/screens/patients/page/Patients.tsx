import { Slot, useLocalSearchParams, usePathname } from 'expo-router';
import { PageAddress } from '../../../library/lists/urlState/address';
import { isTreatmentDetailPathname } from '../../../records/ledger/patientPage/isTreatmentDetailPathname';
import { PatientDetail } from './PatientDetail';

/** The patient whom the address names; a treatment of theirs has the whole page to itself. */
export function Patients() {
  const { patientId } = useLocalSearchParams<{ patientId: string }>();
  const isTreatment = isTreatmentDetailPathname(usePathname());
  return (
    <>
      {!isTreatment && (
        <PageAddress basePath={`/patients/${patientId}`}>
          <PatientDetail patientId={patientId} />
        </PageAddress>
      )}
      <Slot />
    </>
  );
}
