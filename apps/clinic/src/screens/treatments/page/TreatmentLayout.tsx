import { ThemedSuspenseAndErrorBoundary } from '../../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ProtectedScreen } from '../../../components/permissions/ProtectedScreen';
import { ArchivedPatientScope } from '../../../records/patients/archive/ArchivedPatientScope';
import { TreatmentContent, type TreatmentPageProps } from './TreatmentContent';

/** A treatment's page; it loads by itself, so that what stands beside it stays. */
export const TreatmentLayout = (props: TreatmentPageProps) => (
  <ProtectedScreen ability={{ on: 'treatments', action: 'read_any' }}>
    <ThemedSuspenseAndErrorBoundary key={props.treatmentId} variant={props.onBackToPatient && 'compact'}>
      <ArchivedPatientScope treatmentId={props.treatmentId}>
        <TreatmentContent {...props} />
      </ArchivedPatientScope>
    </ThemedSuspenseAndErrorBoundary>
  </ProtectedScreen>
);
