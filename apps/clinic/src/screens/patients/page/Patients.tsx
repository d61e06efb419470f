import { phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import { Slot } from 'expo-router';
import { useMemo } from 'react';
import { useOwnRoutes } from '#/components/panels/useOwnRoutes';
import { PageAddress, useLastPathBelow } from '#/library/lists/urlState/address';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { isTreatmentDetailPathname } from './isTreatmentDetailPathname';
import { PatientsContent } from './PatientsContent';

// This file is read ahead in a quiet moment. The rules for the numbers of all countries take a while to be read too, and
// the first patient who is opened would have to wait for them.
phoneSupportsReminders('+963944000000');

// Kept, like the page below.
const ROUTES = <Slot />;

/** The patient whom the address names; a treatment of theirs has the whole page to itself. */
export function Patients() {
  const patientId = usePatientId();
  const basePath = `/patients/${patientId}`;
  const hasOwnRoutes = useOwnRoutes('patientId', patientId);
  const isTreatment = isTreatmentDetailPathname(useLastPathBelow(basePath));
  // Whoever was opened before is still there, and is not drawn again with each address.
  const page = useMemo(
    () => (
      <PageAddress basePath={basePath}>
        <PatientsContent />
      </PageAddress>
    ),
    [basePath],
  );
  return (
    <>
      {!isTreatment && page}
      {hasOwnRoutes && ROUTES}
    </>
  );
}
