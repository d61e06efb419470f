/*
 * Shows the form for a new patient as a screen of its own, for users who may add patients; closing
 * it leads back to the list.
 */
import { Redirect, useRouter } from 'expo-router';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { PatientRecordFormLayer } from './record/PatientRecordFormLayer';

export function NewPatientScreen() {
  const router = useRouter();
  const { organizationId } = useNullableOrganization();
  // Without an organization there is nothing to add a patient to, so the user is sent to the list.
  return organizationId ? (
    <ProtectedScreen ability={{ on: 'patients', action: 'add' }}>
      <PatientRecordFormLayer isOpen onClose={() => router.dismissTo('/patients')} />
    </ProtectedScreen>
  ) : (
    <Redirect href="/patients" />
  );
}
