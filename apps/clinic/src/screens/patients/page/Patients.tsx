import { phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import { Slot } from 'expo-router';
import { useMemo } from 'react';
import { useOwnRoutes } from '#/components/panels/useOwnRoutes';
import { PageAddress, useLastPathBelow } from '#/library/lists/urlState/address';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { isTreatmentDetailPathname } from './isTreatmentDetailPathname';
import { PatientsContent } from './PatientsContent';

// Loads the phone library's rules for all countries, which takes a while. This module is loaded while the application
// is idle; otherwise the first patient who is opened would have to wait for them.
phoneSupportsReminders('+963944000000');

// Always the same element, so that React doesn't render it again.
const ROUTES = <Slot />;

/** The patient whom the address names; a treatment of theirs has the whole page to itself. */
export function Patients() {
  const patientId = usePatientId();
  const basePath = `/patients/${patientId}`;
  const hasOwnRoutes = useOwnRoutes('patientId', patientId);
  const isTreatment = isTreatmentDetailPathname(useLastPathBelow(basePath));
  // Memoised: pages that were opened before stay mounted, and would render again with each address.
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
