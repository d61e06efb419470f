/*
 * Takes both ids from the route, so that the page's address and its way back stay under the
 * patient, and renders the child route beside the layout.
 */
import { Slot, useLocalSearchParams } from 'expo-router';
import { TreatmentLayout } from './TreatmentLayout';

/** A treatment that was opened from its patient's page. */
export function PatientTreatmentDetailLayout() {
  // A missing parameter becomes an empty string.
  const { patientId = '', treatmentId = '' } = useLocalSearchParams<Record<'patientId' | 'treatmentId', string>>();
  const treatments = `/patients/${patientId}/treatments`;
  return (
    <>
      <TreatmentLayout
        treatmentId={treatmentId}
        basePath={`${treatments}/${treatmentId}`}
        back={{ title: 'المعالجات', href: treatments }}
      />
      <Slot />
    </>
  );
}
