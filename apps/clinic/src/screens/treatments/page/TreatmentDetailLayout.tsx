import { Slot, useLocalSearchParams } from 'expo-router';
import { TreatmentLayout } from './TreatmentLayout';

/** A treatment that was opened from the list of the whole clinic. */
export function TreatmentDetailLayout() {
  const { treatmentId = '' } = useLocalSearchParams<{ treatmentId: string }>();
  return (
    <>
      <TreatmentLayout
        treatmentId={treatmentId}
        basePath={`/treatments/${treatmentId}`}
        back={{ title: 'المعالجات', href: '/treatments' }}
      />
      <Slot />
    </>
  );
}
