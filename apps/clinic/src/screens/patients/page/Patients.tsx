import { Slot, usePathname } from 'expo-router';
import { PageAddress } from '../../../library/lists/urlState/address';
import { isTreatmentDetailPathname } from '../../../records/ledger/patientPage/isTreatmentDetailPathname';
import { usePatientId } from '../../../records/patients/PatientIdProvider';
import { PatientsContent } from './PatientsContent';

/** The patient whom the address names; a treatment of theirs has the whole page to itself. */
export function Patients() {
  const patientId = usePatientId();
  const isTreatment = isTreatmentDetailPathname(usePathname());
  return (
    <>
      {!isTreatment && (
        <PageAddress basePath={`/patients/${patientId}`}>
          <PatientsContent />
        </PageAddress>
      )}
      <Slot />
    </>
  );
}
