import { Slot, useLocalSearchParams } from 'expo-router';
import { PageAddress } from '../../../library/lists/urlState/address';
import { TreatmentLayout } from './TreatmentLayout';

/** A treatment that was opened from its patient's page. */
export function PatientTreatmentDetailLayout() {
  const { patientId = '', treatmentId = '' } = useLocalSearchParams<Record<'patientId' | 'treatmentId', string>>();
  const treatments = `/patients/${patientId}/treatments`;
  const basePath = `${treatments}/${treatmentId}`;
  return (
    <>
      <PageAddress basePath={basePath}>
        <TreatmentLayout
          treatmentId={treatmentId}
          basePath={basePath}
          back={{ title: 'المعالجات', href: treatments }}
        />
      </PageAddress>
      <Slot />
    </>
  );
}
