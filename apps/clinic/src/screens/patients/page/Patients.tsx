import { useLocalSearchParams } from 'expo-router';
import { ProtectedScreen } from '../../../components/permissions/ProtectedScreen';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { ArchivedPatientScope } from '../actions/ArchivedPatientScope';
import { PatientNotFound } from './PatientNotFound';
import { PatientsContent } from './PatientsContent';

/** The page of one patient of the selected clinic. */
export function Patients() {
  const { patientId } = useLocalSearchParams<{ patientId: string }>();
  const { organizationId } = useNullableOrganization();
  if (!organizationId) return <PatientNotFound />;
  return (
    <ProtectedScreen ability={{ on: 'patients', action: 'view' }}>
      <ArchivedPatientScope patientId={patientId}>
        <PatientsContent patientId={patientId} organizationId={organizationId} />
      </ArchivedPatientScope>
    </ProtectedScreen>
  );
}
