import { ThemedSuspenseAndErrorBoundary } from '../../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ProtectedScreen } from '../../../components/permissions/ProtectedScreen';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { ArchivedPatientScope } from '../../../records/patients/archive/ArchivedPatientScope';
import { PatientNotFound } from './PatientNotFound';
import { PatientsContent } from './PatientsContent';

type Props = {
  patientId: string;
  /** Where the page stands in a panel: leads back to the panel's own list. */
  onBackToList?: () => void;
};

/** One patient of the selected clinic. The page loads by itself: the list beside it stays. */
export function PatientDetail({ patientId, onBackToList }: Props) {
  const { organizationId } = useNullableOrganization();
  if (!organizationId) return <PatientNotFound onBackToList={onBackToList} />;
  return (
    <ProtectedScreen ability={{ on: 'patients', action: 'view' }}>
      <ThemedSuspenseAndErrorBoundary key={patientId} variant={onBackToList && 'compact'}>
        <ArchivedPatientScope patientId={patientId}>
          <PatientsContent patientId={patientId} organizationId={organizationId} onBackToList={onBackToList} />
        </ArchivedPatientScope>
      </ThemedSuspenseAndErrorBoundary>
    </ProtectedScreen>
  );
}
