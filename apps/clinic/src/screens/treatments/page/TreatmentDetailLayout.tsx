import { Slot, useLocalSearchParams } from 'expo-router';
import { PageAddress } from '../../../library/lists/urlState/address';
import { TreatmentLayout } from './TreatmentLayout';

/** A treatment that was opened from the list of the whole clinic. */
export function TreatmentDetailLayout() {
  const { treatmentId = '' } = useLocalSearchParams<{ treatmentId: string }>();
  const basePath = `/treatments/${treatmentId}`;
  return (
    <>
      <PageAddress basePath={basePath}>
        <TreatmentLayout
          treatmentId={treatmentId}
          basePath={basePath}
          back={{ title: 'المعالجات', href: '/treatments' }}
        />
      </PageAddress>
      <Slot />
    </>
  );
}
