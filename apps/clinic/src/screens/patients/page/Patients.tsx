import { Slot, useLocalSearchParams, usePathname } from 'expo-router';
import { ThemedSuspenseAndErrorBoundary } from '../../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ProtectedScreen } from '../../../components/permissions/ProtectedScreen';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { ArchivedPatientScope } from '../actions/ArchivedPatientScope';
import { isTreatmentDetailPathname } from './isTreatmentDetailPathname';
import { PatientNotFound } from './PatientNotFound';
import { PatientsContent } from './PatientsContent';

/** Everything of one patient of the selected clinic. */
export function Patients() {
  const isTreatment = isTreatmentDetailPathname(usePathname());
  return (
    <>
      {!isTreatment && <PatientRoute />}
      <Slot />
    </>
  );
}

/** The patient's page. It loads by itself: the list beside it stays. */
function PatientRoute() {
  const { patientId } = useLocalSearchParams<{ patientId: string }>();
  const { organizationId } = useNullableOrganization();
  if (!organizationId) return <PatientNotFound />;
  return (
    <ProtectedScreen ability={{ on: 'patients', action: 'view' }}>
      <ThemedSuspenseAndErrorBoundary key={patientId}>
        <ArchivedPatientScope patientId={patientId}>
          <PatientsContent patientId={patientId} organizationId={organizationId} />
        </ArchivedPatientScope>
      </ThemedSuspenseAndErrorBoundary>
    </ProtectedScreen>
  );
}
