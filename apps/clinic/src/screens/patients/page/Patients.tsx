import { useLocalSearchParams } from 'expo-router';
import { ThemedSuspenseAndErrorBoundary } from '../../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ProtectedScreen } from '../../../components/permissions/ProtectedScreen';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { ArchivedPatientScope } from '../actions/ArchivedPatientScope';
import { PatientNotFound } from './PatientNotFound';
import { PatientsContent } from './PatientsContent';

/** The page of one patient of the selected clinic. It loads by itself: the list beside it stays. */
export function Patients() {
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
