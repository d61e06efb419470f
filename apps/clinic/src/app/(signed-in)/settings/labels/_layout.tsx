import { Slot } from 'expo-router';
import { lazyPart } from '#/components/lazyPart';

const LabelsLayout = lazyPart(async () => ({
  default: (await import('#/screens/clinicSettings/labels/LabelsLayout')).LabelsLayout,
}));

export default () => (
  <LabelsLayout>
    <Slot />
  </LabelsLayout>
);
